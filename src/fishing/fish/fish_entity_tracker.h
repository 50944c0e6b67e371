// A small marker over a fish, shown while the fish is visible. Photos leave it out.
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
