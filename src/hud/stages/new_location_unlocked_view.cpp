#include "hud/stages/new_location_unlocked_view.h"

#include "app/session/game_context.h"
#include "common/text_format.h"
#include "fishing/effects/special_fx_bank.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_horizontal_spacer.h"
#include "hud/widgets/widget_particle.h"
#include "ui/orvel_clicks.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_viewport.h"

namespace tidewake {

namespace {

const StyleRef OverlayStyle = MenuStyles::Backdrop(OrvelSettings::DarkSemiTransparent);
const StyleRef PopupBackgroundStyle = MenuStyles::Box({.Background = Slice9("Slice9/Slice9DarkBrownPrefab", BLACK)});
const StyleRef RimStyle = MenuStyles::Box({.Background = Slice9("Slice9/slice9PolaroidFramePrefab")});
const StyleRef StampStyle = MenuStyles::Text({.Font = OrvelSettings::FontVeryBigLabel,
                                              .Alignment = OrvelAlign::Top,
                                              .Gradient = OrvelSettings::DefaultGradient,
                                              .Margin = {Fixed(0.4f), Fixed(0), Fixed(1), Fixed(1)}});
const StyleRef LocationNameStyle = MenuStyles::Text({.Font = OrvelSettings::FontMediumLabel,
                                                     .Alignment = OrvelAlign::Top,
                                                     .Margin = {Fixed(4.3f), Fixed(0), Fixed(0), Fixed(0)}});
const StyleRef ContentStyle =
    MenuStyles::Text({.Font = OrvelSettings::FontMediumParagraph, .Color = WHITE, .Margin = {Fixed(0.25f), Fixed(0)}});

std::vector<const FishConfig*> FinestFish(const GameDatabases& databases, const GameStageConfig& gameStage) {
    constexpr size_t MOST = 2;
    const FishFilterConfig* filter = databases.FishFilterDB().GetConfig(gameStage.FishFilterID);
    if (!filter) return {};
    auto fish = databases.FishDB().GetConfigsForFishIDs(filter->FishIDs);
    std::erase_if(fish, [](const FishConfig* one) { return one->SpecialFish(); });
    std::ranges::stable_sort(fish, std::greater(), &FishConfig::Rarity);
    fish.resize(std::min(fish.size(), MOST));
    return fish;
}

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

    view._frameLayout = &OrvelSpacer::Create(PopupBackgroundStyle);
    auto& bed =
        view._frameLayout->Add(OrvelIcon::Create("Icons/seabed" + StringUtil::UppercaseFirst(gameStage.WorldId)));
    // The negative margin lets the seabed become as wide as the window.
    bed.SetMargin({Fixed(-20), Fixed(0), Fixed(0), Fixed(0)}).SetAlignment(OrvelAlign::Bottom);
    view.AddPicture(gameStage);
    view.AddFish(context.Game().Databases(), gameStage);
    view._frameLayout->Add(Column(OrvelSpacer::Create(), OrvelLabel::Create(ContentStyle, texts + "Content"),
                                  OrvelSpacer::Create(Fixed(MenuConstants::ButtonHeight))));
    view._frameLayout->Add(OrvelLabel::Create(StampStyle, texts + "Title")).SetZOffset(-1);
    view._frameLayout->Add(OrvelLabel::Create(LocationNameStyle, gameStage.TitleId())).SetZOffset(-1);

    auto& go = OrvelButton::Create("txt_newLocationButton");
    go.AddCallback([&context, &gameStage, &view] {
        if (!std::exchange(view._isLeaving, true)) context.Game().ConnectToGameStage(gameStage.Id);
    });
    go.SetSize(Fluid(5));
    auto& buttons = Row(OrvelSpacer::Create(), go, OrvelSpacer::Create());
    buttons.SetSize(Fixed(MenuConstants::ButtonHeight));

