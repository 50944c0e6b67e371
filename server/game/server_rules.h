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
    static constexpr int FLOOR_DEPTH = 10;    // world units below the surface, in each place
    static constexpr int FISH_COME_FROM = 11; // fish appear at most this many world units beyond the ends of the sea

    bool Load(const std::string& folder); // of the game data; false after an error, which it logs

    // In coins and experience, without the bonuses of the player's gear.
    int SaleValue(const FishConfig& fish, float scale, const GameStageConfig& stage) const;
    int CatchXP(const FishConfig& fish, float scale, bool isNewSpecies) const;
    GoodsInventory GiftsFor(Occasion occasion) const;

    float SpecialFishShare = 0; // of all fish that appear, where the stage has any
    float WantedFishShare = 0;  // of the others, while an activity asks for one species
    float SpawnSeconds = 0;     // between two new fish in a sea that is not full
    float ScaleExponent = 0;    // scale = 1 + random ^ this
    float NoticeRadius = 0;     // world units from a wet hook
    float NoticeChance = 0;     // per second, times lure ^ (rarity - 1)
    float ShyDistance = 0;      // world units from the rod at which all fish take a hook; nearer, only this share does:
    float Shyness = 0;          // (distance / ShyDistance) ^ (Shyness * (rarity - 1))
    float TeasedFactor = 0;     // times NoticeChance, for TeasedSeconds after the hook was jerked
    float TeasedSeconds = 0;
    float ApproachSpeed = 0;  // world units a second
    float CriticalFactor = 0; // times the damage of a bite
    float MaxBites = 0;       // fish that would take more than this ignore the hook
    int NewSpeciesXP = 0;
    int BonusEffectRarity = 0;    // gear from this rarity on has a second effect,
    int CosmeticEffectRarity = 0; // and from this one on a cosmetic one
    int PassLevel = 0;            // from this level on, the next catch brings the pass
    int MissionsADay = 0;
    int BoardNames = 0;   // that a ranking shows
    int LightSeconds = 0; // how long dawn, day, dusk and night each last
    int DaysToRain = 0, NightsToStorm = 0;
    int ShoalFish = 0;    // that a power-up calls
    int ScareSeconds = 0; // for which another power-up makes rarer fish more likely
    int ActivityAnnounceSeconds = 0, ActivityRunSeconds = 0, ActivityRestSeconds = 0;
    int QuickActivities = 0; // how many a new room begins with, and their times
    int QuickActivityAnnounceSeconds = 0, QuickActivityRunSeconds = 0, QuickActivityRestSeconds = 0;
    float QuickFishTarget = 0, QuickSpeciesTarget = 0; // times the usual goal for that time
    std::vector<std::string> FirstChests;              // prizes for a player's first activities,
    std::vector<std::string> ChestCycle;               // and for all later ones, repeated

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
        std::vector<int> Weights; // common to legendary

        template<class Visitor> void Fields(Visitor& field) {
            field("GameStageID", GameStageID);
            field("Weights", Weights);
        }
    };
    struct Bait {
        std::string BaitID;
        float Lure = 0;
        float CallChance = 0; // at each cast, of calling a fish of the bait's rarity from afar

        template<class Visitor> void Fields(Visitor& field) {
            field("BaitID", BaitID);
            field("Lure", Lure);
            field("CallChance", CallChance);
        }
    };
    struct Chest {
        std::string ChestID;
        int Coins = 0; // times the FishValueMult of the stage that the player is on
        std::string BaitID;
        int Baits = 0;

        template<class Visitor> void Fields(Visitor& field) {
            field("ChestID", ChestID);
            field("Coins", Coins);
            field("BaitID", BaitID);
            field("Baits", Baits);
        }
    };
    struct Gift { // an occasion may bring several
        enum Occasion Occasion = Occasion::None;
        GoodsItem Reward;

        template<class Visitor> void Fields(Visitor& field) {
            field("Occasion", Occasion);
            field("Reward", Reward);
        }
    };
    struct DailyMission {
        std::string MissionID;
        int LevelMin = 0, LevelMax = 0; // of the players who can get it

        template<class Visitor> void Fields(Visitor& field) {
            field("MissionID", MissionID);
            field("LevelMin", LevelMin);
            field("LevelMax", LevelMax);
        }
    };
    struct ChatLine { // that simulated players write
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

    // The first sheet has one row per value; each of the others is one of the lists above.
    static constexpr const char* SHEETS[] = {"ServerRules", "ServerCatch", "ServerSpawn",   "ServerBait",
                                             "ServerChest", "ServerGift",  "ServerMission", "ServerChat"};
    void ParseConfig(const std::map<std::string, CSVData>& sheets);
};

}
