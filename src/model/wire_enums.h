// Small enumerations that the game server, the game data and the client share. Never change their numbers, which are
// used in messages and in the game data. (Don't include X11 headers before this one: they define None as a macro.)
#pragma once

#include "engine/standard.h"

namespace tidewake {

enum class GoodsType : uint8_t {
    Bait,
    Loot,
    Boat,
    Reel,
    Rod,
    Hat,
    Fisher,
    Gloves,
    Line,
    PowerUp,
    LootBox,
    AdPlacement,
    License,
    AvatarFrame,
    Chest,
    None = 255,
};

enum class LootID : uint16_t { None, Coin, Cash, AdWatched, UpgradeToken };
enum class LicenseID : uint16_t { None, AdventureVIP };

enum class Rarity : uint8_t { None, Common, Uncommon, Rare, Epic, Legendary };
enum class Element : uint8_t { None, Dark, Electric, Fire, Grass, Ice, Light };
enum class Rating : uint8_t { D, C, B, A, S, None = 255 };

enum class FishingAttribute : uint8_t {
    LineTensionMax,
    ReelingSpeed,
    LineLength,
    CastDistanceMax,
    OvertensionResistance,
    CriticalHit,
    GrowFish,
    SellPlus,
    CritStun,
    None = 255,
};

enum class TutorialID : uint8_t { // in a bit mask, bit n stands for tutorial number n
    None,
    MoveBoat,
    CastLine,
    ReelIn,
    CastLineReminder,
    AttackDefense,
    ReelInReminder,
    FishFight,
    LevelUpFish,
    AttributeUpgrade,
    LineBreakFishTooStrong,
    LineBreakFishTooStrongCanUpgrade,
    LineBreakOverextended,
    LineBreakStopReeling,
    KeepFishing,
    LevelUpFishReminder,
    Bait,
    Gear,
    Friends,
    Dash,
    XP,
    Kit,
    ChestUnlock,
    AttackUpgrade,
};

enum class DisconnectReason : uint8_t {
    None,
    Inactivity,
    TokenExpired,
    InvalidToken,
    ConnectingTimedOut,
    ConnectedTimedOut,
    ConnectionDenied,
    OtherDevice,
    ServerError,
    ByRequest,
    RoomClosed,
    WebSocketError,
    WebSocketClose,
    WebSocketNoConnect,
};

enum class MeteoStatus : uint8_t { Dawn, Day, Dusk, Night, Rain, Storm };
enum class PlayerOccupation : uint8_t { None, Fishing, WatchingAd, Chat };
enum class EntityKind : uint8_t { None, Square, Fish, Boat, Hook };
enum class DecoratorKind : uint8_t { None, Hook };
enum class FisherAnimationState : uint8_t {
    normal,
    struggle,
    bigStruggle,
    sad,
    happy,
    excited,
    cast,
    dash,
    noRodSad,
    noRodHappy,
    noRodIdle,
};

enum class KitAction : uint8_t { None, Sell, Upgrade, Delete, Acknowledge, ToggleFavorite };
enum class KitAttributeFlag : uint8_t { None = 0, New = 1, Favorite = 2 }; // bits that can be combined
enum class SlotAction : uint8_t { None, Open, Unlock, Queue, OpenOverflow, DiscardOverflow };
enum class SlotStatus : uint8_t { Empty, Locked, Queued, Unlocking, Unlocked };
enum class MissionAction : uint8_t { None, Redeem };
enum class MissionKind : uint8_t { None, Progress, Target, Daily };
enum class MissionObjective : uint8_t {
    None,
    AddFriends,
    CastBait,
    CatchFish,
    CritFish,
    FisherScore,
    LineBreak,
    SellFish,
    SellGear,
    SpendUpgradeGear,
    StunFish,
    OpenChest,
    UpgradeGear,
    XP,
};
enum class ActivityScoreType : uint8_t { None, Coins, Scale, CoinsTotal, Count };
enum class ProductGroupID : uint8_t { None, BaitSpecialOffer, ConvertCoin, SecondOffer, Shop, KitOffer };
enum class PowerUpType : uint8_t { KillFishes, SpawnFishes };
enum class EffectKind : uint8_t { None, Attribute, Cosmetic };
enum class CosmeticKind : uint8_t { None, Trail, Emitter, Glow, HitFX };
enum class ReportUserReason : uint8_t { Chatting, Cheating, Harassment };

}
