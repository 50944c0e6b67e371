// Power-ups, which a player activates for the whole room.
#pragma once

#include "common/text_format.h"
#include "gamedata/config_table.h"
#include "model/wire_enums.h"

namespace tidewake {

struct PowerUpConfig {
    std::string Id;
    PowerUpType Type = PowerUpType::KillFishes;
    // A power-up of type KillFishes scares off all fish below this rarity. SpawnFishes calls fish of at least this
    // rarity.
    Rarity RarityEffect = Rarity::None;
    Rarity RarityVisual = Rarity::None;
    enum Element Element = Element::None;
    int MaxCapacity = 0;

    uint16_t HashedId() const { return CRC::CRC16(Id); }
    std::string TitleId() const { return "txt_" + Id + "Title"; }
    std::string Description() const { return "txt_" + Id + "Desc"; }
    std::string GetPrefabPath() const { return "Icons/icon" + StringUtil::UppercaseFirst(Id) + "Prefab"; }

    template<class Visitor> void Fields(Visitor& field) {
        field("Id", Id);
        field("Type", Type);
        field("RarityEffect", RarityEffect);
        field("RarityVisual", RarityVisual);
        field("Element", Element);
        field("MaxCapacity", MaxCapacity);
    }
};

class PowerUpDatabase : public ConfigTable<PowerUpConfig> {
public:
    PowerUpDatabase() : ConfigTable("PowerUp", "_powerUpConfig") {}
    const PowerUpConfig* GetConfig(std::string_view id) const { return Find(id); }
    const PowerUpConfig* GetConfigByHashedId(uint16_t hashedId) const { return Find(hashedId); }
    std::vector<uint16_t> GetHashedIdByPowerUpType(PowerUpType type) const;
    void ParseConfig(const CSVData& sheet);
};

}
