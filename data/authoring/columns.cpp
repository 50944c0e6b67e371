// Reads the rows of each sheet. A column fills the field with the same name, unless ParseConfig handles the field.
#include "data/authoring/csv_data.h"
#include "gamedata/game_databases.h"
#include "server/game/server_rules.h"

namespace tidewake {

namespace {

// The table to which a column refers, by the end of the column's name. Text cells in such a column are ids of rows in
// that table. The build reports ids that don't exist.
constexpr std::pair<std::string_view, const char*> REFERENCES[] = {
    {"BaitID", "Bait"},       {"BaseBait", "Bait"},           {"ChestID", "Chest"},       {"InstantID", "Chest"},
    {"FishID", "Fish"},       {"FishFilterID", "FishFilter"}, {"GameModeID", "GameMode"}, {"GameStageID", "GameStage"},
    {"MissionID", "Mission"}, {"WorldID", "World"},           {"WorldId", "World"},
};

template<class T> void ReadCell(const CSVData& sheet, int line, std::string_view column, T& value) {
    if constexpr (std::is_same_v<T, std::string>) {
        auto reference = std::ranges::find_if(REFERENCES, [&](auto& r) { return column.ends_with(r.first); });
        value = reference == std::end(REFERENCES) ? sheet.GetString(line, column)
                                                  : sheet.GetReference(line, column, reference->second);
    } else if constexpr (std::is_same_v<T, bool>) {
        value = sheet.GetBool(line, column);
    } else if constexpr (std::is_same_v<T, int>) {
        value = sheet.GetInt(line, column);
    } else if constexpr (std::is_same_v<T, float>) {
        value = sheet.GetFloat(line, column);
    } else if constexpr (std::is_enum_v<T>) {
        value = sheet.GetEnum(line, column, value);
    } else if constexpr (std::is_same_v<T, std::vector<int>>) {
        value = sheet.GetListInt(line, column);
    } else if constexpr (std::is_same_v<T, std::vector<std::string>>) {
        value = sheet.GetListString(line, column);
    } else if constexpr (std::is_same_v<T, std::optional<GoodsItem>>) {
        value = sheet.GetGoods(line, std::string(column));
    } else if constexpr (std::is_same_v<T, GoodsItem>) {
        auto goods = sheet.GetGoods(line, std::string(column));
        if (!goods) sheet.AddError(line, "column " + std::string(column) + "GoodsType is empty");
        value = goods.value_or(GoodsItem());
    } else {
        value = sheet.GetListEnum<typename T::value_type>(line, column);
    }
}

// Fields that are not simply read from the column with the same name
struct Exceptions {
    std::vector<std::string_view> MayBeEmpty; // if the cell is empty, the field keeps its default
    std::vector<std::string_view> ByHand;     // filled by the table's ParseConfig
};

template<class Row>
Row& AddRow(std::vector<Row>& rows, const CSVData& sheet, int line, const Exceptions& exceptions = {}) {
    auto read = [&](std::string_view name, auto& value) {
        auto isAmong = [name](auto& names) { return std::ranges::find(names, name) != names.end(); };
        if (isAmong(exceptions.ByHand)) return;
        if (isAmong(exceptions.MayBeEmpty) && sheet.GetString(line, name).empty()) return;
        ReadCell(sheet, line, name, value);
    };
    rows.emplace_back().Fields(read);
    return rows.back();
}

template<class Row> void AddRows(std::vector<Row>& rows, const CSVData& sheet, const Exceptions& exceptions = {}) {
    for (int line = 0; line < sheet.Count(); ++line) AddRow(rows, sheet, line, exceptions);
}

// Reads a sheet that has one setting per row. Reports settings that are missing, occur twice or are never read.
class Settings {
public:
    explicit Settings(const CSVData& sheet) : _sheet(sheet) {
        for (int line = 0; line < sheet.Count(); ++line)
            if (std::string key = sheet.GetString(line, "Key"); !key.empty() && !_unread.emplace(key, line).second)
                sheet.AddError(line, "'" + key + "' appears twice");
    }
    // If a table is given, the value must be the id of one of its rows, or a list of such ids.
    template<class T> void Read(std::string_view key, T& value, const char* table = nullptr) {
        auto row = _unread.extract(std::string(key));
        if (row.empty()) return _sheet.AddError(-1, "there is no row '" + std::string(key) + "'");
        int line = row.mapped();
        if (std::is_same_v<T, bool> && _sheet.GetString(line, "Value").empty())
            return _sheet.AddError(line, "column Value is empty");
        ReadCell(_sheet, line, "Value", value);
        if (table) _sheet.GetReferences(line, "Value", table);
    }
    void RefuseUnread() const {
        for (auto& [key, line] : _unread) _sheet.AddError(line, "unknown setting '" + key + "'");
    }

private:
    const CSVData& _sheet;
    std::map<std::string, int> _unread; // the row of each unread setting, by key
};
}

void ActivityDatabase::ParseConfig(const CSVData& sheet) { AddRows(_rows, sheet, {.MayBeEmpty = {"RewardChestID"}}); }

void AdPlacementDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line)
        if (!sheet.TryGetBool(line, "Disabled", false)) AddRow(_rows, sheet, line);
}

