#include "economy/leaderboards/leaderboard_menus.h"

#include "accounts_services/friends/social_manager.h"
#include "app/session/game_context.h"
#include "app/session/inline_sprites.h"
#include "app/session/player_context.h"
#include "economy/leaderboards/leaderboard_manager.h"
#include "fishing/fish_book/player_fish_book.h"
#include "gamedata/fish_util.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/popups.h"
#include "hud/widgets/widget_avatar_icon.h"
#include "hud/widgets/widget_tab_button.h"
#include "rewards_inventory/fish_book/widget_fish_visual.h"
#include "ui/orvel_scroller.h"
#include "ui/orvel_tabber.h"
#include "ui/orvel_viewport.h"

namespace tidewake {

namespace {

constexpr float EntrySize = 4;

const StyleRef SmallTextStyle = MenuStyles::Paragraph(OrvelSettings::FontSmallParagraph);
const StyleRef DetailsStyle = OrvelStyle::On(SmallTextStyle, [](OrvelStyleData& data, const OrvelWidgetState&) {
    data.Padding = OrvelSpacingInfo(Fixed(0.3f), Fixed(0));
});
const StyleRef EntryStyle = MenuStyles::Box({.Background = Slice9("Slice9/Slice9LadderPositionPrefab")});
const StyleRef CurrentUserEntryStyle = MenuStyles::Box({.Background = Slice9(OrvelSettings::Slice9Background)});
const StyleRef PlayerLevelStyle = MenuStyles::Text(
    {.Font = OrvelSettings::FontSmallLabel, .Margin = OrvelSpacingInfo(Fixed(0.3f)), .Offset = Vec3{0, -0.05f, 0}});

}

WidgetLeaderboard& WidgetLeaderboard::Create(GameMenuContext& context, ScoreFormatter scoreFormatter,
                                             LeaderboardHandle board, const char* paper) {
    auto& widget = OrvelUtil::Create<WidgetLeaderboard>(OrvelSettings::DefaultStyle());
    widget._context = &context;
    widget._scoreFormatter = std::move(scoreFormatter);
    widget._board = std::move(board);
    widget._scroller =
        &widget.Add(OrvelViewport::Create(paper)).Add(OrvelScroller::Create(OrvelDirection::Vertical, 6));
    widget._entriesLayout = &widget._scroller->Add(OrvelLayout::Create(OrvelDirection::Vertical));
    widget._entriesLayout->_activeLayoutWarning = false;
    widget._loadingLabel = &widget.Add(OrvelLabel::Create(SmallTextStyle, "Loading..."));
    LeaderboardManager& manager = context.Game().LeaderboardManager();
    manager.Events().LeaderboardRefreshedEvent.Join(widget, [&widget](const LeaderboardHandle& handle) {
        if (handle == widget._board) widget.RefreshEntries();
    });
    manager.Events().LeaderboardRefreshFailedEvent.Join(widget, [&widget](const LeaderboardHandle& handle) {
        if (handle == widget._board && widget._entriesLayout->GetChilds().empty()) // otherwise keep the old rows
            widget._loadingLabel->SetText("txt_leaderboardRefreshFailed");
    });
    if (manager.GetCachedLeaderboard(widget._board)->NbTotalEntries >= 0) widget.RefreshEntries();
    return widget;
}

void WidgetLeaderboard::RefreshEntries() {
    LeaderboardRef board = _context->Game().LeaderboardManager().GetCachedLeaderboard(_board);
    // If the board is unchanged, keep the rows. Replacing them would interrupt the scrolling to the player's row.
    if (std::exchange(_shown, board) == board) return;
    // A long list opens at the player's row. A short one, such as that of a room with four players, opens at its top.
    constexpr size_t SHORT = 5;
    bool opensAtPlayer = board->Entries.size() > SHORT && _entriesLayout->GetChilds().empty();
    _entriesLayout->Clear();
    int rows = 0, last = 0;
    for (const LeaderboardEntry& entry : board->Entries) {
        if (last && entry.Position != last + 1) {
            _entriesLayout->Add(OrvelLabel::Create(SmallTextStyle, "...")).SetSize(Fixed(2));
            ++rows;
        }
        auto& row = _entriesLayout->Add(WidgetLeaderboardEntry::Create(*_context, entry, _scoreFormatter));
        row.SetPadding(Fixed(0.2f)).SetMargin(Fixed(0.2f)).SetSize(Fixed(EntrySize));
        if (opensAtPlayer && entry.IsCurrentUser)
            _scroller->ScrollToOverTime(row, OrvelScrollerScrollBehavior::InView, 0);
        ++rows;
        last = entry.Position;
    }
    _entriesLayout->SetSize(Fixed(std::max(EntrySize, EntrySize * float(rows))));
    _loadingLabel->SetText(rows ? "" : "txt_leaderboardNoScore");
}

WidgetLeaderboardEntry& WidgetLeaderboardEntry::Create(GameMenuContext& context, const LeaderboardEntry& entry,
                                                       const ScoreFormatter& scoreFormatter) {
    auto& widget = OrvelUtil::Create<WidgetLeaderboardEntry>(entry.IsCurrentUser ? CurrentUserEntryStyle : EntryStyle);
    widget._context = &context;
    widget._entry = entry;
    widget._score = scoreFormatter(entry.Score);
    SocialManager& social = context.Game().SocialManager();
    User unknown;
    unknown.Uid = entry.UserID;
    auto user = social.GetPublicUser(entry.UserID);
    widget.Show(user ? *user : unknown);
    social.Events().UsersReceivedEvent.Join(widget, [&widget](const Users& users) {
        for (auto& user : users)
            if (user->Uid == widget._entry.UserID) return widget.Show(*user);
    });
    return widget;
}

void WidgetLeaderboardEntry::Show(const User& user) {
    GameContext& game = _context->Game();
    auto text = [](auto shown, OrvelAlign alignment, float weight) -> OrvelLabel& {
        auto& label = OrvelLabel::Create(DetailsStyle, std::move(shown));
        label.SetWordWrapping(false);
        label.SetAlignment(alignment).SetMargin(Fixed(0.5f), OrvelSize::Default()).SetSize(Fluid(weight));
        return label;
    };
    auto& level = OrvelIcon::Create("Icons/iconPlayerLevelPrefab");
    level.SetConstraint(OrvelConstraint::Square);
    level.Add(OrvelLabel::Create(PlayerLevelStyle, user.HasInfo()
                                                       ? std::to_string(game.Databases().PlayerLevelDB().GetLevel(
                                                             game.GameParameters().GameStageConfig.GameModeID, user.XP))
                                                       : "?"));
    auto& avatar = WidgetAvatarIcon::Create(game.Databases().GearDB(), user);
    avatar.SetMargin(Fixed(0.4f));
    Typed typed{user.PlayerName.empty() ? user.Uid : user.PlayerName};
    auto& name = text(typed, OrvelAlign::Left, 3);
    if (_entry.IsCurrentUser) name.SetText("<b>{0}</b>", {typed});
    Clear();
    Add(Row(text(std::to_string(_entry.Position) + ".", OrvelAlign::Left, 1.25f), level,
            OrvelSpacer::Create(Fixed(0.25f)), avatar, name, text(_score, OrvelAlign::Right, 3)))
        .SetPadding(Fixed(0.2f));
}

void LeaderboardFishScoreView::Show(GameMenuContext& context) {
    auto& view = OrvelView::Create<LeaderboardFishScoreView>(context.Canvas());
    auto& popup = WidgetPopup::CreateClosable(view, "txt_fisherScoreLeaderboardTitle", WidgetPopup::POPUP_SIZE_BIG);
    auto& description = OrvelLabel::Create(SmallTextStyle, "txt_fisherScoreLeaderboardDescription");
    description.SetSize(Fixed(5));
    auto& help = description.Add(OrvelButton::Create(OrvelSettings::TransparentStyle()));
    help.SetConstraint(OrvelConstraint::Square).SetAlignment(OrvelAlign::BottomRight);
    help.SetMargin({Fixed(2.5f), Fixed(0), Fixed(2.5f), Fixed(0)});
    help.Add(OrvelIcon::Create("Icons/iconHelpPrefab")).SetMargin(Fluid(0.1f));
    help.AddCallback([&context] {
        MessagePopup::Show(context.Canvas(), "txt_fisherScoreExplainedTitle", "txt_fisherScoreExplainedShortMessage");
    });
    auto& tabs = OrvelTabber::Create(OrvelSettings::DefaultStyle(), Fixed(MenuConstants::ButtonHeight));
    LeaderboardManager& manager = context.Game().LeaderboardManager();
    std::string id = LeaderboardHelper::GetFisherScoreLeaderboardID(context.Game());
    for (auto [tab, caption, scope] :
         {std::tuple{"global", "txt_fisherScoreLeaderboardGlobal", LeaderboardScope::Global},
          {"friends", "txt_fisherScoreLeaderboardFriends", LeaderboardScope::Friends}})
        tabs.AddTab(tab, WidgetTabButton::Create(nullptr, caption, "", MenuStyles::TextTab()),
                    &WidgetLeaderboard::Create(
                        context, [](int score) { return std::to_string(score); }, {id, scope}, MenuStyles::ShortList));
    popup.Add(Column(description, tabs));
    context.Canvas().Push(view);
    for (LeaderboardScope scope : {LeaderboardScope::Global, LeaderboardScope::Friends})
        manager.DownloadLeaderboard({id, scope}, false);
}

void LeaderboardBestFishView::Show(GameMenuContext& context, const FishConfig& fish, LeaderboardScope scope) {
    auto& view = OrvelView::Create<LeaderboardBestFishView>(context.Canvas());
    auto& popup = WidgetPopup::CreateClosable(view, fish.TitleId(), WidgetPopup::POPUP_SIZE_BIG);
    bool isCaught = context.Game().Player().FishBook().GetByHashedId(fish.HashedId()).Scale > 0;
    auto& picture = WidgetFishVisual::Create(fish, isCaught, context.Game().GameParameters().GameStageConfig);
    auto& subtitle =
        OrvelLabel::Create(SmallTextStyle, scope == LeaderboardScope::Friends ? "txt_leaderboardFriendsTitle"
                                                                              : "txt_leaderboardGlobalTitle");
    subtitle.SetSize(Fixed(2));
    LeaderboardHandle handle{LeaderboardHelper::GetFishLeaderboardID(context.Game(), fish.Id), scope};
    auto& list = WidgetLeaderboard::Create(
        context,
        [&fish](int score) {
            float scale = FishUtil::FishScaleIntToFloat(score);
            return FormatText("{0} <size=+5>{1}</size>",
                              {UnitUtil::GetFormattedLength(fish.GetLengthMeters(scale)),
                               InlineSprites::FromRating(FishUtil::ComputeRatingFromFactor(scale))});
        },
        handle, MenuStyles::ShortList);
    list.SetSize(Fluid(3));
    popup.Add(Column(picture, subtitle, list));
    context.Canvas().Push(view);
    context.Game().LeaderboardManager().DownloadLeaderboard(handle, false);
}

}
