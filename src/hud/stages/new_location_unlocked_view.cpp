#include "hud/stages/new_location_unlocked_view.h"

#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_horizontal_spacer.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_viewport.h"

namespace tidewake {

namespace {

using State = OrvelWidgetState;
const StyleRef& Base() { return OrvelSettings::DefaultStyle(); }

const StyleRef OverlayStyle = MenuStyles::Backdrop(OrvelSettings::DarkSemiTransparent);
const StyleRef PopupBackgroundStyle = OrvelStyle::On(Base(), [](OrvelStyleData& data, const State&) {
    data.BackgroundRendererDescriptor = Slice9("Slice9/Slice9DarkBrownPrefab", BLACK);
});
const StyleRef LocationNameStyle = OrvelStyle::On(Base(), [](OrvelStyleData& data, const State&) {
    data.FontName = OrvelSettings::FontSmallLabel;
    data.Margin = OrvelSpacingInfo(Fixed(2.5f), Fixed(0), Fixed(0), Fixed(0));
});
const StyleRef ContentStyle = OrvelStyle::On(Base(), [](OrvelStyleData& data, const State&) {
    data.FontName = OrvelSettings::FontMediumParagraph;
    data.FontColor = WHITE;
    data.Margin = OrvelSpacingInfo(Fixed(0.25f), Fixed(0));
});

}

NewLocationUnlockedView& NewLocationUnlockedView::Create(OrvelCanvas& canvas, const GameModeConfig& gameMode,
                                                         const GameStageConfig& gameStage) {
    auto& view = OrvelView::Create<NewLocationUnlockedView>(canvas);
    view.SetStyle(OverlayStyle);
    view._menuOpenedAtTime = canvas.Scene().Time().Game;
    view._isTutorial = gameMode.IsTutorial;
    std::string texts = gameMode.IsTutorial ? "txt_newLocationTutorialCompleted" : "txt_newLocation";

    auto& picture = OrvelIcon::Create(gameStage.GetMenuPrefabPath());
    picture.SetMargin(Fixed(-3), OrvelSize::Default()).SetAlignment(OrvelAlign::Top);
    auto& title = picture.Add(OrvelLabel::Create(texts + "Title"));
    title.SetGradientColor(OrvelSettings::DefaultGradient).SetAlignment(OrvelAlign::Top);
    picture.Add(OrvelLabel::Create(LocationNameStyle, gameStage.TitleId())).SetAlignment(OrvelAlign::Top);
    view._frameLayout = &OrvelSpacer::Create(PopupBackgroundStyle);
    view._frameLayout->Add(Column(picture, OrvelLabel::Create(ContentStyle, texts + "Content"),
                                  OrvelSpacer::Create(Fixed(MenuConstants::ButtonHeight))));

    view.GoToLocationButton = &OrvelButton::Create("txt_newLocationButton");
    view.GoToLocationButton->SetSize(Fluid(5));
    auto& buttons = Row(OrvelSpacer::Create(), *view.GoToLocationButton, OrvelSpacer::Create());
    buttons.SetSize(Fixed(MenuConstants::ButtonHeight));

    auto& middle = OrvelSpacer::Create(2 * canvas.Camera().ReferenceRatio);
    middle.Add(OrvelViewport::Create()).Add(*view._frameLayout);
    middle.Add(Column(OrvelSpacer::Create(), buttons)).SetZOffset(-1);
    auto& column = view.Add(WidgetHorizontalSpacer::Create(Base(), 24));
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
