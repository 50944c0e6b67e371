#include "rewards_inventory/gear/kit_popups.h"

#include "app/session/game_context.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_popup.h"
#include "rewards_inventory/gear/kit_widgets.h"
#include "ui/orvel_icon.h"

namespace tidewake {

static const StyleRef MessageStyle = MenuStyles::Paragraph(OrvelSettings::FontSmallParagraph);
static const StyleRef EffectStyle = MenuStyles::Paragraph(OrvelSettings::FontMediumCleanLabel, OrvelAlign::Left);
static const StyleRef KitRowStyle = MenuStyles::Box({.Background = Slice9("Background/Slice9PopupInsertPrefab"),
                                                     .BackgroundMargin = {Fixed(0), Fixed(0), Fixed(-0.3f), Fixed(0)}});

KitDetailsPopup&
KitDetailsPopup::Create(GameMenuContext& context, std::string title, std::string description, std::string buttonText,
                        const Kit& kit,
                        std::function<void(KitDetailsPopup& popup, Vec3 buttonPosition)> onButtonClicked) {
    auto& view = OrvelView::Create<KitDetailsPopup>(context.Canvas());
    auto& popup = WidgetPopup::CreateClosable(view, std::move(title), WidgetPopup::POPUP_SIZE_MEDIUMSMALL);
    auto& message = OrvelSpacer::Create(3);
    message.Add(OrvelLabel::Create(MessageStyle, std::move(description)));
    message.Add(OrvelIcon::Create("Icons/shopkeeperPrefab")).SetAlignment(OrvelAlign::BottomRight);
    auto& card = KitWidget::Create(context, kit);
    card.SetMargin(Fixed(0), Fixed(1)).SetSize(Fixed(7));
    auto& effects = OrvelLabel::Create(EffectStyle, FormatEffects(kit, context.Game().Localization()));
    effects.SetWordWrapping(false).SetMargin(Fixed(0.5f), Fixed(0.25f));
    auto& row = OrvelLayout::Create(KitRowStyle, OrvelDirection::Horizontal);
    row.SetSize(Fixed(12));
    row.Add(card);
    row.Add(effects);
    popup.Add(Column(message, row, OrvelSpacer::Create(2)));
    auto& button = popup.AddButton(std::move(buttonText), {});
    button.AddCallback([&view, &button, onButtonClicked] { onButtonClicked(view, button.Object().WorldPosition()); });
    return view;
}

KitInventoryFullPopup& KitInventoryFullPopup::Create(GameMenuContext& context) {
    auto& view = OrvelView::Create<KitInventoryFullPopup>(context.Canvas());
    auto& popup = WidgetPopup::CreateClosable(view, "txt_kitInventoryFullTitle", WidgetPopup::POPUP_SIZE_SMALL);
    auto& message = OrvelLabel::Create(MessageStyle, "txt_kitInventoryFullDescription");
    message.SetSize(Fluid(3));
    auto& counter = KitInventoryCounter::Create(context);
    counter.SetSize(Fixed(7));
    popup.Add(Column(message, OrvelSpacer::Create(), Row(OrvelSpacer::Create(), counter, OrvelSpacer::Create()),
                     OrvelSpacer::Create()));
    popup.AddButton("txt_kitInventoryFullButton", [&view] { view.SellGearButtonClickedEvent.Raise(); });
    return view;
}

}
