#include "economy/leaderboards/fisher_score_widgets.h"

#include "app/session/game_context.h"
#include "app/shell/backend_context.h"
#include "common/text_format.h"
#include "economy/leaderboards/leaderboard_manager.h"
#include "economy/leaderboards/leaderboard_menus.h"
#include "gamedata/game_databases.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_avatar_icon.h"

namespace tidewake {

namespace {

using State = OrvelWidgetState;

const StyleRef ButtonStyle = OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const State&) {
    data.ButtonBackgroundRendererDescriptor = Slice9("Slice9/Slice9DarkWithBorderPrefab");
    data.PressedBackgroundRendererDescriptor = Slice9("Slice9/Slice9DarkPrefab");
});
const StyleRef FishScoreStyle = MenuStyles::Text(
    {.Font = OrvelSettings::FontSmallLabel, .Alignment = OrvelAlign::Right, .Margin = {Fixed(0.25f), Fixed(0.1f)}});
const StyleRef BackgroundStyle =
    MenuStyles::Box({.Background = Slice9(OrvelSettings::Slice9Panel), .Padding = OrvelSpacingInfo(Fixed(0.75f))});
const StyleRef ParagraphStyle =
    MenuStyles::Text({.Font = OrvelSettings::FontMediumParagraph, .Color = OrvelSettings::ParagraphColor});
const StyleRef LoadingStyle = OrvelStyle::On(ParagraphStyle, [](OrvelStyleData& data, const State&) {
    data.BackgroundRendererDescriptor = Slice9(OrvelSettings::Slice9PanelInsert);
});
const StyleRef GlobalStyle = MenuStyles::Box({.Background = Slice9(OrvelSettings::Slice9Background),
                                              .Padding = {Fixed(0.5f), Fixed(0.1f)},
                                              .Margin = {Fixed(0.25f), Fixed(0), Fixed(0), Fixed(0)}});

}

WidgetPlayerFisherScore& WidgetPlayerFisherScore::Create(GameMenuContext& context) {
    auto& widget = OrvelUtil::Create<WidgetPlayerFisherScore>(OrvelSettings::DefaultStyle());
    widget._context = &context;
    widget._board = {LeaderboardHelper::GetFisherScoreLeaderboardID(context.Game()), LeaderboardScope::Global};
    auto& button = widget.Add(OrvelButton::Create(ButtonStyle));
    button.AddCallback([&context] { LeaderboardFishScoreView::Show(context); });
    auto& icon = OrvelIcon::Create("Icons/iconFisherScorePrefab");
    widget._fishScoreLabel = &OrvelLabel::Create(FishScoreStyle, "");
    button.Add(Row(icon, *widget._fishScoreLabel));
    icon.SetSize(Fixed(1.25f));
    widget.RefreshScore();
    LeaderboardManager& boards = context.Game().LeaderboardManager();
    boards.Events().LeaderboardRefreshedEvent.Join(widget, [&widget](const LeaderboardHandle& handle) {
        if (handle == widget._board) widget.RefreshScore();
    });
    for (LeaderboardScope scope : {LeaderboardScope::Global, LeaderboardScope::Friends})
        boards.DownloadLeaderboard({widget._board.ID, scope}, false);
    return widget;
}

void WidgetPlayerFisherScore::RefreshScore() {
    LeaderboardRef board = _context->Game().LeaderboardManager().GetCachedLeaderboard(_board);
    if (board->NbTotalEntries < 0) return; // not downloaded yet
    _fishScoreLabel->SetText(std::to_string(board->Me() ? board->Me()->Score : 0));
}

WidgetBestFishRanking& WidgetBestFishRanking::Create(GameMenuContext& context, const FishConfig& fishConfig,
                                                     const FishBookEntryProfile& bestFish) {
    auto& widget = OrvelUtil::Create<WidgetBestFishRanking>(BackgroundStyle);
    widget._context = &context;
    std::string board = LeaderboardHelper::GetFishLeaderboardID(context.Game(), fishConfig.Id);
    widget._friends.Board = {board, LeaderboardScope::Friends};
    widget._global.Board = {board, LeaderboardScope::Global};
    widget.BestLength =
        &OrvelLabel::Create(ParagraphStyle, UnitUtil::GetFormattedLength(fishConfig.GetLengthMeters(bestFish.Scale)));
    widget.Add(Row(Column(OrvelLabel::Create("BEST"), *widget.BestLength),
                   widget.CreatePlace(widget._friends, "FRIENDS"), widget.CreatePlace(widget._global, "GLOBAL")));
    LeaderboardManager& boards = context.Game().LeaderboardManager();
    boards.Events().LeaderboardRefreshedEvent.Join(widget, &WidgetBestFishRanking::OnLeaderboardRefreshed);
    for (Place* place : {&widget._friends, &widget._global}) {
        place->Button->AddCallback([&context, &fishConfig, scope = place->Board.Scope] {
            LeaderboardBestFishView::Show(context, fishConfig, scope);
        });
        bool isKnown = boards.GetCachedLeaderboard(place->Board)->NbTotalEntries >= 0;
        if (isKnown) widget.OnLeaderboardRefreshed(place->Board);
    }
    return widget;
}

void WidgetBestFishRanking::IgnoreTouches(float seconds) {
    for (Place* place : {&_friends, &_global}) place->Button->IgnoreTouches(seconds);
}

OrvelWidget& WidgetBestFishRanking::CreatePlace(Place& place, const char* caption) {
    auto& cell = OrvelSpacer::Create();
    cell.SetMargin(Fixed(0.2f), OrvelSize::Default());
    place.Loading = &cell.Add(OrvelLabel::Create(LoadingStyle, "..."));
    place.Button = &cell.Add(OrvelButton::Create());
    place.Button->SetPadding({Fixed(0.3f), Fixed(0.5f), Fixed(0.5f), Fixed(0.5f)}).SetVisible(false);
    place.Position = &OrvelLabel::Create(ParagraphStyle, "-");
    place.Position->SetSize(Fluid(2));
    GameContext& game = _context->Game();
    auto& avatar = WidgetAvatarIcon::Create(game.Databases().GearDB(), *game.Backend().CurrentUser());
    avatar.SetPadding(Fixed(0.2f));
    auto& row = OrvelLayout::Create(GlobalStyle, OrvelDirection::Horizontal);
    row.Add(*place.Position);
    row.Add(avatar);
    row.SetSize(Fluid(2)); // leaves a third of the height for the caption, to keep it readable on the catch screen
    place.Button->Add(Column(OrvelLabel::Create(caption), row));
    return cell;
}

void WidgetBestFishRanking::OnLeaderboardRefreshed(const LeaderboardHandle& handle) {
    for (Place* place : {&_friends, &_global}) {
        if (handle != place->Board) continue;
        place->Loading->SetVisible(false);
        place->Button->SetVisible(true);
        LeaderboardRef board = _context->Game().LeaderboardManager().GetCachedLeaderboard(handle);
        if (board->Me()) place->Position->SetText(std::to_string(board->Me()->Position) + ".");
    }
}

}
