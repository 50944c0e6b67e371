// Plays music for each time of day and weather, interrupted by jingles.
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
    void PlayJingle(const char* clipPath); // afterwards, the music of the sea starts again
    void Stop();

private:
    void PlayAmbiantMusic(MeteoStatus status);

    MusicManager* _manager = nullptr;
    TaskHandle _seaReturns; // while a jingle plays, waits to start the music of the sea again
    MeteoStatus _lastEnvironmentSkinSelected = MeteoStatus::Dawn;
};

}
