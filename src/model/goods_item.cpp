#include "model/goods_item.h"

#include "common/crc.h"
#include "common/enum_util.h"
#include "engine/json.h"

namespace tidewake {

GoodsItem GoodsItem::FromJson(std::string_view json) {
    GoodsItem item;
    tidewake::FromJson(json, item);
    return item;
}

std::string GoodsItem::ToString() const {
    return "[GoodsType = " + std::string(EnumUtil::Name(GoodsType)) + ", ID = " + std::to_string(ID) +
           ", Amount = " + std::to_string(Amount) + "]";
}

GoodsItem GoodsFactory::Create(GoodsType type, std::string_view goodsId, int amount) {
    uint16_t id = type == GoodsType::License ? uint16_t(EnumUtil::Parse(goodsId, LicenseID::None, true))
                  : type == GoodsType::Loot  ? uint16_t(EnumUtil::Parse(goodsId, LootID::None, true))
                                             : CRC::CRC16(goodsId);
    return {type, id, amount};
}

}