void BaitDatabase::ParseConfig(const CSVData& sheet) { AddRows(_rows, sheet); }

void ChatDatabase::ParseConfig(const CSVData& sheet) { AddRows(_rows, sheet); }

void ChestDatabase::ParseConfig(const CSVData& sheet) { AddRows(_rows, sheet, {.MayBeEmpty = {"InstantID"}}); }

void DailyRewardDatabase::ParseConfig(const CSVData& sheet) { AddRows(_dailyRewardConfig, sheet); }

void EffectDatabase::ParseConfig(const CSVData& sheet) { AddRows(_rows, sheet, {.MayBeEmpty = {"Base", "Increment"}}); }

// Returns the mass of a fish with this length in pixels. The curve jumps at 100, 200 and 400 pixels. Keep the jumps:
// the species are balanced with them.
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
        if (sheet.GetString(line, "Id").empty()) continue;
        FishConfig& fish =
            AddRow(_rows, sheet, line, {.ByHand = {"Element", "WorldId", "RegionId", "Rank", "FishPower", "Mass"}});
        // The sheet has only the world's number, because formulas in other columns calculate with it.
        fish.WorldId = "world" + sheet.GetString(line, "WorldId");
        fish.Rank = line;
        fish.FishPower = std::ldexp(1.0f, int(fish.Rarity) - 1);
        fish.Mass = MassOf(fish.LengthPixel);
    }
}

void FishFilterDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line)
        if (!sheet.GetString(line, "FilterID").empty()) AddRow(_rows, sheet, line, {.MayBeEmpty = {"WorldID"}});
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

void FishingAttributesDatabase::ParseConfig(const CSVData& sheet) { AddRows(_fishingAttributesConfig, sheet); }

void GameModeDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        if (sheet.GetString(line, "ID").empty() || sheet.TryGetBool(line, "Ignore", false)) continue;
        GameModeConfig& mode = AddRow(_rows, sheet, line);
        if (mode.FishUpgrade && mode.FishbookPhoto) {
            LogWarning("Fishbook Photo mode only works with NoFishUpgrade. Forcing FishUpgrade to false for mode " +
                       mode.ID);
            mode.FishUpgrade = false;
        }
    }
}

void GameStageDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        if (sheet.GetString(line, "Id").empty() || sheet.TryGetBool(line, "Ignore", false)) continue;
        GameStageConfig& stage = AddRow(_rows, sheet, line, {.ByHand = {"Index"}});
        const GameStageConfig* before = _rows.size() > 1 ? &stage - 1 : nullptr;
        stage.Index = before && before->GameModeID == stage.GameModeID ? before->Index + 1 : 0;
    }
}

