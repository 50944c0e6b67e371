#include "data/authoring/data_check.h"

#include "common/enum_util.h"
#include "common/localization.h"
#include "common/text_format.h"
#include "gamedata/fish_util.h"
#include "gamedata/line_tension.h"
#include "model/fixed_point.h"

#include <set>

namespace tidewake {

namespace {

// Returns where the row with this id is, for error messages. A special variant has no row of its own, so this is the
// row of its base species.
std::string PlaceOf(const Sheets& sheets, const std::string& table, const std::string& id) {
    std::string place = table + ".tsv";
    auto found = sheets.find(table);
    if (found == sheets.end()) return place;
    const CSVData& sheet = found->second;
    const char* column = sheet.HasField("Id") ? "Id" : sheet.HasField("ID") ? "ID" : "FilterID";
    size_t longest = 0;
    for (int line = 0; line < sheet.Count(); ++line) {
        std::string cell = sheet.GetString(line, column);
        // The id of a special variant begins with that of its base species, so the longest match counts.
        if (cell.empty() || cell.size() < longest || !id.starts_with(cell)) continue;
        longest = cell.size();
        place = sheet.Place(line);
    }
    return place;
}

class Checker {
public:
    Checker(const GameDatabases& databases, const ServerRules& rules, const Sheets& sheets,
            std::vector<std::string>& faults)
        : _db(databases)
        , _rules(rules)
        , _sheets(sheets)
        , _faults(faults) {}

    void CheckAll() {
        CheckNeededRows();
        CheckStages();
        CheckGear();
        CheckLevels();
        CheckFishBook();
        CheckMissions();
        CheckShop();
        CheckNames();
        CheckServerRules();
    }

private:
    void Require(bool holds, const std::string& place, const std::string& reason) {
        if (!holds) _faults.push_back(place + ": " + reason);
    }
    std::string Place(const char* table, const std::string& id) const { return PlaceOf(_sheets, table, id); }

    template<class Row> void RequireRow(const Row* row, const char* table, const std::string& id) {
        Require(row, std::string(table) + ".tsv", "the game needs a row '" + id + "'");
    }

    void CheckNeededRows() {
        RequireRow(_db.FishDB().GetDefaultConfig(), "Fish", FishDatabase::DefaultFishId);
        RequireRow(_db.FishFilterDB().GetDefaultConfig(), "FishFilter", FishFilterDatabase::DefaultFishFilterID);
        RequireRow(_db.BaitDB().GetDefaultConfig(), "Bait", BaitDatabase::DefaultBaitID);
        RequireRow(_db.GearDB().GetConfig(GearDatabase::FisherPennyID), "Gear", GearDatabase::FisherPennyID);
        RequireRow(_db.MissionDB().GetConfig(MissionDatabase::TutorialMissionId), "Mission",
                   MissionDatabase::TutorialMissionId);
        RequireRow(_db.ProductDB().GetConfig(ProductDatabase::AdWatchGearOfferID), "Product",
                   ProductDatabase::AdWatchGearOfferID);
        for (const char* id :
             {AdPlacementDatabase::AdPlacementGearChest, AdPlacementDatabase::AdPlacementSkipChestTimer})
            RequireRow(_db.AdPlacementDB().GetConfig(id), "AdPlacement", id);
        for (LootID loot : {LootID::Coin, LootID::Cash})
            RequireRow(_db.LootDB().GetConfig(loot), "Loot", std::string(EnumUtil::Name(loot)));
        for (PowerUpType type : {PowerUpType::KillFishes, PowerUpType::SpawnFishes})
            Require(!_db.PowerUpDB().GetHashedIdByPowerUpType(type).empty(), "PowerUp.tsv",
                    "the game needs a power-up of type " + std::string(EnumUtil::Name(type)));
        for (int day = 1; day <= 7; ++day)
            Require(_db.DailyRewardDB().GetStreakReward(day).has_value(), "DailyReward.tsv",
                    "day " + std::to_string(day) + " of a streak has no reward");
    }

