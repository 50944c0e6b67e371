#include "rewards_inventory/gear/kit_inventory_menu_view.h"

#include "app/session/game_context.h"
#include "common/enum_util.h"
#include "fishing/gear/kit_manager.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_popup.h"
#include "rewards_inventory/goods/goods_styles.h"
#include "ui/orvel_viewport.h"

namespace tidewake {

static constexpr int KitButtonSize = 11, ColumnCount = 3; // the size in layout units

KitInventoryMenuView& KitInventoryMenuView::Create(GameMenuContext& context, GoodsType gearTypeFilter,
                                                   Kit& currentKit) {
    auto& view = OrvelView::Create<KitInventoryMenuView>(context.Canvas());
    view._context = &context;
    view._gearTypeFilter = gearTypeFilter;
    auto& popup = WidgetPopup::CreateClosable(
        view, FormatText("txt_inventory{0}MenuTitle", {EnumUtil::Name(gearTypeFilter)}), WidgetPopup::POPUP_SIZE_BIG);

    view._detailsBox = &KitInventoryDetailsBoxWidget::Create(context, currentKit);
    view._detailsBox->SetSize(Fixed(14));
    auto bind = [&view](OrvelButton* button, Event<Kit&>& event) {
        button->AddCallback([&view, &event] { event.Raise(*view._selectedKit); });
    };
    bind(view._detailsBox->SellButton, view.SellEvent);
    bind(view._detailsBox->UpgradeButton, view.UpgradeEvent);
    bind(view._detailsBox->EquipButton, view.EquipEvent);
    bind(view._detailsBox->FavoriteButton, view.FavoriteEvent);
    auto& viewport = OrvelViewport::Create(MenuStyles::ShortList);
    view._scroller = &viewport.Add(OrvelScroller::Create(OrvelDirection::Vertical, 1));
    view._scroller->Add(OrvelSpacer::Create(Fixed(0.5f))); // space for the frame around a selected kit
    view._grid = &view._scroller->Add(OrvelDynamicGrid::Create(OrvelDirection::Vertical, ColumnCount, KitButtonSize));
    view._grid->SetContentAlignment(OrvelAlign::Left);
    // Add space at the end, so that the player can scroll the last row above the counter.
    view._scroller->Add(OrvelSpacer::Create(Fixed(KitInventoryCounter::HEIGHT)));
    popup.Add(Column(*view._detailsBox, viewport));
    popup.Add(KitInventoryCounter::CreateInCorner(context));
    view._selector = &CreateGoodsSelector();

    view._selectedKit = &currentKit;
    view.RefreshInventory();
    view.Select(currentKit);
    view.ScrollToCurrent();
    KitEvents& events = context.Game().KitManager().Events();
    events.KitInventoryReceivedEvent.Join(view, [&view](const std::vector<Kit*>&) { view.RefreshInventory(); });
    events.KitDeletedEvent.Join(view, [&view](Kit& kit) { view.OnKitDeleted(kit); });
    return view;
}

void KitInventoryMenuView::RefreshInventory() {
    bool added = false;
    for (auto& [id, kit] : _context->Game().KitManager().GetInventory()) {
        if (kit->GearConfig().Type != _gearTypeFilter || _kitButtons.contains(id)) continue;
        _kitButtons[id] = &_grid->Add(CreateKitButton(*kit));
        added = true;
    }
    if (added) ApplySorting();
    ScrollToCurrent();
}

KitInventoryButton& KitInventoryMenuView::CreateKitButton(Kit& kit) {
    auto& button = KitInventoryButton::Create(*_context, kit);
    button.UseEquipBanner(true);
    button.AddCallback([this, &kit] {
        // After a sale, the kit next to the sold one is selected automatically. If that kit is new, a tap must still
        // raise SelectEvent, which marks the kit as seen.
        if (&kit == _selectedKit && !kit.IsNew()) return;
        SelectEvent.Raise(kit);
        Select(kit);
    });
    if (kit.IsNew()) {
        auto& badge = button.Add(WidgetBadge::Create());
        badge.SetZOffset(-1);
        button.AddCallback([&badge] { badge.SetVisible(false); });
    }
    return button;
}

void KitInventoryMenuView::ApplySorting() {
    std::vector<KitInventoryButton*> sorted;
    for (auto& [id, button] : _kitButtons) sorted.push_back(button);
    std::ranges::stable_sort(sorted, {}, [](const KitInventoryButton* button) {
        const GearConfig& gear = button->Kit->GearConfig();
        return std::pair(gear.Rarity, std::string_view(gear.Id));
    });
    for (size_t i = 0; i < sorted.size(); ++i)
        if (_grid->GetChilds()[i] != sorted[i]) {
            _grid->Remove(*sorted[i]);
            _grid->Insert(int(i), *sorted[i]);
        }
}

void KitInventoryMenuView::Select(Kit& kit) {
    _selectedKit = &kit;
    if (auto button = _kitButtons.find(kit.ID()); button != _kitButtons.end()) {
        if (_selector->Parent()) _selector->Parent()->Remove(*_selector);
        button->second->Add(*_selector);
    }
    _detailsBox->ChangeKit(kit);
}

void KitInventoryMenuView::ScrollToCurrent() {
    if (auto button = _kitButtons.find(_selectedKit->ID()); button != _kitButtons.end())
        _scroller->ScrollTo(*button->second, OrvelScrollerScrollBehavior::Middle);
}

void KitInventoryMenuView::OnKitDeleted(const Kit& kit) {
    auto found = _kitButtons.find(kit.ID());
    if (found == _kitButtons.end()) return;
    KitInventoryButton& button = *found->second;
    auto& buttons = _grid->GetChilds();
    size_t place = size_t(std::ranges::find(buttons, &button) - buttons.begin());
    if (buttons.size() > 1) {
        OrvelWidget* neighbour = buttons[place ? place - 1 : 1];
        Select(*static_cast<KitInventoryButton*>(neighbour)->Kit);
    } else {
        // That was the last kit. Remove the selector, so that it isn't destroyed with the button.
        button.Remove(*_selector);
    }
    _kitButtons.erase(found);
    button.Destroy();
}

}
