// Which column of a sheet becomes which field of its table, sheet by sheet.
#include "data/authoring/csv_data.h"
#include "gamedata/game_databases.h"
#include "server/game/server_rules.h"

namespace tidewake {

void ActivityDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        ActivityConfig activity;
        activity.ID = sheet.GetString(line, "ID");
        activity.AssetID = sheet.GetString(line, "AssetID");
        activity.IsCoop = sheet.GetBool(line, "IsCoop");
        activity.ScoreType = sheet.GetEnum(line, "ScoreType", ActivityScoreType::None);
        activity.EndsOnGoal = sheet.GetBool(line, "EndsOnGoal");
        activity.SpecificFish = sheet.GetBool(line, "SpecificFish");
        activity.MinFishRarity = sheet.GetEnum(line, "MinFishRarity", Rarity::None);
        activity.TargetAmountBase = sheet.GetInt(line, "TargetAmountBase");
        activity.TargetAmountPlayerMult = sheet.GetInt(line, "TargetAmountPlayerMult");
        activity.RandomWeight = sheet.GetInt(line, "RandomWeight");
        activity.MinPlayers = sheet.GetInt(line, "MinPlayers");
        activity.MaxPlayers = sheet.GetInt(line, "MaxPlayers");
        activity.RewardChestID = sheet.GetReferenceIfAny(line, "RewardChestID", "Chest");
        _rows.push_back(std::move(activity));
    }
}

void AdPlacementDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line)
        if (!sheet.TryGetBool(line, "Disabled", false))
            _rows.push_back({sheet.GetString(line, "Id"), sheet.GetString(line, "IOSUnitID"),
                             sheet.GetString(line, "AndroidUnitID"), sheet.GetInt(line, "DailyLimit")});
}

void BaitDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line)
        _rows.push_back({sheet.GetString(line, "Id"), sheet.GetString(line, "LegacyId"),
                         sheet.GetInt(line, "MaxCapacity"), sheet.GetBool(line, "IsInfinite"),
                         sheet.GetBool(line, "AlwaysShow"), sheet.GetBool(line, "IsPremium"),
                         sheet.GetEnum(line, "Rarity", Rarity::None), sheet.GetInt(line, "Boost"),
                         sheet.GetInt(line, "Multiplier")});
}

void ChatDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) _rows.push_back({sheet.GetString(line, "Id")});
}

void ChestDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line)
        _rows.push_back({sheet.GetString(line, "ID"), sheet.GetString(line, "AssetID"),
                         sheet.GetFloat(line, "UnlockDurationHours"), sheet.GetListInt(line, "RarityWeights"),
                         sheet.GetListEnum<GoodsType>(line, "GoodsTypes"),
                         sheet.GetReferenceIfAny(line, "InstantID", "Chest")});
}

void DailyRewardDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line)
        _dailyRewardConfig.push_back({sheet.GetInt(line, "DailyCount"), sheet.GetInt(line, "StreakCount"),
                                      sheet.GetGoods(line, "Reward1"), sheet.GetGoods(line, "Reward2")});
}

void EffectDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        EffectConfig effect;
        effect.ID = sheet.GetString(line, "ID");
        effect.Rank = sheet.GetInt(line, "Rank");
        effect.Rarity = sheet.GetEnum(line, "Rarity", Rarity::None);
        effect.Kind = sheet.GetEnum(line, "Kind", EffectKind::None);
        effect.Attribute = sheet.GetEnum(line, "Attribute", FishingAttribute::None);
        effect.Cosmetic = sheet.GetEnum(line, "Cosmetic", CosmeticKind::None);
        effect.Base = sheet.TryGetFloat(line, "Base", 0);
        effect.Increment = sheet.TryGetFloat(line, "Increment", 0);
        effect.MaxLevel = sheet.GetInt(line, "MaxLevel");
        effect.GearTypes = sheet.GetListEnum<GoodsType>(line, "GearTypes");
        effect.NoDrop = sheet.TryGetBool(line, "NoDrop", false);
        _rows.push_back(std::move(effect));
    }
}