    void CheckStages() {
        const GameStageConfig* before = nullptr;
        for (const GameStageConfig& stage : _db.GameStageDB().GetGameStageConfigs()) {
            std::string place = Place("GameStage", stage.Id);
            LineTension line(stage, 0);
            float strongest = line.PullOf({int(Rarity::Legendary), FishUtil::FishScaleMax, true}, false, false);
            float weakest = line.PullOf({int(Rarity::Uncommon), FishUtil::FishScaleMin, true}, true, false);
            Require(strongest < stage.FLCMaxTension, place,
                    "no player could hold the strongest fish: even when the player lets go, it pulls with " +
                        FixedDecimals(double(strongest), 2) + ", and the line holds " +
                        FixedDecimals(double(stage.FLCMaxTension), 2));
            Require(weakest > stage.FLCMaxTension, place,
                    "uncommon fish put up no fight: they pull with " + FixedDecimals(double(weakest), 2) +
                        ", and the line holds " + FixedDecimals(double(stage.FLCMaxTension), 2));
            constexpr int WIDEST_VIEW = 36; // world units that a 20:9 phone shows when held sideways
            constexpr int REACH = int(NetworkMessageUtil::WIDTH), WIDEST = REACH - 2 * ServerRules::FISH_COME_FROM,
                          LOWEST = 2 * ServerRules::FLOOR_DEPTH;
            Require(stage.WorldWidth >= WIDEST_VIEW && stage.WorldWidth <= WIDEST && stage.WorldHeight >= LOWEST &&
                        stage.WorldHeight < REACH,
                    place,
                    FormatText("WorldWidth must be {0} to {1}, and WorldHeight {2} to {3}",
                               {WIDEST_VIEW, WIDEST, LOWEST, REACH - 1}));
            Require(stage.WaterMaxDepth < ServerRules::FLOOR_DEPTH, place,
                    FormatText("WaterMaxDepth must be less than {0}, the depth of the sea floor",
                               {ServerRules::FLOOR_DEPTH}));
            Require(stage.WaterMinDepth < stage.WaterMaxDepth && stage.FishLifetimeMin <= stage.FishLifetimeMax &&
                        stage.MaxFishSpawned > 0,
                    place, "no fish could live here: check the depths, the lifetimes and MaxFishSpawned");
            for (const std::string& date : {stage.TimeStart, stage.TimeEnd})
                Require(date.empty() || TimeUtil::Parse(date, DateTime::Min()) != DateTime::Min(), place,
                        "'" + date + "' is not a date such as 2026-12-01 or 2026-12-01T18:00:00Z");
            Require(stage.Season().StartDate < stage.Season().EndDate, place, "TimeEnd is not later than TimeStart");
            if (stage.IsSeasonal()) {
                Require(stage.LevelRequired <= 1, place,
                        "a stage with TimeStart or TimeEnd must have LevelRequired 1, or players who reach that level "
                        "are told of it all year");
                continue;
            }
            bool follows = before && before->GameModeID == stage.GameModeID;
            Require(!follows || before->LevelRequired < stage.LevelRequired, place,
                    "needs a higher level than the stage before it");
            before = &stage;
        }
        for (const char* id : {GameStageDatabase::TutorialGameStageID, GameStageDatabase::AdventureFirstGameStageID}) {
            const GameStageConfig& stage = *_db.GameStageDB().Find(id);
            const GameModeConfig* mode = _db.GameModeDB().GetGameModeConfig(stage.GameModeID);
            Require(!stage.IsSeasonal() && stage.AlwaysUnlocked && mode && mode->RequireTag.empty(),
                    Place("GameStage", id),
                    "every player begins here: it must be AlwaysUnlocked, without TimeStart, TimeEnd, or a RequireTag "
                    "in its mode");
        }
        auto& modes = _db.GameModeDB().GetGameModeConfigs();
        Require(std::ranges::any_of(modes, &GameModeConfig::IsTutorial), "GameMode.tsv", "there is no tutorial mode");
        RequireRow(_db.GameModeDB().GetGameModeConfig(GameModeDatabase::AdventureGameModeID), "GameMode",
                   GameModeDatabase::AdventureGameModeID);
    }

