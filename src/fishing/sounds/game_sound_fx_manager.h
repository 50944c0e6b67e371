// Plays the sounds of fishing for all players in the room. Bites and casts of other players are quieter.
#pragma once

#include "engine/component.h"

#include <map>

namespace tidewake {

class BoatEntity;
class Entity;
class EntityMessage;
class SoundPlayer;
class SoundSource;
class SystemContext;
struct EntityEvents;

class GameSoundFXManager : public Component {
public:
    GameSoundFXManager& Setup(SystemContext& system, EntityEvents& entityEvents);

private:
    using Loops = std::map<uint32_t, Weak<SoundSource>>; // by entity id

    void OnEntityMessage(const EntityMessage& message);
    void PlaySoundFX(const char* clip, float volume = 1); // plays each clip at most once in three frames
    void PlayReelingLoopSFX(BoatEntity& boat, bool isReeling);
    void PlayEntityLoopSFX(Loops& loops, const Entity& entity, const char* clip, bool play);

    SoundPlayer* _soundPlayer = nullptr;
    Loops _reelingSFX, _fishFightSFX;
    std::map<std::string, uint64_t> _sfxRateLimitDict; // the frame from which each clip may be played again
};

}