// The pieces do not join at their ends; species are balanced with them as they are.
static float MassOf(int length) {
    auto lerp = [length](float from, float to, float full) {
        return from + (to - from) * std::clamp(float(length) / full, 0.0f, 1.0f);
    };
    if (length <= 100) return lerp(2, 4, 100);
    if (length <= 200) return lerp(4, 8, 200);
    return length <= 400 ? lerp(8, 12, 400) : lerp(12, 20, 800);
}

void FishDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        FishConfig fish;
        fish.Id = sheet.GetString(line, "Id");
        if (fish.Id.empty()) continue;
        fish.HasSpecialVariant = sheet.GetBool(line, "HasSpecialVariant");
        fish.WorldId = "world" + sheet.GetString(line, "WorldId");
        fish.LengthPixel = sheet.GetInt(line, "LengthPixel");
        fish.Rarity = sheet.GetEnum(line, "Rarity", Rarity::None);
        fish.Rank = line;
        fish.MaxSpeed = sheet.GetFloat(line, "MaxSpeed");
        fish.FishPower = std::ldexp(1.0f, int(fish.Rarity) - 1);
        fish.Mass = MassOf(fish.LengthPixel);
        _rows.push_back(std::move(fish));
    }
}

void FishFilterDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        FishFilterConfig filter;
        filter.FilterID = sheet.GetString(line, "FilterID");
        if (filter.FilterID.empty()) continue;
        filter.FishIDs = sheet.GetListString(line, "FishIDs");
        filter.WorldID = sheet.GetReferenceIfAny(line, "WorldID", "World");
        filter.RegionID = sheet.GetString(line, "RegionID");
        auto flag = [&](const char* name, bool& value) { value = sheet.GetBool(line, name); };
        filter.Flags(flag);
        _rows.push_back(std::move(filter));
    }
}

void FishUpgradeDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        auto rarity = sheet.GetEnum(line, "Rarity", Rarity::None);
        std::string fishId = sheet.GetReferenceIfAny(line, "FishID", "Fish");
        auto ladder =
            std::ranges::find_if(_fishUpgradeConfig, [&](auto& l) { return l.Rarity == rarity && l.FishID == fishId; });
        if (ladder == _fishUpgradeConfig.end()) ladder = _fishUpgradeConfig.insert(ladder, {rarity, fishId, {}, {}});
        ladder->Amount.push_back(sheet.GetInt(line, "Amount"));
        ladder->Cost.push_back(sheet.GetGoods(line, "Cost").value_or(GoodsItem()));
    }
}

void FishingAttributesDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line)
        _fishingAttributesConfig.push_back({sheet.GetReference(line, "GameModeID", "GameMode"),
                                            sheet.GetEnum(line, "FishingAttribute", FishingAttribute::LineTensionMax),
                                            sheet.GetInt(line, "Level"), sheet.GetFloat(line, "Value"),
                                            sheet.GetGoods(line, "UpgradeCost").value_or(GoodsItem())});
}

void GameModeDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        GameModeConfig mode;
        mode.ID = sheet.GetString(line, "ID");
        if (mode.ID.empty() || sheet.TryGetBool(line, "Ignore", false)) continue;
        mode.RequireTag = sheet.GetString(line, "RequireTag");
        auto read = [&](const char* name, bool& value) { value = sheet.GetBool(line, name); };
        mode.Switches(read);
        if (mode.FishUpgrade && mode.FishbookPhoto) {
            LogWarning("Fishbook Photo mode only works with NoFishUpgrade. Forcing FishUpgrade to false for mode " +
                       mode.ID);
            mode.FishUpgrade = false;
        }
        _rows.push_back(std::move(mode));
    }
}

void GameStageDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        if (sheet.GetString(line, "Id").empty() || sheet.TryGetBool(line, "Ignore", false)) continue;
        GameStageConfig stage;
        auto read = [&]<class T>(const char* name, T& value) {
            if constexpr (std::is_same_v<T, std::string>)
                value = sheet.GetString(line, name);
            else if constexpr (std::is_same_v<T, bool>)
                value = sheet.GetBool(line, name);
            else if constexpr (std::is_same_v<T, int>)
                value = sheet.GetInt(line, name);
            else
                value = sheet.GetFloat(line, name);
        };
        stage.Authored(read);
        sheet.GetReference(line, "WorldId", "World");
        sheet.GetReference(line, "GameModeID", "GameMode");
        sheet.GetReference(line, "FishFilterID", "FishFilter");
        sheet.GetReference(line, "BaseBait", "Bait");
        stage.Index = !_rows.empty() && _rows.back().GameModeID == stage.GameModeID ? _rows.back().Index + 1 : 0;
        _rows.push_back(std::move(stage));
    }
}

void GearDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line)
        _rows.push_back({sheet.GetString(line, "Id"), sheet.GetEnum(line, "Rarity", Rarity::None),
                         sheet.GetEnum(line, "GoodsType", GoodsType::Hat)});

    for (GoodsType type : {GoodsType::Boat, GoodsType::Fisher, GoodsType::Gloves, GoodsType::Hat, GoodsType::Line,
                           GoodsType::Reel, GoodsType::Rod, GoodsType::AvatarFrame}) {
        auto isDefault = [type](const GearConfig& gear) {
            return gear.Type == type && gear.Id == GetDefaultGearID(type);
        };
        if (std::ranges::none_of(_rows, isDefault))
            LogError("Missing config for the default gear with goods type '" + std::string(EnumUtil::Name(type)) + "'");
    }
}

void KeyValueDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        KeyValueConfig row{sheet.GetString(line, "Key"), sheet.GetString(line, "Value")};
        if (row.Key.empty()) continue;
        auto key = sheet.GetEnum(line, "Key", KeyValue()); // a key that nobody knows is an error
        if (key == KeyValue::UpcomingActivityProductId) sheet.GetReferenceIfAny(line, "Value", "Product");
        if (key == KeyValue::WatchAdSkipTimerChestId) sheet.GetReferenceIfAny(line, "Value", "Chest");
        _keyValueConfig.push_back(std::move(row));
    }
}

void LootDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line)
        _lootConfig.push_back({sheet.GetEnum(line, "Id", LootID::None), sheet.GetInt(line, "MaxCapacity")});
}

void MicroCollectionRewardsDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line)
        _collectionRewardsConfig.push_back({sheet.GetEnum(line, "Rating", Rating::None),
                                            sheet.GetEnum(line, "Rarity", Rarity::None),
                                            sheet.GetGoods(line, "Reward")});
}

void MissionDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        MissionConfig mission;
        mission.ID = sheet.GetString(line, "ID");
        mission.GameModeID = sheet.GetReference(line, "GameModeID", "GameMode");
        mission.AssetID = sheet.GetString(line, "AssetID");
        mission.Kind = sheet.GetEnum(line, "Kind", MissionKind::None);
        mission.Objective = sheet.GetEnum(line, "Objective", MissionObjective::None);
        mission.Tiers = sheet.GetListInt(line, "Tiers");
        mission.CashReward = sheet.GetListInt(line, "CashReward");
        mission.Rarity = sheet.GetEnum(line, "Rarity", Rarity::None);
        mission.Rating = sheet.GetEnum(line, "Rating", Rating::None);
        mission.Element = sheet.GetEnum(line, "Element", Element::None);
        mission.AnyElement = sheet.GetBool(line, "AnyElement");
        mission.IsPremium = sheet.GetBool(line, "IsPremium");
        mission.Multiplier = sheet.GetInt(line, "Multiplier");
        mission.ChestID = sheet.GetReferenceIfAny(line, "ChestID", "Chest");
        mission.Rank = sheet.GetInt(line, "Rank");
        _rows.push_back(std::move(mission));
    }
}

void PlayerLevelDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line)
        _playerLevelConfig.push_back({sheet.GetReference(line, "GameModeID", "GameMode"), sheet.GetInt(line, "Level"),
                                      sheet.GetInt(line, "XP"), sheet.GetGoods(line, "BaseReward1"),
                                      sheet.GetGoods(line, "BaseReward2"), sheet.GetGoods(line, "VIPReward1"),
                                      sheet.GetGoods(line, "VIPReward2")});
}

void PlayerNameDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        std::string word = sheet.GetString(line, "Id");
        if (word.empty()) continue;
        (sheet.GetEnum(line, "WordType", WordType::Noun) == WordType::Adjective ? _adjectives : _nouns).push_back(word);
    }
}

void PowerUpDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line)
        _rows.push_back({sheet.GetString(line, "Id"), sheet.GetEnum(line, "Type", PowerUpType::KillFishes),
                         sheet.GetEnum(line, "RarityEffect", Rarity::None),
                         sheet.GetEnum(line, "RarityVisual", Rarity::None),
                         sheet.GetEnum(line, "Element", Element::None), sheet.GetInt(line, "MaxCapacity")});
}

void ProductDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        auto cost = sheet.GetGoods(line, "Cost"), reward = sheet.GetGoods(line, "Reward");
        if (!cost || !reward) sheet.AddError(line, "a product needs a cost and a reward");
        _rows.push_back({sheet.GetString(line, "ID"), sheet.GetEnum(line, "GroupID", ProductGroupID::None),
                         cost.value_or(GoodsItem()), reward.value_or(GoodsItem()),
                         sheet.GetEnum(line, "Rarity", Rarity::None)});
    }
}

void ScheduledPromoDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line)
        _rows.push_back({sheet.GetString(line, "Id"), sheet.GetFloat(line, "CooldownHours"),
                         sheet.GetReferenceIfAny(line, "GameModeID", "GameMode"), sheet.GetInt(line, "LevelRequired")});
}

void WorldDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        WorldConfig world{sheet.GetString(line, "Id"), sheet.GetString(line, "SkinId"), line};
        if (world.Id.empty()) continue;
        if (world.SkinId.empty()) world.SkinId = world.Id;
        _rows.push_back(std::move(world));
    }
}

void ServerRules::ParseConfig(const std::map<std::string, CSVData>& sheets) {
    const CSVData& values = sheets.at("ServerRules");
    int known = 0;
    auto read = [&]<class T>(const char* name, T& value) {
        int line = 0;
        while (line < values.Count() && values.GetString(line, "Key") != name) ++line;
        if (line == values.Count()) return values.AddError(0, "there is no row '" + std::string(name) + "'");
        ++known;
        if constexpr (std::is_same_v<T, int>)
            value = values.GetInt(line, "Value");
        else if constexpr (std::is_same_v<T, float>)
            value = values.GetFloat(line, "Value");
        else
            value = values.GetReferences(line, "Value", "Chest");
    };
    Values(read);
    if (known < values.Count()) values.AddError(0, "holds rows that nobody knows");

    auto& catches = sheets.at("ServerCatch");
    for (int line = 0; line < catches.Count(); ++line)
        Catches.push_back({catches.GetEnum(line, "Rarity", Rarity::None), catches.GetInt(line, "SaleValue"),
                           catches.GetInt(line, "XP")});
    auto& spawns = sheets.at("ServerSpawn");
    for (int line = 0; line < spawns.Count(); ++line)
        Spawns.push_back({spawns.GetReference(line, "GameStageID", "GameStage"), spawns.GetListInt(line, "Weights")});
    auto& baits = sheets.at("ServerBait");
    for (int line = 0; line < baits.Count(); ++line)
        Baits.push_back({baits.GetReference(line, "BaitID", "Bait"), baits.GetFloat(line, "Lure")});
    auto& chests = sheets.at("ServerChest");
    for (int line = 0; line < chests.Count(); ++line)
        Chests.push_back({chests.GetReference(line, "ChestID", "Chest"), chests.GetInt(line, "Coins"),
                          chests.GetInt(line, "Shrimp")});
    auto& missions = sheets.at("ServerMission");
    for (int line = 0; line < missions.Count(); ++line)
        DailyMissions.push_back({missions.GetReference(line, "MissionID", "Mission"), missions.GetInt(line, "LevelMin"),
                                 missions.GetInt(line, "LevelMax")});
}

}
