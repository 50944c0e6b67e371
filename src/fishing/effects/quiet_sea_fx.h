// Makes all other fish faint while this player fights a fish, so that the fish on the line stands out.
#pragma once

#include "engine/component.h"

namespace tidewake {

class FishEntity;
class GameContext;

class QuietSeaFX : public Component {
public:
    QuietSeaFX& Setup(const GameContext& game);

protected:
    void OnUpdate() override;

private:
    const GameContext* _game = nullptr;
    Weak<FishEntity> _fish; // on this player's line, now or before
    float _quiet = 0;       // from 0 to 1
};

}
