// Effects of gear. Each improves a fishing attribute of its owner, or adds a visual effect such as a trail.
#pragma once

#include "gamedata/config_table.h"
#include "model/wire_enums.h"

namespace tidewake {

struct EffectConfig {
    std::string ID;
    int Rank = 0; // 1 marks the main effect of a kit
    enum Rarity Rarity = Rarity::None;
    EffectKind Kind = EffectKind::None;
    FishingAttribute Attribute = FishingAttribute::None;
    CosmeticKind Cosmetic = CosmeticKind::None;
    float Base = 0;      // value at level 1
    float Increment = 0; // added per level above 1
    int MaxLevel = 0;
    std::vector<GoodsType> GearTypes; // types of gear that can have this effect
    bool NoDrop = false;

    uint16_t HashedID() const { return CRC::CRC16(ID); }
    std::string LabelID() const { return "txt_" + ID; }
    float ComputeValue(int level) const { return level == 0 ? 0 : Base + Increment * float(level - 1); }

    template<class Visitor> void Fields(Visitor& field) {
        field("ID", ID);
        field("Rank", Rank);
        field("Rarity", Rarity);
        field("Kind", Kind);
        field("Attribute", Attribute);
        field("Cosmetic", Cosmetic);
        field("Base", Base);
        field("Increment", Increment);
        field("MaxLevel", MaxLevel);
        field("GearTypes", GearTypes);
        field("NoDrop", NoDrop);
    }
};

class EffectDatabase : public ConfigTable<EffectConfig> {
public:
    EffectDatabase() : ConfigTable("Effect", "_effectConfig") {}
    const EffectConfig* GetConfig(std::string_view effectID) const { return Find(effectID); }
    const EffectConfig* GetConfigByHashedID(uint16_t hashedID) const { return Find(hashedID); }
    void ParseConfig(const CSVData& sheet);
};

}
