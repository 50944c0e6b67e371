// Numbers for the game's balance that only the game server needs: what appears, what bites, what a catch or a chest is
// worth. They are in a file of their own, next to the one that clients load.
#pragma once

#include "gamedata/fish_database.h"
#include "gamedata/game_stage_database.h"
#include "model/goods_inventory.h"

#include <map>

namespace tidewake {

enum class Occasion : uint8_t { None, FirstVisit, WelcomeLetter, Pass };

struct ServerRules {
    static constexpr const char* FILE_NAME = "ServerRules.json";
    static constexpr int FLOOR_DEPTH = 10;    // world units below the surface, on every stage
    static constexpr int FISH_COME_FROM = 11; // fish appear at most this many world units beyond the ends of the sea

    // Reads the file in this folder. If that fails, logs an error and returns false.
    bool Load(const std::string& folder);

    // What a catch is worth, in coins and in experience, without the sales bonus of the player's gear.
    int SaleValue(const FishConfig& fish, float scale, const GameStageConfig& stage) const;
    int CatchXP(const FishConfig& fish, float scale, bool isNewSpecies) const;
    GoodsInventory GiftsFor(Occasion occasion) const;

    float SpecialFishShare = 0; // share of special fish among the fish that appear, on stages that have them
    float WantedFishShare = 0;  // while an activity asks for one species: its share among the fish that are not special
    float SpawnSeconds = 0;     // seconds between two new fish, until the sea is full
    float ScaleExponent = 0;    // the scale of a new fish is 1 + random ^ ScaleExponent, with random from 0 to 1
    float NoticeRadius = 0;     // distance at which fish notice a hook in the water, in world units
    // Chance per second that a fish notices a hook. It is multiplied by the bait's Lure ^ (the fish's rarity - 1).
    float NoticeChance = 0;
    float ShyDistance = 0; // hooks at least this many world units from the rod attract fish of all rarities
    // Hooks nearer than ShyDistance attract only this share of the fish of each rarity:
    // (distance / ShyDistance) ^ (Shyness * (rarity - 1))
    float Shyness = 0;
    float TeasedFactor = 0; // multiplies NoticeChance for TeasedSeconds after the hook was jerked
    float TeasedSeconds = 0;
    // After this many seconds in the water, a hook attracts all fish around it, even shy and too strong ones.
    float LongWaitSeconds = 0;
    float ApproachSpeed = 0;  // world units a second
    float CriticalFactor = 0; // multiplies the damage of a critical bite
    float MaxBites = 0;       // a fish ignores the hook if landing it would take more bites than this
    int NewSpeciesXP = 0;
    int BonusEffectRarity = 0;    // gear of at least this rarity has a second effect
    int CosmeticEffectRarity = 0; // gear of at least this rarity also has a cosmetic effect
    int PassLevel = 0;            // players get the pass, LicenseID::AdventureVIP, at this level
    int MissionsADay = 0;
    int BoardNames = 0;   // number of top players that a leaderboard lists
    int LightSeconds = 0; // how long dawn, dusk and night each last; a day lasts twice as long
    int DaysToRain = 0, NightsToStorm = 0;
    int ShoalFish = 0;    // number of fish that a power-up calls
    int ScareSeconds = 0; // how long rare fish appear more often after a power-up has scared off more common ones
    int ActivityAnnounceSeconds = 0, ActivityRunSeconds = 0, ActivityRestSeconds = 0;
    int QuickActivities = 0; // number of short activities with which a new room begins
    int QuickActivityAnnounceSeconds = 0, QuickActivityRunSeconds = 0, QuickActivityRestSeconds = 0;
    // Quick activities multiply their goals by these: QuickFishTarget if all fish count, QuickSpeciesTarget if only one
    // species does.
    float QuickFishTarget = 0, QuickSpeciesTarget = 0;
    std::vector<std::string> FirstChests; // the first chests that a player wins, in this order
    std::vector<std::string> ChestCycle;  // the chests after FirstChests; starts over at the end

    struct Catch {
        enum Rarity Rarity = Rarity::None;
        int SaleValue = 0, XP = 0; // of a fish of scale 1

        template<class Visitor> void Fields(Visitor& field) {
            field("Rarity", Rarity);
            field("SaleValue", SaleValue);
            field("XP", XP);
        }
    };
    struct Spawn {
        std::string GameStageID;
        std::vector<int> Weights; // how likely each rarity is, from common to legendary