    void CheckGear() {
        for (const GearConfig& gear : _db.GearDB().GetConfigs()) {
            if (!IsGear(gear.Type) || gear.IsCharacter()) continue;
            bool hasMainEffect = std::ranges::any_of(_db.EffectDB().GetConfigs(), [&](const EffectConfig& effect) {
                return effect.Rank == 1 && effect.Kind == EffectKind::Attribute && effect.Rarity == gear.Rarity &&
                       std::ranges::find(effect.GearTypes, gear.Type) != effect.GearTypes.end();
            });
            Require(hasMainEffect, Place("Gear", gear.Id), "no effect of rank 1 fits this type and rarity");
        }
        for (const EffectConfig& effect : _db.EffectDB().GetConfigs())
            if (effect.Attribute == FishingAttribute::OvertensionResistance && effect.Increment < 1) {
                Require(false, Place("Effect", effect.ID),
                        "Increment must be at least 1: the line's strength counts in whole steps, so some levels would "
                        "change nothing");
                break; // a row of the sheet may describe several effects
            }
        Require(_db.GearDB().GetDefaultConfig(GoodsType::Fisher)->IsCharacter(), "Gear.tsv",
                std::string(GearDatabase::FisherHunterID) +
                    " must have rarity 0, because every player begins as this character");
        // If a chest drew a rarity of which a slot has no gear, the player would get the slot's default gear.
        for (GoodsType slot : GEAR_SLOTS) {
            std::set<Rarity> found;
            for (const GearConfig* gear : _db.GearDB().GetConfigs(slot))
                if (!gear->IsCharacter()) found.insert(gear->Rarity);
            Require(found.size() == 5, "Gear.tsv",
                    std::string(EnumUtil::Name(slot)) + " needs at least one item of each rarity");
        }
        for (const ChestConfig& chest : _db.ChestDB().GetConfigs()) {
            bool hasReward = chest.RewardWeights.size() == 5 &&
                             std::ranges::any_of(chest.RewardWeights, [](int weight) { return weight > 0; });
            Require(hasReward, Place("Chest", chest.ID), "needs five weights, from common to legendary, not all 0");
            Require(!chest.GoodsTypes.empty() && std::ranges::all_of(chest.GoodsTypes, IsGear),
                    Place("Chest", chest.ID), "needs at least one type of gear in GoodsTypes");
        }
    }

    void CheckLevels() {
        for (const GameModeConfig& mode : _db.GameModeDB().GetGameModeConfigs()) {
            int level = 2, before = 0, count = 0;
            for (const PlayerLevelConfig& row : _db.PlayerLevelDB().GetConfigs()) count += row.GameModeID == mode.ID;
            for (; _db.PlayerLevelDB().GetBaseRewards(mode.ID, level); ++level) {
                int needed = _db.PlayerLevelDB().GetLevelXPNeeded(mode.ID, level);
                Require(needed > before && needed <= 65535, "PlayerLevel.tsv",
                        "level " + std::to_string(level) + " of " + mode.ID +
                            " needs more experience than the one before it, and at most 65535");
                before = needed;
            }
            Require(count > 0 && level == count + 2, "PlayerLevel.tsv",
                    mode.ID + " needs each level from 2 on exactly once; look at level " + std::to_string(level));
        }
    }

    void CheckFishBook() {
        for (int rarity = 1; rarity <= 5; ++rarity) {
            auto* ladder = _db.FishUpgradeDB().GetConfig("", Rarity(rarity));
            Require(ladder && ladder->MaxLevel() == 10, "FishUpgrade.tsv",
                    "rarity " + std::to_string(rarity) + " needs ten levels");
            for (Rating rating : {Rating::D, Rating::C, Rating::B, Rating::A, Rating::S})
                Require(_db.MicroCollectionRewardsDB().GetCollectionRewards(rating, Rarity(rarity)).has_value(),
                        "MicroCollectionRewards.tsv",
                        "there is no reward for rating " + std::string(EnumUtil::Name(rating)) + " and rarity " +
                            std::to_string(rarity));
        }
    }

    void CheckMissions() {
        std::set<int> ranks;
        for (const MissionConfig& mission : _db.MissionDB().GetConfigs()) {
            std::string place = Place("Mission", mission.ID);
            bool rises = std::ranges::adjacent_find(mission.Tiers, std::greater_equal()) == mission.Tiers.end();
            Require(!mission.Tiers.empty() && mission.Tiers.size() == mission.CashReward.size() && rises, place,
                    "needs rising tiers, and a reward for each");
            Require(ranks.insert(mission.Rank).second, place, "has the same rank as another mission");
            Require(mission.Objective != MissionObjective::None, place, "needs an Objective");
            bool isDaily = mission.Kind == MissionKind::Daily,
                 lasts = mission.Objective == MissionObjective::AddFriends ||
                         mission.Objective == MissionObjective::FisherScore;
            Require(!isDaily || !lasts, place,
                    "a daily mission cannot count friends or the fisher score, which grow over several days");
            Require(isDaily ==
                        std::ranges::count(_rules.DailyMissions, mission.ID, &ServerRules::DailyMission::MissionID),
                    place, "ServerMission.tsv must list each daily mission once, and no other missions");
        }
    }

