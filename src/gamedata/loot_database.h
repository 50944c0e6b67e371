// Currencies, such as coins, and counters, such as the number of watched ads.
#pragma once

#include "gamedata/config_table.h"
#include "model/wire_enums.h"

namespace tidewake {

struct LootConfig {
    LootID Id = LootID::None;
    int MaxCapacity = 0;

    std::string TitleId() const { return Name("txt_loot", "Title"); }
    std::string Description() const { return Name("txt_loot", "Description"); }
    std::string GetPrefabPath() const { return Name("Icons/loot", "Prefab"); }

    template<class Visitor> void Fields(Visitor& field) {
        field("Id", Id);
        field("MaxCapacity", MaxCapacity);
    }

private:
    std::string Name(const char* before, const char* behind) const;
};

class LootDatabase {
public:
    const char* GetConfigName() const { return "Loot"; }
    const std::vector<LootConfig>& GetConfigs() const { return _lootConfig; }
    const LootConfig* GetConfig(LootID lootId) const;

    template<class Visitor> void Fields(Visitor& field) { field("_lootConfig", _lootConfig); }
    void ParseConfig(const CSVData& sheet);

private:
    std::vector<LootConfig> _lootConfig;
};

}
