// Music for each light and weather, and jingles on top.
#pragma once

#include "engine/component.h"
#include "model/wire_enums.h"

namespace tidewake {

class GameContext;
class MusicManager;
struct GameMenuEvents;
struct SystemEvents;

class GameMusicManager : public Component {
public:
    GameMusicManager& Setup(GameContext& gameContext, SystemEvents& systemEvents, GameMenuEvents& menuEvents);
    void PlayJingle(const char* clipPath); // the sea's music comes back after it
    void Stop();

private:
    void PlayAmbiantMusic(MeteoStatus status);

    MusicManager* _manager = nullptr;
    TaskHandle _seaReturns; // after a jingle
    MeteoStatus _lastEnvironmentSkinSelected = MeteoStatus::Dawn;
};

}