void GearDatabase::ParseConfig(const CSVData& sheet) {
    AddRows(_rows, sheet);

    for (GoodsType type : EnumUtil::Values<GoodsType>()) {
        if (!*GetDefaultGearID(type)) continue;
        auto isDefault = [type](const GearConfig& gear) {
            return gear.Type == type && gear.Id == GetDefaultGearID(type);
        };
        if (std::ranges::none_of(_rows, isDefault))
            LogError("Missing config for the default gear with goods type '" + std::string(EnumUtil::Name(type)) + "'");
    }
}

void KeyValueDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line)
        if (!sheet.GetString(line, "Key").empty()) AddRow(_keyValueConfig, sheet, line);

    // Check that each value has the type that the game expects.
    using enum KeyValue;
    Settings settings(sheet);
    auto check = [&](std::initializer_list<KeyValue> keys, auto value, const char* table = nullptr) {
        for (KeyValue key : keys) settings.Read(EnumUtil::Name(key), value, table);
    };
    check({ChatForTesterOnly, EnableFeedbackButton}, bool());
    check({KitInventoryLimit, ContestWinners}, int());
    check({MessageDuration, FreeChestCooldownHour, ChestUnlockCostPerHour, KitUpgradeBaseFactor, KitUpgradeRarityExp,
           KitUpgradeLevelExp, KitSellExp, KitSellMult},
          float());
    check({NotchPhoneModelNames}, std::string());
    check({UpcomingActivityProductId}, std::string(), "Product");
    check({WatchAdSkipTimerChestId}, std::string(), "Chest");
    settings.RefuseUnread();
}

void LootDatabase::ParseConfig(const CSVData& sheet) { AddRows(_lootConfig, sheet); }

void MicroCollectionRewardsDatabase::ParseConfig(const CSVData& sheet) { AddRows(_collectionRewardsConfig, sheet); }

void MissionDatabase::ParseConfig(const CSVData& sheet) { AddRows(_rows, sheet, {.MayBeEmpty = {"ChestID"}}); }

void PlayerLevelDatabase::ParseConfig(const CSVData& sheet) { AddRows(_playerLevelConfig, sheet); }

void PlayerNameDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        std::string word = sheet.GetString(line, "Id");
        if (word.empty()) continue;
        (sheet.GetEnum(line, "WordType", WordType::Noun) == WordType::Adjective ? _adjectives : _nouns).push_back(word);
    }
}

void PowerUpDatabase::ParseConfig(const CSVData& sheet) { AddRows(_rows, sheet); }

void ProductDatabase::ParseConfig(const CSVData& sheet) { AddRows(_rows, sheet); }

void ScheduledPromoDatabase::ParseConfig(const CSVData& sheet) {
    AddRows(_rows, sheet, {.MayBeEmpty = {"GameModeID"}});
}

void WorldDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        if (sheet.GetString(line, "Id").empty()) continue;
        WorldConfig& world = AddRow(_rows, sheet, line, {.ByHand = {"Index"}});
        if (world.SkinId.empty()) world.SkinId = world.Id;
        world.Index = line;
    }
}

void ServerRules::ParseConfig(const std::map<std::string, CSVData>& sheets) {
    Settings settings(sheets.at("ServerRules"));
    auto read = [&]<class T>(const char* name, T& value) {
        settings.Read(name, value, std::is_same_v<T, std::vector<std::string>> ? "Chest" : nullptr);
    };
    Values(read);
    settings.RefuseUnread();

    AddRows(Catches, sheets.at("ServerCatch"));
    AddRows(Spawns, sheets.at("ServerSpawn"));
    AddRows(Baits, sheets.at("ServerBait"));
    AddRows(Chests, sheets.at("ServerChest"));
    AddRows(Gifts, sheets.at("ServerGift"));
    AddRows(DailyMissions, sheets.at("ServerMission"));
    AddRows(ChatLines, sheets.at("ServerChat"));
}

}