    void CheckShop() {
        int packs = 0, before = 0;
        for (const ProductConfig* pack : _db.ProductDB().GetConfigByGroupID(ProductGroupID::ConvertCoin)) {
            Require(pack->Reward.Amount > before, Place("Product", pack->ID),
                    "coin packs must be in order, the smallest first");
            before = pack->Reward.Amount;
            ++packs;
        }
        Require(packs >= 3, "Product.tsv", "the shop shows three coin packs, and there are " + std::to_string(packs));
        auto kits = _db.ProductDB().GetConfigByGroupID(ProductGroupID::KitOffer);
        Require(!kits.empty() && kits.size() <= GEAR_SLOTS.size() &&
                    std::ranges::is_sorted(kits, {}, &ProductConfig::Rarity),
                "Product.tsv", "the group KitOffer needs 1 to 6 products, the lowest rarity first");
        for (const ProductConfig* kit : kits)
            Require(kit->Rarity != Rarity::None, Place("Product", kit->ID),
                    "needs a rarity, because characters (rarity 0) are not for sale");
        std::set<uint16_t> sold;
        for (const ProductConfig& product : _db.ProductDB().GetConfigs())
            if (product.Reward.GoodsType == GoodsType::Bait) sold.insert(product.Reward.ID);
        for (const BaitConfig& bait : _db.BaitDB().GetConfigs())
            Require(bait.IsInfinite || sold.contains(bait.HashedId()), Place("Bait", bait.Id),
                    "no row of Product.tsv sells it");
    }

    void CheckNames() {
        constexpr size_t LONGEST_NAME = 15;
        const CSVData& sheet = _sheets.at("PlayerName");
        std::map<std::string, size_t> longest;
        for (int line = 0; line < sheet.Count(); ++line) {
            size_t& length = longest[sheet.GetString(line, "WordType")];
            length = std::max(length, size_t(Utf16Length(sheet.GetString(line, "Id"))));
        }
        Require(longest["Noun"] > 0 && longest["Adjective"] > 0 &&
                    longest["Noun"] + longest["Adjective"] <= LONGEST_NAME,
                "PlayerName.tsv", "the longest adjective and the longest noun must make a name of at most 15 letters");
    }

    void CheckServerRules() {
        for (const ServerRules::Spawn& spawn : _rules.Spawns) {
            // For each rarity: whether the stage's fish filter has such a species, and whether the server lets such
            // fish appear.
            std::vector<bool> lives(5), appears(5);
            const GameStageConfig& stage = *_db.GameStageDB().GetGameStageConfig(spawn.GameStageID);
            for (const std::string& id : _db.FishFilterDB().GetConfig(stage.FishFilterID)->FishIDs)
                if (auto* fish = _db.FishDB().GetConfig(id); !fish->SpecialFish())
                    lives[size_t(fish->Rarity) - 1] = true;
            for (size_t i = 0; i < std::min<size_t>(5, spawn.Weights.size()); ++i) appears[i] = spawn.Weights[i] > 0;
            Require(lives == appears, "ServerSpawn.tsv",
                    "the weights of " + stage.Id + " do not match the rarities in its fish filter");
        }
        auto each = [&](size_t rows, size_t needed, const char* sheet, const char* what) {
            Require(rows == needed, sheet, std::string("needs one row for each ") + what);
        };
        Require(_db.PlayerLevelDB().GetBaseRewards(GameModeDatabase::AdventureGameModeID, _rules.PassLevel).has_value(),
                "ServerRules.tsv", "PassLevel is not a level of the adventure, so nobody could earn the pass");
        Require(_rules.LightSeconds > 0, "ServerRules.tsv", "LightSeconds must be at least 1");
        Require(_rules.DaysToRain > 0 && _rules.NightsToStorm > 0, "ServerRules.tsv",
                "DaysToRain and NightsToStorm must be at least 1, which means every day or night");
        for (Occasion occasion : EnumUtil::Values<Occasion>())
            Require((occasion == Occasion::None) ==
                        !std::ranges::count(_rules.Gifts, occasion, &ServerRules::Gift::Occasion),
                    "ServerGift.tsv", "each occasion needs a gift; check " + std::string(EnumUtil::Name(occasion)));
        each(_rules.Spawns.size(), _db.GameStageDB().GetConfigs().size(), "ServerSpawn.tsv", "game stage");
        each(_rules.Baits.size(), _db.BaitDB().GetConfigs().size(), "ServerBait.tsv", "bait");
        each(_rules.Chests.size(), _db.ChestDB().GetConfigs().size(), "ServerChest.tsv", "chest");
        each(_rules.Catches.size(), 5, "ServerCatch.tsv", "rarity");

        auto dearest = std::ranges::max_element(_db.GameStageDB().GetConfigs(), {}, &GameStageConfig::FishValueMult);
        for (size_t i = 0; i < _rules.Catches.size(); ++i) {
            float most = float(_rules.Catches[i].SaleValue) * FishUtil::FishScaleMax * dearest->FishValueMult;
            Require(most <= UINT16_MAX, _sheets.at("ServerCatch").Place(int(i)),
                    "the largest fish would be worth " + FixedDecimals(double(most), 0) + " coins in " + dearest->Id +
                        "; the maximum is 65535");
        }
    }

