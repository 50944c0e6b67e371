#include "fishing/sounds/game_sound_fx_manager.h"

#include "app/session/entities/entity_manager.h"
#include "app/shell/system_context.h"
#include "app/shell/user_context.h"
#include "common/sound_player.h"
#include "common/text_format.h"
#include "engine/random.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/hook/hook_entity.h"

namespace tidewake {

GameSoundFXManager& GameSoundFXManager::Setup(SystemContext& system, EntityEvents& entityEvents) {
    _soundPlayer = &NewChild<SoundPlayer>(*this);
    _soundPlayer->RefreshVolume(system.UserContext()->OptionsManager().SoundFXVolume());
    system.Events().SoundFXVolumeChangedEvent.Join(*this,
                                                   [this](float volume) { _soundPlayer->RefreshVolume(volume); });
    entityEvents.EntityMessageEvent.Join(*this, &GameSoundFXManager::OnEntityMessage);
    return *this;
}

void GameSoundFXManager::OnEntityMessage(const EntityMessage& message) {
    constexpr float OTHERS = 0.2f;
    if (message.As<EMWaterSplash>()) {
        PlaySoundFX("WaterSplashSFX");
    } else if (auto* hooked = message.As<EMFishHooked>()) {
        PlaySoundFX("FishBiteSFX", hooked->Hook->IsMaster() ? 1 : OTHERS);
        if (hooked->CriticalHit) PlaySoundFX("FishBiteCriticalHitSFX");
    } else if (auto* cast = message.As<EMHookCasted>()) {
        PlaySoundFX("HookCastSFX", cast->Boat->IsMaster() ? 1 : OTHERS);
    } else if (message.As<EMHookDashed>()) {
        PlaySoundFX("HookDashSFX");
    } else if (auto* reeling = message.As<EMBoatReeling>()) {
        PlayReelingLoopSFX(*reeling->Boat, reeling->IsReeling);
    } else if (auto* fight = message.As<EMFishFight>()) {
        PlayEntityLoopSFX(_fishFightSFX, *fight->Fish, "FishFightSFX", fight->IsFighting);
    } else if (message.As<EMLineBreak>()) {
        PlaySoundFX("LineBreakSFX");
    } else if (message.As<EMFishZapped>()) {
        PlaySoundFX("ElectrocutionSFX");
    }
}

void GameSoundFXManager::PlaySoundFX(const char* clip, float volume) {
    constexpr uint64_t FRAMES = 3;
    uint64_t frame = Scene().Time().Frame, &next = _sfxRateLimitDict[clip];
    if (frame < next) return;
    next = frame + FRAMES;
    _soundPlayer->PlayClip(SoundClip::Load(clip), volume, Random::Global().Float(0.95f, 1.05f));
}

void GameSoundFXManager::PlayReelingLoopSFX(BoatEntity& boat, bool isReeling) {
    PlayEntityLoopSFX(_reelingSFX, boat, boat.HoldsFish() ? "ReelHookedLoopSFX" : "ReelUnhookedLoopSFX", isReeling);
}

void GameSoundFXManager::PlayEntityLoopSFX(Loops& loops, const Entity& entity, const char* clip, bool play) {
    if (!play) {
        if (auto loop = loops.extract(entity.Id())) SoundPlayer::DestroyAudioSource(loop.mapped().Live());
        return;
    }
    if (loops.contains(entity.Id())) return LogWarning(FormatText("{0} sound FX is already playing", {clip}));
    SoundSource& source = _soundPlayer->CreateAudioSource();
    _soundPlayer->PlayLoopingClip(source, SoundClip::Load(clip), 1);
    loops[entity.Id()] = source;
}

}
