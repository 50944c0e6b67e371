// A small icon above a fish of the species that the current activity asks for. Photos leave the icon out.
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
