// A small mark over one fish, as long as it can be seen. No photo of the sea shows it.
#pragma once

#include "engine/component.h"
#include "engine/vector.h"

namespace tidewake {

class FishEntity;
class SpriteRenderer;

class FishEntityTracker : public Component {
public:
    FishEntityTracker& Setup(FishEntity& tracked, Vec3 offset, float scale, const std::string& spritePath);

protected:
    static constexpr int LATE_ORDER = 2;
    void OnLateUpdate() override;

private:
    Weak<FishEntity> _tracked;
    Vec3 _offset;
    SpriteRenderer* _sprite = nullptr;
};

}