    const GameDatabases& _db;
    const ServerRules& _rules;
    const Sheets& _sheets;
    std::vector<std::string>& _faults;
};

}

void CheckIds(GameDatabases& databases, const Sheets& sheets, std::vector<std::string>& faults) {
    std::map<std::string, std::set<std::string>> known;
    auto collect = [&](const char*, auto& table) {
        if constexpr (requires { table.IsHashed(); }) {
            std::string name = table.GetConfigName();
            std::map<uint16_t, std::string> hashes;
            for (auto& row : table.GetConfigs()) {
                const std::string& id = table.IdOf(row);
                auto fault = [&](const std::string& reason) {
                    faults.push_back(PlaceOf(sheets, name, id) + ": '" + id + "' " + reason);
                };
                bool isNew = known[name].insert(id).second;
                if (!isNew) fault("appears twice");
                if (!table.IsHashed() || !isNew) continue;
                auto [place, isFree] = hashes.emplace(CRC::CRC16(id), id);
                if (place->first == 0) fault("has the hashed id 0, which is reserved; choose another id");
                if (!isFree) fault("has the same hashed id as '" + place->second + "'; choose another id");
            }
        }
    };
    databases.Fields(collect);

    for (auto& [name, sheet] : sheets)
        for (const CSVData::Reference& reference : sheet.References())
            if (!known[reference.Table].contains(reference.Id))
                faults.push_back(reference.Place + ": there is no '" + reference.Id + "' in " + reference.Table +
                                 ".tsv");
}

void CheckContent(const GameDatabases& databases, const ServerRules& serverRules, const Sheets& sheets,
                  std::vector<std::string>& faults) {
    Checker(databases, serverRules, sheets, faults).CheckAll();
}

std::vector<NeededText> TextKeys(const GameDatabases& databases, const ServerRules& serverRules, const Sheets& sheets) {
    std::vector<NeededText> keys;
    auto add = [&](const char* table, const std::string& id, std::initializer_list<std::string> texts) {
        for (const std::string& key : texts) keys.push_back({key, PlaceOf(sheets, table, id)});
    };
    for (auto& row : databases.FishDB().GetConfigs()) add("Fish", row.Id, {row.TitleId()});
    for (auto& row : databases.GearDB().GetConfigs()) add("Gear", row.Id, {row.TitleId()});
    for (GoodsType slot : GEAR_SLOTS)
        for (const char* key : {"txt_gearType{0}", "txt_inventory{0}MenuTitle"})
            keys.push_back({FormatText(key, {EnumUtil::Name(slot)}), "Gear.tsv"});
    for (auto& row : databases.EffectDB().GetConfigs())
        if (row.Kind == EffectKind::Cosmetic) add("Effect", row.ID, {row.LabelID()});
    for (auto& row : databases.GameStageDB().GetConfigs()) add("GameStage", row.Id, {row.TitleId()});
    for (auto& row : databases.GameModeDB().GetConfigs()) add("GameMode", row.ID, {row.TitleId(), row.ID});
    for (auto& row : databases.BaitDB().GetConfigs()) add("Bait", row.Id, {row.TitleId(), row.DescriptionId()});
    for (auto& row : databases.LootDB().GetConfigs())
        add("Loot", std::string(EnumUtil::Name(row.Id)), {row.TitleId(), row.Description()});
    for (auto& row : databases.PowerUpDB().GetConfigs()) add("PowerUp", row.Id, {row.TitleId(), row.Description()});
    for (auto& row : databases.ChestDB().GetConfigs()) add("Chest", row.ID, {row.Title(), row.Description()});
    for (auto& row : databases.MissionDB().GetConfigs()) add("Mission", row.ID, {row.TitleID(), row.DescID()});
    for (auto& row : databases.ActivityDB().GetConfigs())
        add("Activity", row.ID, {row.TitleID(), row.ShortTitleID(), row.DescID()});
    for (auto& row : databases.ChatDB().GetConfigs()) add("Chat", row.Id, {row.Id});
    for (auto& line : serverRules.ChatLines) add("ServerChat", line.Text, {ChatDatabase::KeyOfLine(line.Text)});
    return keys;
}

}
