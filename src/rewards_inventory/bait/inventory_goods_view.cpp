#include "rewards_inventory/bait/inventory_goods_view.h"

#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "economy/goods/player_goods_manager.h"
#include "gamedata/game_databases.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_popup.h"
#include "rewards_inventory/goods/goods_styles.h"
#include "rewards_inventory/goods/widget_goods_helper.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_viewport.h"

namespace tidewake {

static constexpr float GoodsItemWidgetSize = 9; // layout units
static constexpr int ColumnCount = 3;

static const StyleRef DescriptionStyle = MenuStyles::Paragraph(OrvelSettings::FontVerySmallParagraph, OrvelAlign::Left);

static const ProductConfig* ProductFor(const GameMenuContext& context, GoodsType type, uint16_t id) {
    return context.Game().Databases().ProductDB().GetConfigByRewardGoodsTypeAndID(type, id);
}

InventoryGoodsView& InventoryGoodsView::Create(GameMenuContext& context, Kind kind, uint16_t selectedId) {
    auto& view = OrvelView::Create<InventoryGoodsView>(context.Canvas());
    view._context = &context;
    view._kind = std::move(kind);
    auto& popup = WidgetPopup::CreateClosable(view, view._kind.Title, WidgetPopup::POPUP_SIZE_BIG);
    auto& column = popup.Add(Column(view.CreateDetailsBox()));
    if (view._kind.HasGetMoreButton) {
        view.GetMoreButton = &OrvelButton::Create("txt_getMoreBaitButton");
        view.GetMoreButton->Label()->SetMargin(Fixed(5), OrvelSize::Default());
        MenuStyles::AddIconAtLeft(*view.GetMoreButton, "Icons/iconBaitPrefab");
        column.Add(*view.GetMoreButton).SetMargin(Fixed(0.25f)).SetSize(Fixed(MenuConstants::BigButtonHeight));
    }
    auto& viewport = column.Add(OrvelViewport::Create(MenuStyles::ShortList));
    auto& scroller = viewport.Add(OrvelScroller::Create(OrvelDirection::Vertical, 1));
    view._grid = &scroller.Add(OrvelDynamicGrid::Create(OrvelDirection::Vertical, ColumnCount, GoodsItemWidgetSize));
    view._grid->SetContentAlignment(OrvelAlign::Left);
    view._selector = &CreateGoodsSelector();
    for (uint16_t id : view._kind.Ids) view.AddItemButton(id);
    view.Select(selectedId);
    context.Game().Player().GoodsManager().Events().GoodsInventoryChangedEvent.Join(
        view, [&view](const GoodsItem& item, int) {
            if (item.GoodsType == view._kind.Type && item.ID == view._selectedGoodsId) view.RefreshButtons();
        });
    return view;
}

OrvelWidget& InventoryGoodsView::CreateDetailsBox() {
    auto button = [](const char* label) {
        auto& made = OrvelButton::Create(label);
        made.SetMargin(OrvelSize::Default(), Fixed(0.2f)).SetSize(Fluid(2));
        made.Label()->SetMargin(Fixed(0.25f));
        return &made;
    };
    _buyButton = button("");
    _buyButton->AddCallback([this] { BuyButtonClickedEvent.Raise(_selectedGoodsId); }).SetSize(Fluid(3));
    EquipButton = button("txt_equipGoods");
    EquipButton->AddCallback([this] { EquipButtonClickedEvent.Raise(_selectedGoodsId); });
    _selectedPicture = &OrvelSpacer::Create(Fixed(7));
    _selectedPicture->SetConstraint(OrvelConstraint::Square).SetAlignment(OrvelAlign::Left).SetMargin(Fixed(0.2f));
    _descriptionLabel = &OrvelLabel::Create(DescriptionStyle, "");
    auto& texts = Column(*_descriptionLabel, Row(*_buyButton, OrvelSpacer::Create(Fixed(0.2f)), *EquipButton));
    texts.SetMargin(Fixed(0.25f), OrvelSize::Default()).SetSize(Fluid(7));
    _selectedBox = &WidgetTitledBox::Create();
    _selectedBox->Add(*_selectedPicture);
    _selectedBox->Add(texts);
    _selectedBox->SetSize(Fixed(10));
    return *_selectedBox;
}

void InventoryGoodsView::AddItemButton(uint16_t id) {
    auto& goods = WidgetGoodsHelper::CreateInventory(*_context, _kind.Type, id, true);
    auto& button = _grid->Add(OrvelButton::Create(GoodsBackgroundStyle()));
    button.SetConstraint(OrvelConstraint::Square).SetMargin(Fluid(0.1f));
    button.Add(goods);
    button.AddCallback([this, id] {
        bool isAgain = id == _selectedGoodsId && _kind.AllowDoubleTapToEquip && EquipButton->IsInteractable();
        isAgain ? EquipButtonClickedEvent.Raise(id) : Select(id);
    });
    if (const ProductConfig* product = ProductFor(*_context, _kind.Type, id);
        product && product->IsCostAnAdPlacement()) {
        auto& video = OrvelIcon::Create("Icons/iconWatchVideoPrefab").SetOffset({0.5f, 0.5f, -2});
        video.SetConstraint(OrvelConstraint::Square).SetAlignment(OrvelAlign::Right).SetSize(Fixed(3));
        goods.Add(Column(video, OrvelSpacer::Create()));
    }
    _goodsWidgets[id] = &goods;
}

OrvelWidget* InventoryGoodsView::GetGoodsWidget(uint16_t id) const {
    auto found = _goodsWidgets.find(id);
    return found == _goodsWidgets.end() ? nullptr : found->second;
}

void InventoryGoodsView::Select(uint16_t id) {
    _selectedGoodsId = id;
    _selectedPicture->Clear();
    _selectedPicture->Add(WidgetGoodsHelper::CreateInventory(*_context, _kind.Type, id, true));
    if (OrvelWidget* goods = GetGoodsWidget(id)) {
        if (_selector->Parent()) _selector->Parent()->Remove(*_selector);
        goods->Add(*_selector);
    }
    _selectedBox->TitleLabel->SetText(WidgetGoodsHelper::GetTitle(*_context, _kind.Type, id));
    _descriptionLabel->SetText(WidgetGoodsHelper::GetDescription(*_context, _kind.Type, id));
    RefreshButtons();
    SelectedGoodsItemChangedEvent.Raise(id);
}

void InventoryGoodsView::RefreshButtons() {
    const ProductConfig* product = ProductFor(*_context, _kind.Type, _selectedGoodsId);
    bool isFull = _kind.IsFull(_selectedGoodsId);
    _buyButton->SetVisible(product && _kind.CanBuy(_selectedGoodsId));
    if (product) _buyButton->SetText(WidgetGoodsHelper::GetBuyText(*_context, isFull, *product));
    _buyButton->SetInteractable(!isFull);
    Action action = _kind.GetAction(_selectedGoodsId);
    EquipButton->SetText(action.Text);
    EquipButton->SetInteractable(action.IsPossible);
}

}
