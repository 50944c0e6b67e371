#include "hud/menu/menu_sounds.h"

#include "app/shell/system_context.h"
#include "app/shell/user_context.h"
#include "common/sound_player.h"
#include "engine/clock.h"
#include "engine/random.h"
#include "hud/menu/game_menu_events.h"
#include "ui/orvel_button.h"
#include "ui/orvel_canvas.h"

namespace tidewake {

static SoundPlayer& NewPlayer(const Component& owner, SystemContext& system) {
    auto& player = NewChild<SoundPlayer>(owner);
    player.RefreshVolume(system.UserContext() ? system.UserContext()->OptionsManager().SoundFXVolume() : 1);
    system.Events().SoundFXVolumeChangedEvent.Join(player, [&player](float volume) { player.RefreshVolume(volume); });
    // Some menus are created before the login. They get the player's volume once the player's settings are known.
    system.Events().UserContextChangedEvent.Join(
        player, [&player](UserContext& user) { player.RefreshVolume(user.OptionsManager().SoundFXVolume()); });
    return player;
}

static void Play(SoundPlayer& player, const std::string& clip, float volume, float pitch = 0) {
    player.PlayClip(SoundClip::Load(clip), volume, pitch == 0 ? Random::Global().Float(0.95f, 1.05f) : pitch);
}

MenuSoundFXManager& MenuSoundFXManager::Setup(SystemContext& system, OrvelEvents& orvelEvents) {
    _soundPlayer = &NewPlayer(*this, system);
    orvelEvents.ButtonClickedEvent.Join(*this, &MenuSoundFXManager::OnButtonClicked);
    orvelEvents.PopupDismissEvent.Join(*this, [this] { Play(*_soundPlayer, "ButtonDismissSFX", 1); });
    return *this;
}

void MenuSoundFXManager::OnButtonClicked(OrvelButton& button) {
    Play(*_soundPlayer,
         !button.IsInteractable()    ? "ButtonDisableSFX"
         : button.ClickSFX().empty() ? "ButtonClickSFX"
                                     : button.ClickSFX(),
         1);
}

GameMenuSoundFXManager& GameMenuSoundFXManager::Setup(SystemContext& system, GameMenuEvents& events) {
    _soundPlayer = &NewPlayer(*this, system);
    auto on = [this](auto& event, const char* clip, float volume = 1) {
        event.Join(*this, [=, this](const auto&...) { PlaySoundFX(clip, volume); });
    };
    auto rising = [this](auto& event, const char* clip) {
        event.Join(*this, [=, this](const auto&...) { PlaySoundFX(clip, 0.5f, HandleIncrementalPitch(clip)); });
    };
    auto fireworks = [this](Vec3) { Start(SpawnFireworkCR()); };
    on(events.ChestTimerSkippedEvent, "CashRegisterSFX");
    on(events.ProductPurchasedEvent, "CashRegisterSFX");
    on(events.FishSoldEvent, "CashRegisterSFX");
    on(events.FishUpgradedEvent, "CashRegisterSFX");
    on(events.FishLevelReachedEvent, "GearUpgradeSFX");
    on(events.FishingAttributeUpgradedEvent, "CashRegisterSFX");
    on(events.PhotoSentToFishbookEvent, "PhotoToFishbookSFX");
    on(events.FishCollectedEvent, "FishCollectedSFX", 0.9f);
    rising(events.GearEffectRevealedEvent, "GearEffectRevealSFX");
    rising(events.RewardRevealedEvent, "RewardRevealSFX");
    on(events.GearSoldEvent, "GearSoldSFX");
    on(events.GearUpgradedEvent, "GearUpgradeSFX");
    on(events.LootBoxAppearedEvent, "LootBoxAppearedSFX", 0.5f);
    on(events.LootBoxOpenedEvent, "LootBoxOpenedSFX", 0.5f);
    on(events.LootBoxRewardRevealedEvent, "LootBoxRewardRevealedSFX", 0.5f);
    on(events.NewChestInSlotsEvent, "ChestInSlotSFX");
    on(events.PictureFlashEvent, "PictureFlashSFX", 0.8f);
    on(events.SpecialFishSpawnedEvent, "FishSpawnSpecialSFX", 0.8f);
    on(events.StampingStartedEvent, "StampSFX", 0.5f);
    on(events.UpgradeTokenCollectedEvent, "UpgradeTokenCollectedSFX");
    on(events.XPCollectedEvent, "XPCollectedSFX");
    on(events.BaitCollectedEvent, "BaitCollectedSFX");
    on(events.PowerUpAnnounceShowEvent, "PowerUpActivationSFX");
    on(events.ToastNotificationShownEvent, "ToastNotificationSFX", 0.8f);
    events.BountyWinnerAnnouncedEvent.Join(*this, fireworks);
    events.ActivityResultCompletedEvent.Join(*this, fireworks);
    events.RarityStarPopEvent.Join(*this,
                                   [this](int star, Vec3) { PlaySoundFX("StarPopSFX", 1, 1 + 0.15f * float(star)); });
    events.LootCollectedEvent.Join(*this, [this](LootID loot, Vec3) {
        constexpr int COIN_SOUNDS = 6;
        if (loot == LootID::Cash) PlaySoundFX("CashCollectedSFX", 1);
        if (loot == LootID::Coin)
            PlaySoundFX("CoinCollectedSFX" + std::to_string(Random::Global().Int(1, COIN_SOUNDS + 1)), 0.5f);
    });
    return *this;
}

void GameMenuSoundFXManager::PlaySoundFX(const std::string& clip, float volume, float pitch) {
    Play(*_soundPlayer, clip, volume, pitch);
}

float GameMenuSoundFXManager::HandleIncrementalPitch(const std::string& clip) {
    auto [last, isFirst] = _lastRewardShown.try_emplace(clip);
    double now = Clock::Seconds();
    float pitch = !isFirst && now - last->second.At <= 1 ? last->second.Pitch + 0.15f : 1;
    last->second = {now, pitch};
    return pitch;
}

// Plays two sounds, in time with the two bursts that GameMenuSpecialFXManager shows.
Task GameMenuSoundFXManager::SpawnFireworkCR() {
    PlaySoundFX("FireworkSFX", 1);
    co_await Seconds(0.3f);
    PlaySoundFX("FireworkSFX", 1);
}

}
