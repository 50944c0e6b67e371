#include "rewards_inventory/bait/inventory_gear_menu_controller.h"

#include "app/session/client_context.h"
#include "app/session/game_context.h"
#include "app/session/gameplay_manager.h"
#include "app/session/player_context.h"
#include "common/enum_util.h"
#include "economy/goods/player_bait_manager.h"
#include "economy/goods/player_goods_manager.h"
#include "economy/goods/player_power_up_manager.h"
#include "economy/shop/shop_menu_controller.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/hook/hook_entity.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "hud/menu/game_menu_context.h"
#include "rewards_inventory/bait/inventory_goods_view.h"
#include "rewards_inventory/bait/missing_goods_popups.h"
#include "tutorial/player_tutorial_manager.h"

namespace tidewake {

InventoryGearMenuController& InventoryGearMenuController::Setup(GameMenuContext& context) {
    _context = &context;
    context.Game().GameplayManager().Events().OutOfBaitEvent.Join(*this, &InventoryGearMenuController::OnOutOfBait);
    return *this;
}

void InventoryGearMenuController::ShowBaitInventory() {
    GameContext& game = _context->Game();
    const BoatEntity* boat = game.GameplayManager().PlayerBoat();
    if (!boat || !boat->Hook()) return;
    PlayerBaitManager& baits = game.Player().BaitManager();
    const BaitConfig& current = boat->Hook()->Bait();
    std::vector<const BaitConfig*> shown;
    for (const BaitConfig& bait : game.Databases().BaitDB().GetConfigs()) {
        bool belongsHere = bait.IsPremium || bait.Id == game.GameParameters().GameStageConfig.BaseBait;
        bool isOfUse = bait.AlwaysShow || baits.Get(bait.HashedId()).Amount > 0 || bait.Id == current.Id;
        if (belongsHere && isOfUse) shown.push_back(&bait);
    }
    std::ranges::stable_sort(shown, {}, &BaitConfig::Rarity);
    InventoryGoodsView::Kind kind{
        .Type = GoodsType::Bait,
        .Title = "txt_baitInventoryMenuTitle",
        .HasGetMoreButton = true,
        .AllowDoubleTapToEquip = true,
        .CanBuy = [&baits](uint16_t id) { return !baits.GetConfigByHashedId(id).IsInfinite; },
        .IsFull = [&baits](uint16_t id) { return baits.HasReachedMaxCapacity(id); },
        .GetAction =
            [&baits](uint16_t id) {
                bool isEnough = baits.HasEnoughToCast(id);
                return InventoryGoodsView::Action{isEnough ? "txt_equipGoods" : "txt_equipOutOfBait", isEnough};
            },
    };
    for (const BaitConfig* bait : shown) kind.Ids.push_back(bait->HashedId());
    auto& view = InventoryGoodsView::Create(*_context, std::move(kind), current.HashedId());
    view.BuyButtonClickedEvent.Join(*this, [this](uint16_t id) { Buy(GoodsType::Bait, id); });
    view.GetMoreButton->AddCallback([this] { _context->Shop().Show(ShopTab::Bait); });
    view.EquipButtonClickedEvent.Join(*this, [this, &view](uint16_t id) {
        if (const BaitConfig* bait = _context->Game().Databases().BaitDB().GetConfigByHashedId(id))
            _context->Events.BaitEquipEvent.Raise(*bait);
        _context->Game().GameplayManager().PutOnBait(id);
        _context->Canvas().Close(view);
    });
    _baitInventoryView = view;
    _context->Canvas().Push(view);
}

void InventoryGearMenuController::ShowPowerUpInventory() {
    GameContext& game = _context->Game();
    PlayerPowerUpManager& powerUps = game.Player().PowerUpManager();
    InventoryGoodsView::Kind kind{
        .Type = GoodsType::PowerUp,
        .Title = "txt_powerUpInventoryMenuTitle",
        .CanBuy = [](uint16_t) { return true; },
        .IsFull = [&powerUps](uint16_t id) { return powerUps.HasReachedMaxCapacity(id); },
        .GetAction =
            [&powerUps](uint16_t id) {
                bool isEnough = powerUps.HasEnoughToUse(id);
                return InventoryGoodsView::Action{
                    isEnough ? "txt_powerUpInventoryUse" : "txt_powerUpInventoryUseOutOfStock", isEnough};
            },
    };
    for (const PowerUpConfig& powerUp : powerUps.GetConfigs()) kind.Ids.push_back(powerUp.HashedId());
    if (kind.Ids.empty()) return;
    uint16_t first = kind.Ids.front();
    auto& view = InventoryGoodsView::Create(*_context, std::move(kind), first);
    view.BuyButtonClickedEvent.Join(*this, [this](uint16_t id) { Buy(GoodsType::PowerUp, id); });
    view.EquipButtonClickedEvent.Join(*this, [this, &view](uint16_t id) {
        GameContext& now = _context->Game();
        PlayerGoodsManager& goods = now.Player().GoodsManager();
        if (!goods.DoTransaction(GoodsItem(GoodsType::PowerUp, id, 1), {}))
            return LogError(FormatText("Failed to use power up, cost is: {0}, inventory is: {1}",
                                       {1, goods.Get(GoodsType::PowerUp, id).Amount}));
        now.ClientContext().SendPowerUpUse(id);
        _context->Canvas().Close(view);
    });
    _context->Canvas().Push(view);
}

void InventoryGearMenuController::OnOutOfBait() {
    GameContext& game = _context->Game();
    const BoatEntity* boat = game.GameplayManager().PlayerBoat();
    if (!game.Player().TutorialManager().IsCompleted(TutorialID::Bait) || !boat || !boat->Hook()) return;
    uint16_t bait = boat->Hook()->Bait().HashedId();
    const ProductDatabase& products = game.Databases().ProductDB();
    ProductDatabase::Products offers;
    for (ProductGroupID group : {ProductGroupID::BaitSpecialOffer, ProductGroupID::SecondOffer})
        for (const ProductConfig* product : products.GetConfigByGroupID(group))
            if (product->Reward.ID == bait) offers.push_back(product);
    if (auto* plain = products.GetConfigByRewardGoodsTypeAndID(GoodsType::Bait, bait)) offers.push_back(plain);
    auto putOnBaseBait = [&game, bait] { // so that a player who buys no bait can still cast
        if (!game.Player().BaitManager().HasEnoughToCast(bait))
            game.GameplayManager().PutOnBait(CRC::CRC16(game.GameParameters().GameStageConfig.BaseBait));
    };
    if (offers.empty()) return putOnBaseBait();
    _context->ShowUnasked([&] { OutOfBaitPopup::Show(*_context, offers, putOnBaseBait); });
}

void InventoryGearMenuController::Buy(GoodsType goodsType, uint16_t id) {
    if (!_context->Shop().AcceptsPurchases()) return;
    if (const ProductConfig* product =
            _context->Game().Databases().ProductDB().GetConfigByRewardGoodsTypeAndID(goodsType, id))
        return _context->Shop().BuyProduct(*product);
    LogWarning(
        FormatText("Failed to purchase product ({0}:{1}). ProductConfig not found", {EnumUtil::Name(goodsType), id}));
}

OrvelWidget* InventoryGearMenuController::GetEquippablePremiumBaitButton() const {
    const InventoryGoodsView* view = _baitInventoryView.Live();
    if (!view) return nullptr;
    OrvelWidget* plainest = nullptr;
    Rarity rarity = Rarity::None;
    for (const BaitConfig& bait : _context->Game().Databases().BaitDB().GetConfigs()) {
        OrvelWidget* button = bait.IsPremium ? view->GetGoodsWidget(bait.HashedId()) : nullptr;
        if (!button || !_context->Game().Player().BaitManager().HasEnoughToCast(bait.HashedId())) continue;
        if (!plainest || bait.Rarity < rarity) {
            plainest = button;
            rarity = bait.Rarity;
        }
    }
    return plainest;
}

}
