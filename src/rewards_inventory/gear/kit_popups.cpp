#include "rewards_inventory/gear/kit_popups.h"

#include "app/session/game_context.h"
#include "common/mathfx.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_popup.h"
#include "rewards_inventory/gear/kit_widgets.h"
#include "ui/orvel_icon.h"

namespace tidewake {

static const StyleRef MessageStyle = MenuStyles::Paragraph(OrvelSettings::FontSmallParagraph);
static const StyleRef EffectStyle = MenuStyles::Paragraph(OrvelSettings::FontMediumCleanLabel, OrvelAlign::Left);

// A large picture of the gear, in the light of its rarity.
static OrvelWidget& CreateShowcase(const GearConfig& gear) {
    constexpr std::array COLORS{"#F0D9A8", "#9FDCFF", "#8FE86A", "#D77BFF", "#FFA42A"};
    const char* color = COLORS[size_t(std::clamp(int(gear.Rarity), 1, int(COLORS.size())) - 1)];
    auto& showcase = OrvelSpacer::Create(
        MenuStyles::Box({.Background = Slice9(OrvelSettings::Slice9Background, ColorUtil::Parse(color))}));
    showcase.Add(
        OrvelIcon::Create(OrvelSpriteRenderer::Create("Icons/showcaseLightPrefab").SetStretch(OrvelStretch::Full)));
    showcase.SetMargin({Fixed(0), Fixed(-0.4f), Fixed(0), Fixed(0)});
    bool isWide = gear.Type == GoodsType::Boat; // its picture has free space above and below the boat
    showcase.Add(OrvelIcon::Create(gear.GetMenuPrefabPath())).SetMargin(Fixed(isWide ? -0.8f : 0.3f));
    return showcase;
}

KitDetailsPopup&
KitDetailsPopup::Create(GameMenuContext& context, std::string title, std::string description, std::string buttonText,
                        const Kit& kit,
                        std::function<void(KitDetailsPopup& popup, Vec3 buttonPosition)> onButtonClicked) {
    auto& view = OrvelView::Create<KitDetailsPopup>(context.Canvas());
    auto& popup = WidgetPopup::CreateClosable(view, std::move(title), WidgetPopup::POPUP_SIZE_MEDIUMSMALL);
    auto& message = OrvelLabel::Create(MessageStyle, std::move(description));
    message.SetMargin({Fixed(-0.4f), Fixed(0), Fixed(0), Fixed(0)}).SetSize(Fixed(1.6f));
    auto& card = KitWidget::Create(context, kit);
    card.SetMargin(Fixed(0), Fixed(1)).SetSize(Fixed(7));
    auto& effects = OrvelLabel::Create(EffectStyle, FormatEffects(kit, context.Game().Localization()));
    effects.SetWordWrapping(false).SetMargin(Fixed(0.5f), Fixed(0.25f));
    auto& row = Row(card, effects);
    row.SetSize(Fixed(12));
    popup.Add(Column(message, CreateShowcase(kit.GearConfig()), row));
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
