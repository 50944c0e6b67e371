// Everything a fisher wears, holds or sails in, and the frames around avatars.
#pragma once

#include "gamedata/config_table.h"
#include "model/gear_set.h"

namespace tidewake {

struct GearConfig {
    std::string Id;
    enum Rarity Rarity = Rarity::None;
    GoodsType Type = GoodsType::None;

    // Every player has all the characters and picks one. All other gear is found, bought, upgraded and sold.
    bool IsCharacter() const { return Type == GoodsType::Fisher && Rarity == Rarity::None; }
    uint16_t HashedId() const { return CRC::CRC16(Id); }
    std::string TitleId() const { return "txt_" + Id + "Title"; }
    std::string GetPrefabPath() const { return Path("/Game/", "Prefab"); }
    std::string GetMenuPrefabPath() const { return Path("/Menu/", "IconPrefab"); }

    template<class Visitor> void Fields(Visitor& field) {
        field("Id", Id);
        field("Rarity", Rarity);
        field("Type", Type);
    }

private:
    // Returns a path such as "Rods/Game/Rod1Prefab". Adds an "s" to the type's name, except for "Gloves".
    std::string Path(const char* folder, const char* ending) const;
};

class GearDatabase : public ConfigTable<GearConfig> {
public:
    static constexpr const char *FisherHunterID = "fisherHunter", *FisherPennyID = "fisherPenny";

    GearDatabase() : ConfigTable("Gear", "_gearConfig") {}
    const GearConfig* GetConfig(std::string_view gearId) const { return Find(gearId); }
    const GearConfig* GetConfigByHashedId(uint16_t hashedId) const { return Find(hashedId); }
    using ConfigTable::GetConfigs;
    std::vector<const GearConfig*> GetConfigs(GoodsType goodsType) const;

    static constexpr const char* GetDefaultGearID(GoodsType goodsType) {
        switch (goodsType) {
        case GoodsType::Boat: return "boatRaft";
        case GoodsType::Reel: return "reel1";
        case GoodsType::Rod: return "rod1";
        case GoodsType::Hat: return "hatDefault";
        case GoodsType::Fisher: return FisherHunterID;
        case GoodsType::Gloves: return "gloves1";
        case GoodsType::Line: return "line1";
        case GoodsType::AvatarFrame: return "frame1";
        default: return "";
        }
    }
    const GearConfig* GetDefaultConfig(GoodsType goodsType) const { return Find(GetDefaultGearID(goodsType)); }

    void ParseConfig(const CSVData& sheet);
};

using LoadoutConfigs = GearSet<const GearConfig*>; // the gear in use, one per slot
}
