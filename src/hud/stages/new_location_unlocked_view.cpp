#include "hud/stages/new_location_unlocked_view.h"

#include "app/session/game_context.h"
#include "gamedata/game_parameters.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_horizontal_spacer.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_viewport.h"

namespace tidewake {

namespace {

const StyleRef OverlayStyle = MenuStyles::Backdrop(OrvelSettings::DarkSemiTransparent);
const StyleRef PopupBackgroundStyle = MenuStyles::Box({.Background = Slice9("Slice9/Slice9DarkBrownPrefab", BLACK)});
const StyleRef LocationNameStyle =
    MenuStyles::Text({.Font = OrvelSettings::FontSmallLabel, .Margin = {Fixed(2.5f), Fixed(0), Fixed(0), Fixed(0)}});
const StyleRef ContentStyle =
    MenuStyles::Text({.Font = OrvelSettings::FontMediumParagraph, .Color = WHITE, .Margin = {Fixed(0.25f), Fixed(0)}});

}

void NewLocationUnlockedView::ShowWhenReady(GameMenuContext& context, const GameStageConfig& gameStage) {
    context.DoWhenReady([&context, &gameStage] { context.Canvas().Push(Create(context, gameStage)); });
}

NewLocationUnlockedView& NewLocationUnlockedView::Create(GameMenuContext& context, const GameStageConfig& gameStage) {
    auto& view = OrvelView::Create<NewLocationUnlockedView>(context.Canvas());
    view.SetStyle(OverlayStyle);
    view._menuOpenedAtTime = context.Scene().Time().Game;
    view._isTutorial = context.Game().GameParameters().GameModeConfig.IsTutorial;
    std::string texts = view._isTutorial ? "txt_newLocationTutorialCompleted" : "txt_newLocation";

    auto& picture = OrvelIcon::Create(gameStage.GetMenuPrefabPath());
    picture.SetMargin(Fixed(-3), OrvelSize::Default()).SetAlignment(OrvelAlign::Top);
    auto& title = picture.Add(OrvelLabel::Create(texts + "Title"));
    title.SetGradientColor(OrvelSettings::DefaultGradient).SetAlignment(OrvelAlign::Top);
    picture.Add(OrvelLabel::Create(LocationNameStyle, gameStage.TitleId())).SetAlignment(OrvelAlign::Top);
    view._frameLayout = &OrvelSpacer::Create(PopupBackgroundStyle);
    view._frameLayout->Add(Column(picture, OrvelLabel::Create(ContentStyle, texts + "Content"),
                                  OrvelSpacer::Create(Fixed(MenuConstants::ButtonHeight))));

    auto& go = OrvelButton::Create("txt_newLocationButton");
    go.AddCallback([&context, &gameStage, &view] {
        if (!std::exchange(view._isLeaving, true)) context.Game().ConnectToGameStage(gameStage.Id);
    });
    go.SetSize(Fluid(5));
    auto& buttons = Row(OrvelSpacer::Create(), go, OrvelSpacer::Create());
    buttons.SetSize(Fixed(MenuConstants::ButtonHeight));

    auto& middle = OrvelSpacer::Create(2 * context.Canvas().Camera().ReferenceRatio);
    auto& window = middle.Add(OrvelViewport::Create());
    window.SetMargin({Fixed(0), Fixed(0.875f), Fixed(0), Fixed(0)}); // the button hangs over its lower edge
    window.Add(*view._frameLayout);
    middle.Add(Column(OrvelSpacer::Create(), buttons)).SetZOffset(-1);
    auto& column = view.Add(WidgetHorizontalSpacer::Create(OrvelSettings::DefaultStyle(), 24));
    column.Add(OrvelSpacer::Create());
    column.Add(middle);
    column.Add(OrvelSpacer::Create());
    return view;
}

bool NewLocationUnlockedView::HandleFinger(const FingerRef& finger) {
    constexpr double OutsideTapDismissDelaySec = 1; // the player may still be tapping at what was there before
    if (OrvelView::HandleFinger(finger) || _frameLayout->TouchIsInZone(finger->Touch) || _isTutorial) return true;
    if (Scene().Time().Game > _menuOpenedAtTime + OutsideTapDismissDelaySec) Canvas()->Close(*this);
    return true;
}

}
