#include "hud/stages/widget_game_stage_button.h"

#include "app/session/inline_sprites.h"
#include "engine/resources.h"
#include "fishing/fish_book/player_fish_book.h"
#include "gamedata/game_databases.h"
#include "hud/widgets/menu_styles.h"
#include "ui/orvel_canvas.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_pivot.h"

namespace tidewake {

namespace {

using State = OrvelWidgetState;

const StyleRef LocationStyle = OrvelStyle::On(OrvelSettings::ButtonStyle(), [](OrvelStyleData& data, const State&) {
    data.Padding = OrvelSpacingInfo(Fixed(0.1f));
    data.ButtonBackgroundRendererDescriptor = data.PressedBackgroundRendererDescriptor =
        data.DisabledBackgroundRendererDescriptor = nullptr; // CardEdgeStyle is the rim
});
const StyleRef TitleStyle = MenuStyles::Text({.Font = OrvelSettings::FontBigLabel,
                                              .Alignment = OrvelAlign::TopLeft,
                                              .Offset = Vec3{0.25f, 0, 0},
                                              .LineSpacing = -31});
constexpr float TITLE_SIZE = 21, PLAYERS_SIZE = 13, COUNTER_SIZE = 14; // points
const StyleRef BackgroundStyle =
    OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const State& state) {
        data.Color = state.IsInteractable() ? WHITE : Color{0.3f, 0.3f, 0.3f, 1};
    });
const StyleRef GameStageStatsStyle = MenuStyles::Text({.Font = OrvelSettings::FontSmallLabel,
                                                       .Alignment = OrvelAlign::Left,
                                                       .Color = OrvelSettings::ColorSuperFontTop,
                                                       .Offset = Vec3{0.25f, -0.1f, 0}});
const StyleRef ScoreHolderStyle =
    MenuStyles::Box({.Background = Slice9("Slice9/Slice9FishScoreHudPrefab"), .Margin = {Fixed(0.06f), Fixed(0)}});
const StyleRef CardEdgeStyle = // covers the edges of the picture
    MenuStyles::Box({.Background = Slice9("Slice9/Slice9CardEdgePrefab"), .Margin = OrvelSpacingInfo(Fixed(-0.1f))});
const StyleRef PlayerLevelStyle =
    MenuStyles::Text({.Font = OrvelSettings::FontSmallLabel, .Margin = OrvelSpacingInfo(Fixed(0.3f))});

}

WidgetLocationButton& WidgetLocationButton::Create(const GameStageConfig& gameStage, std::string title) {
    auto& button = OrvelUtil::Create<WidgetLocationButton>(LocationStyle);
    if (const Picture* picture = Resources::FindPicture(gameStage.GetMenuPrefabPath())) {
        auto& drawn = OrvelSpriteRenderer::Create(picture).SetStretch(OrvelStretch::Full);
        Vec2 size = picture->Size();
        button._pictureAspect = size.Y > 0 ? size.X / size.Y : 1;
        button.Add(OrvelIcon::Create(BackgroundStyle, drawn));
    } else {
        LogWarning(title + " location button is missing its background!");
    }
    // The texts are at the left, because the landmark is right of the middle. Long titles end before the lock.
    constexpr float LOCK = 7, LANDMARK = 11.2f;
    auto& name = OrvelLabel::Create(TitleStyle, std::move(title)).SetAutoSizing(true, 0, TITLE_SIZE);
    name.SetSize(Fluid(2)).SetMargin({Fixed(-0.22f), Fixed(-0.8f), Fixed(0), Fixed(LOCK)});
    button._gameStageStats = &OrvelSpacer::Create();
    button._locationStatsHolder = &OrvelLayout::Create(OrvelDirection::Horizontal);
    button._locationStatsHolder->SetSize(Fixed(1.5f)).SetMargin({Fixed(0.1f), Fixed(0), Fixed(0.1f), Fixed(LANDMARK)});
    button.Add(Column(name, *button._gameStageStats, *button._locationStatsHolder)).SetPadding(Fixed(0.3f));
    button.Add(OrvelPivot::Create({0, 0, -0.5f})).Add(OrvelSpacer::Create(CardEdgeStyle));
    return button;
}

void WidgetLocationButton::SetLocationStats(std::span<const std::string> stats) {
    _locationStatsHolder->Clear();
    for (const std::string& line : stats)
        _locationStatsHolder->Add(OrvelSpacer::Create(ScoreHolderStyle))
            .Add(OrvelLabel::Create(line).SetAutoSizing(true, 0, COUNTER_SIZE))
            .SetMargin(Fixed(0.2f), Fixed(0.1f));
}

