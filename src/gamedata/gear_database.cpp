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

const char* GearDatabase::GetDefaultGearID(GoodsType goodsType) {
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

}
