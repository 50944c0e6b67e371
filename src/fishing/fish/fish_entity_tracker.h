// A small mark over one fish, as long as it can be seen. No photo of the sea shows it.
#pragma once

#include "app/session/entities/entity_tracker.h"

namespace tidewake {

class FishEntity;

class FishEntityTracker : public EntityTracker {
public:
    FishEntityTracker& Setup(FishEntity& tracked, Vec3 offset, float scale, const std::string& spritePath);

protected:
    void OnLateUpdate() override;

private:
    Weak<FishEntity> _fish;
};

}