    auto& middle = OrvelSpacer::Create(2 * context.Canvas().Camera().ReferenceRatio);
    view._window = &middle;
    // HANGING is how far the button reaches below the window, and RIM the width of the window's paper rim.
    constexpr float HANGING = 0.875f, RIM = 0.6f;
    auto& rim = middle.Add(OrvelSpacer::Create(RimStyle));
    rim.SetMargin({Fixed(-RIM), Fixed(HANGING - RIM), Fixed(-RIM), Fixed(-RIM)});
    auto& window = middle.Add(OrvelViewport::Create());
    window.SetMargin({Fixed(0), Fixed(HANGING), Fixed(0), Fixed(0)});
    window.Add(*view._frameLayout);
    middle.Add(Column(OrvelSpacer::Create(), buttons)).SetZOffset(-1);
    auto& column = view.Add(WidgetHorizontalSpacer::Create(OrvelSettings::DefaultStyle(), 24));
    column.Add(OrvelSpacer::Create());
    column.Add(middle);
    column.Add(OrvelSpacer::Create());
    return view;
}

// The fish are between the text and the button.
void NewLocationUnlockedView::AddFish(const GameDatabases& databases, const GameStageConfig& gameStage) {
    auto& shoal = OrvelLayout::Create(OrvelDirection::Horizontal);
    constexpr float TEXT = 0.66f; // where the text ends, as a share of the lower half
    shoal.SetMargin({Fluid(TEXT), Fixed(-1), Fixed(0), Fixed(0)});
    for (const FishConfig* fish : FinestFish(databases, gameStage)) {
        _fish.push_back(&shoal.Add(OrvelIcon::Create(fish->GetMenuPrefabPath())));
        _fish.back()->SetMargin(Fixed(0.5f), Fixed(0));
    }
    _frameLayout->Add(Column(OrvelSpacer::Create(), shoal, OrvelSpacer::Create(Fixed(MenuConstants::ButtonHeight))));
}

// The picture is wider than the window.
void NewLocationUnlockedView::AddPicture(const GameStageConfig& gameStage) {
    constexpr float HEIGHT = 0.74f; // as a share of the space above the button, so that the text is on the water
    _picture = &OrvelIcon::Create(gameStage.GetMenuPortraitPath());
    _picture->SetMargin(Fixed(-20), Fixed(0)).SetSize(Fluid(HEIGHT));
    _frameLayout->Add(
        Column(*_picture, OrvelSpacer::Create(1 - HEIGHT), OrvelSpacer::Create(Fixed(MenuConstants::ButtonHeight))));
}

// Opens the window like a popup, in front of rays and confetti. In the window, the view zooms out and the fish swim in.
void NewLocationUnlockedView::OnStart() {
    OrvelView::OnStart();
    constexpr float AWAY = 26; // world units that the fish swim to reach their places
    _opening =
        Tweens::Between(*this, 0.3f, 0.7f, 1.f, [this](float scale) { _window->Object().SetScale({scale, scale, 1}); })
            .Ease(Ease::OutBack)
            .RealTime();
    Tweens::Between(*_picture, 1.2f, 1.3f, 1.f, [this](float scale) { _picture->Object().SetScale({scale, scale, 1}); })
        .Ease(Ease::OutCubic)
        .RealTime();
    float seconds = 0.9f;
    for (OrvelIcon* fish : _fish)
        Tweens::Between(*fish, seconds += 0.2f, AWAY, 0.f, [fish](float x) { fish->SetOffset({x, 0, 0}); }).RealTime();
    _window->Add(WidgetParticle::Create(&SpecialFXBank::Instance().LevelUpStarFX, {0, 0, 0.2f})).Play();
}

bool NewLocationUnlockedView::HandleFinger(const FingerRef& finger) {
    _opening.Complete();                            // so that nothing moves under the finger
    constexpr double OutsideTapDismissDelaySec = 1; // at first, the player may still be tapping to fish
    if (OrvelView::HandleFinger(finger) || _frameLayout->TouchIsInZone(finger->Touch) || _isTutorial) return true;
    bool isOld = Scene().Time().Game > _menuOpenedAtTime + OutsideTapDismissDelaySec;
    if (isOld && OrvelClicks::Of(Scene()).AcceptClosingTouch(finger->Touch)) Canvas()->Close(*this);
    return true;
}

}