        template<class Visitor> void Fields(Visitor& field) {
            field("GameStageID", GameStageID);
            field("Weights", Weights);
        }
    };
    struct Bait {
        std::string BaitID;
        float Lure = 0;
        float CallChance = 0; // chance per cast of calling a fish of the bait's rarity from afar

        template<class Visitor> void Fields(Visitor& field) {
            field("BaitID", BaitID);
            field("Lure", Lure);
            field("CallChance", CallChance);
        }
    };
    struct Chest {
        std::string ChestID;
        int Coins = 0; // multiplied by the FishValueMult of the player's current stage
        std::string BaitID;
        int Baits = 0;

        template<class Visitor> void Fields(Visitor& field) {
            field("ChestID", ChestID);
            field("Coins", Coins);
            field("BaitID", BaitID);
            field("Baits", Baits);
        }
    };
    struct Gift { // an occasion may have several gifts
        enum Occasion Occasion = Occasion::None;
        GoodsItem Reward;

        template<class Visitor> void Fields(Visitor& field) {
            field("Occasion", Occasion);
            field("Reward", Reward);
        }
    };
    struct DailyMission {
        std::string MissionID;
        int LevelMin = 0, LevelMax = 0; // levels of the players who can get this mission

        template<class Visitor> void Fields(Visitor& field) {
            field("MissionID", MissionID);
            field("LevelMin", LevelMin);
            field("LevelMax", LevelMax);
        }
    };
    struct ChatLine { // a chat message of simulated players
        std::string Text;

        template<class Visitor> void Fields(Visitor& field) { field("Text", Text); }
    };
    std::vector<Catch> Catches;
    std::vector<Spawn> Spawns;
    std::vector<Bait> Baits;
    std::vector<Chest> Chests;
    std::vector<Gift> Gifts;
    std::vector<DailyMission> DailyMissions;
    std::vector<ChatLine> ChatLines;

    template<class Visitor> void Fields(Visitor& field) {
        Values(field);
        field("Catches", Catches);
        field("Spawns", Spawns);
        field("Baits", Baits);
        field("Chests", Chests);
        field("Gifts", Gifts);
        field("DailyMissions", DailyMissions);
        field("ChatLines", ChatLines);
    }
    template<class Visitor> void Values(Visitor& field) {
        field("SpecialFishShare", SpecialFishShare);
        field("WantedFishShare", WantedFishShare);
        field("SpawnSeconds", SpawnSeconds);
        field("ScaleExponent", ScaleExponent);
        field("NoticeRadius", NoticeRadius);
        field("NoticeChance", NoticeChance);
        field("ShyDistance", ShyDistance);
        field("Shyness", Shyness);
        field("TeasedFactor", TeasedFactor);
        field("TeasedSeconds", TeasedSeconds);
        field("LongWaitSeconds", LongWaitSeconds);
        field("ApproachSpeed", ApproachSpeed);
        field("CriticalFactor", CriticalFactor);
        field("MaxBites", MaxBites);
        field("NewSpeciesXP", NewSpeciesXP);
        field("BonusEffectRarity", BonusEffectRarity);
        field("CosmeticEffectRarity", CosmeticEffectRarity);
        field("PassLevel", PassLevel);
        field("MissionsADay", MissionsADay);
        field("BoardNames", BoardNames);
        field("LightSeconds", LightSeconds);
        field("DaysToRain", DaysToRain);
        field("NightsToStorm", NightsToStorm);
        field("ShoalFish", ShoalFish);
        field("ScareSeconds", ScareSeconds);
        field("ActivityAnnounceSeconds", ActivityAnnounceSeconds);
        field("ActivityRunSeconds", ActivityRunSeconds);
        field("ActivityRestSeconds", ActivityRestSeconds);
        field("QuickActivities", QuickActivities);
        field("QuickActivityAnnounceSeconds", QuickActivityAnnounceSeconds);
        field("QuickActivityRunSeconds", QuickActivityRunSeconds);
        field("QuickActivityRestSeconds", QuickActivityRestSeconds);
        field("QuickFishTarget", QuickFishTarget);
        field("QuickSpeciesTarget", QuickSpeciesTarget);
        field("FirstChests", FirstChests);
        field("ChestCycle", ChestCycle);
    }

    // The first sheet has one row per value. Each of the other sheets fills one of the lists above.
    static constexpr const char* SHEETS[] = {"ServerRules", "ServerCatch", "ServerSpawn",   "ServerBait",
                                             "ServerChest", "ServerGift",  "ServerMission", "ServerChat"};
    void ParseConfig(const std::map<std::string, CSVData>& sheets);
};

}