void WidgetLocationButton::SetGameStageStats(int playerCount) {
    _gameStageStats->Clear();
    if (playerCount > 0)
        _gameStageStats->Add(OrvelLabel::Create(GameStageStatsStyle, "txt_chooseGameStagePlayerCount", {playerCount})
                                 .SetAutoSizing(true, 0, PLAYERS_SIZE));
}

void WidgetLocationButton::LayoutImpl(Rect zone) {
    if (_pictureAspect > 0) {
        Vec2 middle = zone.Center();
        if (zone.Width < zone.Height * _pictureAspect)
            zone.Height = zone.Width / _pictureAspect;
        else
            zone.Width = zone.Height * _pictureAspect;
        zone = {middle.X - zone.Width / 2, middle.Y - zone.Height / 2, zone.Width, zone.Height};
    }
    OrvelButton::LayoutImpl(zone);
}

WidgetGameStageButton& WidgetGameStageButton::Create(OrvelCanvas& canvas, const GameDatabases& databases,
                                                     const GameStageConfig& gameStage, bool isUnlocked,
                                                     Selected onSelected) {
    auto& widget = OrvelUtil::Create<WidgetGameStageButton>(OrvelSettings::DefaultStyle());
    widget._databases = &databases;
    widget._gameStage = &gameStage;
    widget._gameMode = databases.GameModeDB().GetGameModeConfig(gameStage.GameModeID);
    widget._isUnlocked = isUnlocked;
    std::string title =
        FormatText("{0}. {1}", {gameStage.Index + 1, canvas.LocalizationManager()->GetString(gameStage.TitleId())});
    if (isUnlocked) {
        int64_t defence = RoundToWhole(double(gameStage.FishPowerBoost)),
                bonus = RoundToWhole(double((gameStage.FishValueMult - 1) * 100));
        std::string more = defence > 0 ? FormatText("+{0}{1}", {defence, InlineSprites::Shield}) : "",
                    worth = bonus > 0 ? FormatText("+{0}%{1}", {bonus, InlineSprites::Coin}) : "";
        title = FormatText("{0}\n<size=-4>{1}  {2}</size>", {title, more, worth});
    }
    widget._locationButton = &widget.Add(WidgetLocationButton::Create(gameStage, std::move(title)));
    widget._locationButton->AddCallback([&gameStage, onSelected = std::move(onSelected)] {
        if (onSelected) onSelected(gameStage);
    });
    if (!isUnlocked) widget.AddLock();
    return widget;
}

void WidgetGameStageButton::AddLock() {
    _locationButton->SetInteractableRecursive(false);
    auto &lock = OrvelIcon::Create("Icons/iconLockPrefab"), &level = OrvelIcon::Create("Icons/iconPlayerLevelPrefab");
    lock.SetAlignment(OrvelAlign::Right).SetConstraint(OrvelConstraint::Square).SetSize(Fixed(4));
    level.SetMargin(Fixed(-0.4f)).SetConstraint(OrvelConstraint::Square).SetSize(Fixed(4));
    level.Add(OrvelLabel::Create(PlayerLevelStyle, std::to_string(_gameStage->LevelRequired)));
    auto& row = Row(OrvelSpacer::Create(), lock, level);
    row.SetSize(Fluid(2));
    _locationButton->Add(OrvelPivot::Create({0, 0, -1}))
        .Add(Column(row, OrvelSpacer::Create(3)))
        .SetPadding({Fixed(-0.3f), Fixed(0), Fixed(0), Fixed(-0.5f)});
}

void WidgetGameStageButton::UpdateGameStageScore(const GameStageScore& score) {
    const FishFilterConfig* filter = _databases->FishFilterDB().GetConfig(_gameStage->FishFilterID);
    if (!_isUnlocked || !filter) return;
    const FishDatabase& fish = _databases->FishDB();
    auto line = [](const char* sprite, int count, int max) { return FormatText("{0}{1}/{2}", {sprite, count, max}); };
    std::vector<std::string> stats{
        line(InlineSprites::FishRegular, score.NormalCount, fish.GetMaxNormalCountForFishIDs(filter->FishIDs)),
        line(InlineSprites::FishSpecial, score.SpecialCount, fish.GetMaxSpecialCountForFishIDs(filter->FishIDs))};
    if (_gameMode && _gameMode->FishUpgrade)
        stats.push_back(line(InlineSprites::XPStar, score.UpgradeCount,
                             fish.GetMaxUpgradeCountForFishIDs(_databases->FishUpgradeDB(), filter->FishIDs)));
    _locationButton->SetLocationStats(stats);
}

void WidgetGameStageButton::UpdateGameStageStats(const GameStageStats& stats) {
    if (_isUnlocked) _locationButton->SetGameStageStats(stats.PlayerCount);
}

}
