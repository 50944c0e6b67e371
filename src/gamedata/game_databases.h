// All static game data: one table per field, read from one document and never changed afterwards.
#pragma once

#include "common/localization.h"
#include "gamedata/activity_database.h"
#include "gamedata/ad_placement_database.h"
#include "gamedata/bait_database.h"
#include "gamedata/chat_database.h"
#include "gamedata/chest_database.h"
#include "gamedata/daily_reward_database.h"
#include "gamedata/effect_database.h"
#include "gamedata/fish_collisions_database.h"
#include "gamedata/fish_database.h"
#include "gamedata/fish_filter_database.h"
#include "gamedata/fish_upgrade_database.h"
#include "gamedata/fishing_attributes_database.h"
#include "gamedata/game_mode_database.h"
#include "gamedata/game_stage_database.h"
#include "gamedata/gear_database.h"
#include "gamedata/key_value_database.h"
#include "gamedata/loot_database.h"
#include "gamedata/micro_collection_rewards_database.h"
#include "gamedata/mission_database.h"
#include "gamedata/player_level_database.h"
#include "gamedata/player_name_database.h"
#include "gamedata/power_up_database.h"
#include "gamedata/product_database.h"
#include "gamedata/scheduled_promo_database.h"
#include "gamedata/world_database.h"

namespace tidewake {

class GameDatabases {
public:
    GameDatabases() = default;
    GameDatabases(const GameDatabases&) = delete; // some tables hold references to others
    GameDatabases& operator=(const GameDatabases&) = delete;

    // Checks the document against its manifest and reads it. Returns false, with a warning, if the manifest doesn't
    // match the document or is for another version of the game.
    bool Load(std::string_view manifestData, std::string_view contentData);
    bool Load(const std::string& folder); // reads the manifest and the document from this folder

    // File names of the manifest and the document, in the game's own folder and on the server
    static constexpr const char *MANIFEST_FILENAME = "ConfigManifest.json", *DATABASE_FILENAME = "Database.bytes";

    const ActivityDatabase& ActivityDB() const { return _activityDB; }
    const AdPlacementDatabase& AdPlacementDB() const { return _adPlacementDB; }
    const BaitDatabase& BaitDB() const { return _baitDB; }
    const ChatDatabase& ChatDB() const { return _chatDB; }
    const ChestDatabase& ChestDB() const { return _chestDB; }
    const DailyRewardDatabase& DailyRewardDB() const { return _dailyRewardDB; }
    const EffectDatabase& EffectDB() const { return _effectDB; }
    const FishDatabase& FishDB() const { return _fishDB; }
    const FishingAttributesDatabase& FishingAttributesDB() const { return _fishingAttributesDB; }
    const FishUpgradeDatabase& FishUpgradeDB() const { return _fishUpgradeDB; }
    const GameModeDatabase& GameModeDB() const { return _gameModeDB; }
    const GameStageDatabase& GameStageDB() const { return _gameStageDB; }
    const GearDatabase& GearDB() const { return _gearDB; }
    const KeyValueDatabase& KeyValueDB() const { return _keyValueDB; }
    const LootDatabase& LootDB() const { return _lootDB; }
    const MicroCollectionRewardsDatabase& MicroCollectionRewardsDB() const { return _microCollectionRewardsDB; }
    const MissionDatabase& MissionDB() const { return _missionDB; }
    const PlayerLevelDatabase& PlayerLevelDB() const { return _playerLevelDB; }
    const PlayerNameDatabase& PlayerNameDB() const { return _playerNameDB; }
    const PowerUpDatabase& PowerUpDB() const { return _powerUpDB; }
    const ScheduledPromoDatabase& ScheduledPromoDB() const { return _scheduledPromoDB; }
    const StringDatabase& StringDB() const { return _stringDB; }
    const WorldDatabase& WorldDB() const { return _worldDB; }
    const FishCollisionsDatabase& FishCollisionsDB() const { return _fishCollisionsDB; }
    const FishFilterDatabase& FishFilterDB() const { return _fishFilterDB; }
    const ProductDatabase& ProductDB() const { return _productDB; }

    // Calls field for each table, with the table's key in the document. Used to read and write JSON, and by the data
    // build.
    template<class Visitor> void Fields(Visitor& field) {
        field("_activityDB", _activityDB);
        field("_adPlacementDB", _adPlacementDB);
        field("_baitDB", _baitDB);
        field("_chatDB", _chatDB);
        field("_chestDB", _chestDB);
        field("_dailyRewardDB", _dailyRewardDB);
        field("_effectDB", _effectDB);
        field("_fishDB", _fishDB);
        field("_fishingAttributesDB", _fishingAttributesDB);
        field("_fishUpgradeDB", _fishUpgradeDB);
        field("_gameModeDB", _gameModeDB);
        field("_gameStageDB", _gameStageDB);
        field("_gearDB", _gearDB);
        field("_keyValueDB", _keyValueDB);
        field("_lootDB", _lootDB);
        field("_microCollectionRewardsDB", _microCollectionRewardsDB);
        field("_missionDB", _missionDB);
        field("_playerLevelDB", _playerLevelDB);
        field("_playerNameDB", _playerNameDB);
        field("_powerUpDB", _powerUpDB);
        field("_scheduledPromoDB", _scheduledPromoDB);
        field("_stringDB", _stringDB);
        field("_worldDB", _worldDB);
        field("_fishCollisionsDB", _fishCollisionsDB);
        field("_fishFilterDB", _fishFilterDB);
        field("_productDB", _productDB);
    }

private:
    ActivityDatabase _activityDB;
    AdPlacementDatabase _adPlacementDB;
    BaitDatabase _baitDB;
    ChatDatabase _chatDB;
    ChestDatabase _chestDB;
    DailyRewardDatabase _dailyRewardDB;
    EffectDatabase _effectDB;
    FishDatabase _fishDB;
    FishingAttributesDatabase _fishingAttributesDB;
    FishUpgradeDatabase _fishUpgradeDB;
    GameModeDatabase _gameModeDB;
    GameStageDatabase _gameStageDB;
    GearDatabase _gearDB;
    KeyValueDatabase _keyValueDB;
    LootDatabase _lootDB;
    MicroCollectionRewardsDatabase _microCollectionRewardsDB;
    MissionDatabase _missionDB;
    PlayerLevelDatabase _playerLevelDB;
    PlayerNameDatabase _playerNameDB;
    PowerUpDatabase _powerUpDB;
    ScheduledPromoDatabase _scheduledPromoDB;
    StringDatabase _stringDB;
    WorldDatabase _worldDB;
    FishCollisionsDatabase _fishCollisionsDB{_fishDB};
    FishFilterDatabase _fishFilterDB{_fishDB};
    ProductDatabase _productDB;
};

}
