// Game modes, and the features that each mode switches on or off.
#pragma once

#include "gamedata/config_table.h"
#include "model/goods_inventory.h"

namespace tidewake {

struct GameModeConfig {
    std::string ID;
    std::string RequireTag;
    bool DisableActivities = false;
    bool DisablePowerups = false;
    bool IsTutorial = false;
    bool FishUpgrade = false;
    bool FishbookPhoto = false; // the fish book shows photos of catches, unless FishUpgrade is also true
    bool BaitMultiplier = false;
    bool AttackAndHP = false;
    bool AttributesUpgrade = false;
    bool HideStageChange = false;

    std::string TitleId() const { return "txt_" + ID + "Title"; }
    // Players with the tag "baitmultiplier" have the multiplier in every mode.
    bool OffersBaitMultiplier(auto hasTag) const { return BaitMultiplier || hasTag("baitmultiplier"); }

    template<class Visitor> void Fields(Visitor& field) {
        field("ID", ID);
        field("RequireTag", RequireTag);
        field("DisableActivities", DisableActivities);
        field("DisablePowerups", DisablePowerups);
        field("IsTutorial", IsTutorial);
        field("FishUpgrade", FishUpgrade);
        field("FishbookPhoto", FishbookPhoto);
        field("BaitMultiplier", BaitMultiplier);
        field("AttackAndHP", AttackAndHP);
        field("AttributesUpgrade", AttributesUpgrade);
        field("HideStageChange", HideStageChange);
    }
};

class GameModeDatabase : public ConfigTable<GameModeConfig> {
public:
    static constexpr const char* AdventureGameModeID = "adventure"; // the only mode in which the VIP pass has an effect
    static bool IsVIP(std::string_view gameModeId, const GoodsInventory& goods) {
        return gameModeId == AdventureGameModeID &&
               goods.Get(GoodsType::License, uint16_t(LicenseID::AdventureVIP)).Amount > 0;
    }

    GameModeDatabase() : ConfigTable("GameMode", "_gameModeConfig", false) {}
    const GameModeConfig* GetGameModeConfig(std::string_view gameModeId) const {
        return FindOrWarn(gameModeId, "gameModeId");
    }
    const std::vector<GameModeConfig>& GetGameModeConfigs() const { return _rows; }
    void ParseConfig(const CSVData& sheet);
};

}
