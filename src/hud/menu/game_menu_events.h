// Events for what the player has seen or done in the menus of a game. Sounds, effects, music and tutorials listen to
// them. Each position is the world position of a widget.
#pragma once

#include "engine/event.h"
#include "engine/vector.h"
#include "model/goods_inventory.h"

namespace tidewake {

struct BaitConfig;
struct GameParameters;
struct GameStageConfig;
struct GearConfig;
struct ProductConfig;

struct GameMenuEvents {
    Event<> ChestTimerSkippedEvent;
    Event<const GameParameters&> GameReadyEvent;
    Event<const ProductConfig&> ProductPurchasedEvent;
    Event<> FishCollectedEvent, FishSoldEvent, FishLevelReachedEvent;
    Event<const GoodsInventory&> FishUpgradedEvent;                               // cost of the upgrade
    Event<FishingAttribute, const GoodsInventory&> FishingAttributeUpgradedEvent; // attribute, cost of the upgrade
    Event<int, Vec3> GearEffectRevealedEvent;                                     // strength of the effect, position
    Event<> GearFavoriteToggledEvent, GearSoldEvent;
    Event<GoodsType, Vec3> GearUpgradedEvent;
    Event<LootID, Vec3> LootCollectedEvent;
    Event<Vec3> NewChestInSlotsEvent;
    Event<> PictureFlashEvent, SpecialFishSpawnedEvent, StampingStartedEvent;
    Event<int, Vec3> StampingEndedEvent; // a stamp, such as a rating, has landed: strength of its effect, position
    Event<const BaitConfig&> BaitEquipEvent;
    Event<const GearConfig&> GearEquipEvent;
    Event<> LootBoxAppearedEvent, LootBoxOpenedEvent, LootBoxRewardRevealedEvent;
    Event<> XPCollectedEvent, UpgradeTokenCollectedEvent, BaitCollectedEvent, PowerUpAnnounceShowEvent;
    Event<Vec3> BountyWinnerAnnouncedEvent, ActivityResultCompletedEvent;
    Event<> LevelUpEvent, MissionRedeemedEvent;
    Event<Vec3> RewardRevealedEvent;
    Event<bool> HudMenuVisibilityChangedEvent; // also raised when the chat opens or closes
    Event<> BadgeHudMenuVisibilityChangedEvent;
    Event<const GameStageConfig&> LocationEnteredEvent;
    Event<> PhotoSentToFishbookEvent;
    Event<const std::string&, int> FishCaughtPictureReadyEvent; // the species, and the XP for it
    Event<int, Vec3> RarityStarPopEvent;                        // index of the star, position
    Event<> ToastNotificationShownEvent;
};

}
