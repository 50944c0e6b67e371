// Leaderboard screens: the fisher scores of all players or of friends, and the largest fish of one species. Their lists
// open at once and fill in when the data arrives.
#pragma once

#include "economy/leaderboards/leaderboard.h"
#include "gamedata/fish_database.h"
#include "ui/orvel_label.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;
class OrvelScroller;
struct User;

using ScoreFormatter = std::function<std::string(int)>;

class WidgetLeaderboard : public OrvelWidget {
public:
    // paper is the background of the list. If it contains a drawing, as MenuStyles::ShortList does, the widget must be
    // tall enough for the drawing.
    static WidgetLeaderboard& Create(GameMenuContext& context, ScoreFormatter scoreFormatter, LeaderboardHandle board,
                                     const char* paper = OrvelSettings::Slice9Viewport);

private:
    void RefreshEntries();

    GameMenuContext* _context = nullptr;
    ScoreFormatter _scoreFormatter;
    LeaderboardHandle _board;
    LeaderboardRef _shown;
    OrvelScroller* _scroller = nullptr;
    OrvelLayout* _entriesLayout = nullptr;
    OrvelLabel* _loadingLabel = nullptr; // also shows that the board is empty or couldn't be downloaded
};

class WidgetLeaderboardEntry : public OrvelWidget {
public:
    static WidgetLeaderboardEntry& Create(GameMenuContext& context, const LeaderboardEntry& entry,
                                          const ScoreFormatter& scoreFormatter);

private:
    void Show(const User& user); // called again when the user's profile arrives

    GameMenuContext* _context = nullptr;
    LeaderboardEntry _entry;
    std::string _score;
};

class LeaderboardFishScoreView : public OrvelView {
public:
    static void Show(GameMenuContext& context);
};

class LeaderboardBestFishView : public OrvelView {
public:
    static void Show(GameMenuContext& context, const FishConfig& fish, LeaderboardScope scope);
};

}
