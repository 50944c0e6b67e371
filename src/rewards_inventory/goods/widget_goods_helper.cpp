#include "rewards_inventory/goods/widget_goods_helper.h"

#include "accounts_services/ads/game_ads_controller.h"
#include "app/session/game_context.h"
#include "app/session/inline_sprites.h"
#include "app/session/player_context.h"
#include "common/enum_util.h"
#include "common/localization.h"
#include "common/text_format.h"
#include "economy/goods/player_bait_manager.h"
#include "economy/goods/player_power_up_manager.h"
#include "gamedata/game_databases.h"
#include "hud/menu/game_menu_context.h"
#include "rewards_inventory/goods/widget_goods_player.h"
#include "rewards_inventory/rewards/widget_reward.h"

namespace tidewake {

using enum GoodsType;

static OrvelWidget& CreateRewardWidget(const GameDatabases& db, const GoodsItem& item) {
    switch (item.GoodsType) {
    case Bait: return WidgetGoodsBait::CreateReward(db.BaitDB().GetConfigByHashedId(item.ID), item.Amount);
    case Loot: return WidgetGoodsLoot::CreateReward(db.LootDB().GetConfig(LootID(item.ID)), item.Amount);
    case PowerUp: return WidgetGoodsPowerUp::CreateReward(db.PowerUpDB().GetConfigByHashedId(item.ID), item.Amount);
    case License: return WidgetGoodsLicense::CreateReward(item.Amount);
    case Chest: return WidgetGoodsChest::CreateReward(db.ChestDB().GetConfigByHashedId(item.ID), item.Amount);
    default: return WidgetGoodsGear::CreateReward(db.GearDB().GetConfigByHashedId(item.ID), item.Amount);
    }
}

WidgetReward& WidgetGoodsHelper::CreateReward(GameMenuContext& context, const GoodsItem& goodsItem) {
    return WidgetReward::Create(context, CreateRewardWidget(context.Game().Databases(), goodsItem), goodsItem);
}

OrvelWidget& WidgetGoodsHelper::CreateRewardCompact(const GameDatabases& db, const GoodsItem& item) {
    switch (item.GoodsType) {
    case Bait: return WidgetGoodsBait::CreateRewardCompact(db.BaitDB().GetConfigByHashedId(item.ID), item);
    case Loot: return WidgetGoodsLoot::CreateRewardCompact(item);
    case PowerUp: return WidgetGoodsPowerUp::CreateRewardCompact(db.PowerUpDB().GetConfigByHashedId(item.ID), item);
    case License: return WidgetGoodsLicense::CreateRewardCompact(item);
    case Chest: return WidgetGoodsChest::CreateRewardCompact(db.ChestDB().GetConfigByHashedId(item.ID), item);
    default: return WidgetGoodsGear::CreateRewardCompact(db.GearDB().GetConfigByHashedId(item.ID), item);
    }
}

OrvelWidget& WidgetGoodsHelper::CreateIcon(GameMenuContext& context, GoodsType goodsType, uint16_t id) {
    const GameDatabases& db = context.Game().Databases();
    switch (goodsType) {
    case Bait: return WidgetGoodsBait::CreateIcon(db.BaitDB().GetConfigByHashedId(id));
    case Loot: return WidgetGoodsLoot::CreateIcon(db.LootDB().GetConfig(LootID(id)));
    case PowerUp: return WidgetGoodsPowerUp::CreateIcon(db.PowerUpDB().GetConfigByHashedId(id));
    case License: return WidgetGoodsLicense::CreateIcon();
    case Chest: return WidgetGoodsChest::CreateIcon(db.ChestDB().GetConfigByHashedId(id));
    case AdPlacement: return OrvelIcon::Create("Icons/iconWatchVideoPrefab");
    default: return WidgetGoodsGear::CreateIcon(db.GearDB().GetConfigByHashedId(id));
    }
}

OrvelWidget& WidgetGoodsHelper::CreateIconWithAmount(GameMenuContext& context, const GoodsItem& goods) {
    const GameDatabases& db = context.Game().Databases();
    switch (goods.GoodsType) {
    case Bait: return WidgetGoodsBait::CreateIcon(db.BaitDB().GetConfigByHashedId(goods.ID), goods.Amount);
    case Loot: return CreateReward(context, goods);
    case PowerUp: return WidgetGoodsPowerUp::CreateIcon(db.PowerUpDB().GetConfigByHashedId(goods.ID), goods.Amount);
    case Chest: return WidgetGoodsChest::CreateIcon(db.ChestDB().GetConfigByHashedId(goods.ID), goods.Amount);
    default: return CreateIcon(context, goods.GoodsType, goods.ID);
    }
}

OrvelWidget& WidgetGoodsHelper::CreateInventory(GameMenuContext& context, GoodsType goodsType, uint16_t id,
                                                bool isOwned) {
    PlayerContext& player = context.Game().Player();
    switch (goodsType) {
    case Bait: return WidgetGoodsBaitPlayer::Create(player.BaitManager(), id);
    case Loot: return WidgetGoodsLootPlayer::Create(player, LootID(id));
    case PowerUp: return WidgetGoodsPowerUpPlayer::Create(player.PowerUpManager(), id);
    case License: return WidgetGoodsLicense::CreateInventory(isOwned);
    default:
        return WidgetGoodsGear::CreateInventory(context.Game().Databases().GearDB().GetConfigByHashedId(id), isOwned);
    }
}

static std::string NoText(const char* what, GoodsType type, uint16_t id) {
    LogWarning(FormatText("Missing {0} for GoodsType {1}, id {2}", {what, EnumUtil::Name(type), id}));
    return "";
}

// Returns the translated text of a table row, or an empty string if config is null.
template<class Config>
static std::string TextOf(const GameMenuContext& context, const Config* config, std::string (Config::*key)() const) {
    return config ? context.Game().Localization().GetString((config->*key)()) : "";
}

std::string WidgetGoodsHelper::GetTitle(GameMenuContext& context, GoodsType goodsType, uint16_t id) {
    const GameDatabases& db = context.Game().Databases();
    switch (goodsType) {
    case Bait: return TextOf(context, db.BaitDB().GetConfigByHashedId(id), &BaitConfig::TitleId);
    case PowerUp: return TextOf(context, db.PowerUpDB().GetConfigByHashedId(id), &PowerUpConfig::TitleId);
    case Chest: return TextOf(context, db.ChestDB().GetConfigByHashedId(id), &ChestConfig::Title);
    default:
        return IsGear(goodsType) ? TextOf(context, db.GearDB().GetConfigByHashedId(id), &GearConfig::TitleId)
                                 : NoText("title", goodsType, id);
    }
}

std::string WidgetGoodsHelper::GetDescription(GameMenuContext& context, GoodsType goodsType, uint16_t id) {
    const GameDatabases& db = context.Game().Databases();
    switch (goodsType) {
    case Bait: {
        const BaitConfig* bait = db.BaitDB().GetConfigByHashedId(id);
        return bait ? FormatText("{0}\nBonus: <b>+</b>{1}{2}",
                                 {TextOf(context, bait, &BaitConfig::DescriptionId), InlineSprites::Sword, bait->Boost})
                    : "";
    }
    case Loot: return TextOf(context, db.LootDB().GetConfig(LootID(id)), &LootConfig::Description);
    case PowerUp: return TextOf(context, db.PowerUpDB().GetConfigByHashedId(id), &PowerUpConfig::Description);
    case Chest: return TextOf(context, db.ChestDB().GetConfigByHashedId(id), &ChestConfig::Description);
    default: break;
    }
    if (!IsGear(goodsType)) return NoText("description", goodsType, id);
    const GearConfig* gear = db.GearDB().GetConfigByHashedId(id);
    if (!gear) return "";
    const LocalizationManager& texts = context.Game().Localization();
    auto named = [&texts](const char* before, auto value) {
        return texts.GetString(before + std::string(EnumUtil::Name(value)));
    };
    return texts.GetString("txt_gearDescription",
                           {named("txt_rarity", gear->Rarity), named("txt_gearType", gear->Type)});
}

std::string WidgetGoodsHelper::GetBuyText(GameMenuContext& context, bool isMaxCapacityReached,
                                          const ProductConfig& product) {
    std::string cost = MenuGoodsCostHelper::CostToString(product.Cost, context);
    if (product.IsCostAnAdPlacement()) return cost; // for an ad, this is already the complete text
    LocalizationManager& texts = context.Game().Localization();
    std::string key = "txt_buy" + std::string(EnumUtil::Name(product.Reward.GoodsType));
    if (!texts.HasString(key)) key = "txt_buyGoods";
    if (isMaxCapacityReached && texts.HasString(key + "InventoryFull")) key += "InventoryFull";
    return texts.GetString(key, {cost, product.Reward.Amount});
}

std::string MenuGoodsCostHelper::CostToString(const GoodsItem& cost, GameMenuContext& context) {
    if (cost.GoodsType == AdPlacement) {
        const LocalizationManager& texts = context.Game().Localization();
        const AdPlacementConfig* ad = context.Game().Databases().AdPlacementDB().GetConfigByHashedID(cost.ID);
        return ad && context.Ads().GetRemainingView(ad->Id)
                   ? InlineSprites::Video + std::string(" ") + texts.GetString("txt_buyGoodsWatchAd")
                   : texts.GetString("txt_buyGoodsDailyLimit");
    }
    const char* sprite = InlineSprites::FromGoods(cost.GoodsType, cost.ID);
    return cost.GoodsType == License ? sprite : FormatText("{0}{1:N0}", {sprite, cost.Amount});
}

}
