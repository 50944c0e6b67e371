// Kinds of bait
#pragma once

#include "common/text_format.h"
#include "engine/vector.h"
#include "gamedata/config_table.h"
#include "model/wire_enums.h"

namespace tidewake {

struct BaitConfig {
    static constexpr Vec2 BitePoint{0, -0.45f}; // where fish bite, in world units from the eye of the hook

    std::string Id;
    std::string LegacyId; // an older id that can still be used to find this row
    int MaxCapacity = 0;
    bool IsInfinite = false; // casting doesn't use it up
    bool AlwaysShow = false; // listed even if the player has none
    bool IsPremium = false;
    enum Rarity Rarity = Rarity::None;
    int Boost = 0;      // added to the rod's attack
    int Multiplier = 0; // only used to sort the baits in the shop

    uint16_t HashedId() const { return CRC::CRC16(Id); }
    std::string TitleId() const { return "txt_" + Id + "Title"; }
    std::string DescriptionId() const { return "txt_" + Id + "Desc"; }
    std::string GetPrefabPath() const { return "Baits/Game/" + StringUtil::UppercaseFirst(Id) + "Prefab"; }
    std::string GetMenuPrefabPath() const { return "Baits/Menu/" + StringUtil::UppercaseFirst(Id) + "IconPrefab"; }

    template<class Visitor> void Fields(Visitor& field) {
        field("Id", Id);
        field("LegacyId", LegacyId);
        field("MaxCapacity", MaxCapacity);
        field("IsInfinite", IsInfinite);
        field("AlwaysShow", AlwaysShow);
        field("IsPremium", IsPremium);
        field("Rarity", Rarity);
        field("Boost", Boost);
        field("Multiplier", Multiplier);
    }
};

class BaitDatabase : public ConfigTable<BaitConfig> {
public:
    static constexpr const char* DefaultBaitID = "baitWorld0";

    BaitDatabase() : ConfigTable("Bait", "_baitConfig") {}
    const BaitConfig* GetConfig(std::string_view baitId) const { return Find(baitId); }
    const BaitConfig* GetConfigByHashedId(uint16_t hashedId) const { return Find(hashedId); }
    const BaitConfig* GetDefaultConfig() const { return Find(DefaultBaitID); }
    std::vector<uint16_t> GetPremiumBaitHashedId() const { return HashedIds(true); }
    std::vector<uint16_t> GetNonPremiumBaitHashedId() const { return HashedIds(false); }

    void AfterReading();
    void ParseConfig(const CSVData& sheet);

private:
    std::vector<uint16_t> HashedIds(bool premium) const;
};

}
