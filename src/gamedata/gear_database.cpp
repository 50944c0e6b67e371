#include "gamedata/gear_database.h"

#include "common/enum_util.h"
#include "common/text_format.h"

namespace tidewake {

std::string GearConfig::Path(const char* folder, const char* ending) const {
    std::string type(EnumUtil::Name(Type));
    if (!type.ends_with('s')) type += 's';
    return type + folder + StringUtil::UppercaseFirst(Id) + ending;
}

std::vector<const GearConfig*> GearDatabase::GetConfigs(GoodsType goodsType) const {
    std::vector<const GearConfig*> configs;
    for (const GearConfig& gear : _rows)
        if (gear.Type == goodsType) configs.push_back(&gear);
    return configs;
}

static_assert(std::ranges::none_of(GEAR_SLOTS, [](GoodsType slot) { return !*GearDatabase::GetDefaultGearID(slot); }),
              "a new player wears something in each slot");

}
