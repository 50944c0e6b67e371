#include "economy/shop/shop_menu_view.h"

#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "common/enum_util.h"
#include "economy/goods/player_goods_manager.h"
#include "economy/shop/player_shop_manager.h"
#include "economy/shop/shop_widgets.h"
#include "fishing/gear/kit_manager.h"
#include "gamedata/game_databases.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_popup.h"
#include "hud/widgets/widget_tab_button.h"
#include "hud/widgets/widget_timer.h"
#include "ui/orvel_grid.h"
#include "ui/orvel_viewport.h"

namespace tidewake {

namespace {

constexpr int DefaultColumnCount = 3;
constexpr float SectionItemFixedSize = 12; // layout units

const StyleRef SubTitleStyle = MenuStyles::Paragraph(OrvelSettings::FontSmallParagraph),
               TimerStyle =
                   MenuStyles::Text({.Font = OrvelSettings::FontVerySmallParagraph, .Color = Color{1, 0.4f, 0, 1}}),
               LootBoxTimerStyle =
                   OrvelStyle::On(MenuStyles::Paragraph(OrvelSettings::FontSmallParagraph),
                                  [](OrvelStyleData& data, const OrvelWidgetState&) {
                                      data.BackgroundRendererDescriptor = Slice9(OrvelSettings::Slice9Background);
                                      data.BackgroundMargin = {Fixed(-0.2f), Fixed(-0.2f), Fixed(0.3f), Fixed(0.3f)};
                                  });

std::string IdOf(ShopTab tab) { return std::string(EnumUtil::Name(tab)); }

// Returns the picture behind a tab's goods. Its objects are where the goods don't cover them.
const char* BackgroundOf(ShopTab tab) {
    if (tab == ShopTab::Gear) return "Slice9/Slice9EmptyStallPrefab"; // gear would cover all objects
    if (tab == ShopTab::Bait) return "Slice9/Slice9BaitStallPrefab";
    return tab == ShopTab::PowerUp ? "Slice9/Slice9PowerStallPrefab" : "Slice9/Slice9HarbourPrefab";
}

}

ShopMenuView& ShopMenuView::Create(GameMenuContext& context) {
    auto& view = OrvelView::Create<ShopMenuView>(context.Canvas());
    view._context = &context;
    auto& popup = WidgetPopup::CreateClosable(view, "txt_shopMenuTitle", WidgetPopup::POPUP_SIZE_BIG);
    view._tabber = &popup.Add(OrvelTabber::Create(OrvelSettings::DefaultStyle(), Fixed(MenuConstants::ButtonHeight)));
    view._gearContent = &view.AddTab(ShopTab::Gear);
    view.FillGearTab();
    view.FillBaitTab(view.AddTab(ShopTab::Bait));
    view.FillPowerUpTab(view.AddTab(ShopTab::PowerUp));
    PlayerContext& player = context.Game().Player();
    auto packs =
        context.Game().Databases().ProductDB().GetCoinsProduct(player.GoodsManager().GetLoot(LootID::Coin).Amount);
    if (!packs.empty()) view.AddProductSection(view.AddTab(ShopTab::Coin), packs, "");

    PlayerShopEvents& events = player.ShopManager().Events();
    events.GearOfferUpdatedEvent.Join(view, &ShopMenuView::FillGearTab);
    events.FreeChestCooldownUpdatedEvent.Join(view, &ShopMenuView::FillGearTab);
    return view;
}

OrvelScroller& ShopMenuView::AddTab(ShopTab tab) {
    std::string id = IdOf(tab);
    auto& button = WidgetTabButton::Create(nullptr, "txt_shopTab" + id, "Icons/iconShopTab" + id + "Prefab");
    button.AddCallback([this, tab] { TabClickedEvent.Raise(tab); });
    auto& viewport = OrvelViewport::Create(BackgroundOf(tab));
    _tabber->AddTab(id, button, &viewport);
    return viewport.Add(OrvelScroller::Create(OrvelDirection::Vertical, 1));
}

bool ShopMenuView::HasTab(ShopTab shopTab) const { return _tabber->HasTab(IdOf(shopTab)); }

void ShopMenuView::SelectTab(ShopTab shopTab) {
    _tabber->SelectTab(IdOf(shopTab));
    TabClickedEvent.Raise(shopTab);
}

WidgetShopSection& ShopMenuView::AddProductSection(OrvelScroller& content, const Products& products,
                                                   const std::string& sectionLabel) {
    auto& grid = OrvelDynamicGrid::Create(OrvelDirection::Vertical, DefaultColumnCount, SectionItemFixedSize);
    for (int i = 0; i < int(products.size()); ++i) {
        const ProductConfig& product = *products[size_t(i)];
        grid.Add(WidgetShopSectionItem::Create(*_context, product, i, [this, &product, i](WidgetReward& reward) {
            BuyProductButtonClickedEvent.Raise(product, &reward, i);
        }));
    }
    auto& section = content.Add(WidgetShopSection::Create(sectionLabel));
    section.Add(grid);
    section.Add(OrvelSpacer::Create(Fixed(1)));
    return section;
}

void ShopMenuView::FillGearTab() {
    _gearContent->Clear();
    GameContext& game = _context->Game();
    PlayerShopManager& shop = game.Player().ShopManager();
    auto timer = [&](const StyleRef& style, DateTime end, const char* format) -> WidgetTimer& {
        auto& made = WidgetTimer::Create(style, game.Time());
        made.SetTimeComponentCount(2);
        made.SetTargetDate(end, "", format);
        return made;
    };
    if (const ShopGearOffer* offer = shop.GetGearOffer()) {
        std::vector<KitOffer> kits = offer->Offers;
        std::ranges::sort(kits, {}, [](const KitOffer& kit) { return std::pair(kit.Config->Rarity, kit.KitID); });
        auto& grid = OrvelDynamicGrid::Create(OrvelDirection::Vertical, DefaultColumnCount, SectionItemFixedSize);
        for (const KitOffer& kitOffer : kits)
            if (Kit* kit = game.KitManager().Get(kitOffer.KitID))
                grid.Add(WidgetShopSectionKit::Create(*_context, *kit, *kitOffer.Config, [this, kit, kitOffer] {
                    BuyKitButtonClickedEvent.Raise(*kit, *kitOffer.Config);
                }));
        auto& section = _gearContent->Add(WidgetShopSection::Create("txt_shopSectionGear"));
        section.AddSubTitle(timer(TimerStyle, offer->Expiration, "txt_shopGearNewOffer"));
        section.Add(grid);
        section.Add(OrvelSpacer::Create(Fixed(1)));
    }
    const ProductConfig* freeChest = game.Databases().ProductDB().GetConfig(ProductDatabase::AdWatchGearOfferID);
    if (!freeChest) return;
    auto& section = _gearContent->Add(WidgetShopSection::Create("txt_shopSectionGearWatchAd"));
    section.AddSubTitle(OrvelLabel::Create(SubTitleStyle, "txt_shopSectionGearWatchAdDesc"));
    auto& tile = section.Add(WidgetGetMoreGear::Create(
        *_context, *freeChest, [this, freeChest] { BuyProductButtonClickedEvent.Raise(*freeChest, nullptr, 0); }));
    tile.SetSize(Fixed(MenuConstants::BigButtonHeight));
    if (shop.IsFreeChestCooldownActive()) {
        tile.SetInteractableRecursive(false);
        auto& wait = timer(LootBoxTimerStyle, shop.GetNextFreeChestTime(), "txt_shopGearNextLootBox");
        wait.SetSize(Fixed(1.5f));
        section.Add(wait);
    }
    section.Add(OrvelSpacer::Create(Fixed(0.5f)));
}

void ShopMenuView::FillBaitTab(OrvelScroller& content) {
    const GameDatabases& db = _context->Game().Databases();
    Products premium, plain;
    auto baitOf = [&db](const ProductConfig* product) { return db.BaitDB().GetConfigByHashedId(product->Reward.ID); };
    for (const ProductConfig* product : db.ProductDB().GetConfigByGroupID(ProductGroupID::Shop))
        if (const BaitConfig* bait = baitOf(product)) (bait->IsPremium ? premium : plain).push_back(product);
    for (const ProductConfig* product : db.ProductDB().GetConfigByGroupID(ProductGroupID::SecondOffer))
        if (const BaitConfig* bait = baitOf(product); bait && bait->IsPremium) premium.push_back(product);
    std::ranges::stable_sort(premium, {}, [&](const ProductConfig* product) {
        return std::pair(baitOf(product)->Multiplier, baitOf(product)->Rarity);
    });
    if (!premium.empty()) AddProductSection(content, premium, "txt_shopSectionBaitPremium");
    if (!plain.empty()) AddProductSection(content, plain, "txt_shopSectionBaitLocation");
}

void ShopMenuView::FillPowerUpTab(OrvelScroller& content) {
    const GameDatabases& db = _context->Game().Databases();
    Products all = db.ProductDB().GetConfigByRewardGoodsType(GoodsType::PowerUp);
    if (all.empty()) return;
    for (PowerUpType type : EnumUtil::Values<PowerUpType>()) {
        std::vector<uint16_t> ids = db.PowerUpDB().GetHashedIdByPowerUpType(type);
        if (ids.empty()) continue;
        Products products;
        std::ranges::copy_if(all, std::back_inserter(products), [&ids](const ProductConfig* product) {
            return std::ranges::find(ids, product->Reward.ID) != ids.end();
        });
        std::string title = "txt_shopSectionPower" + std::string(EnumUtil::Name(type));
        auto& section = AddProductSection(content, products, title);
        if (_context->Game().Localization().HasString(title + "Desc"))
            section.AddSubTitle(OrvelLabel::Create(SubTitleStyle, title + "Desc"));
    }
}

}
