// Boards as screens: a list that fills in as they arrive, the fisher score of everybody and of friends, and the largest
// fish of one species.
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
    // The paper is what lies behind the list; a print needs a high one.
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
    OrvelLabel* _loadingLabel = nullptr; // also says that there is nothing, or that it did not come
};

class WidgetLeaderboardEntry : public OrvelWidget {
public:
    static WidgetLeaderboardEntry& Create(GameMenuContext& context, const LeaderboardEntry& entry,
                                          const ScoreFormatter& scoreFormatter);

private:
    void Show(const User& user); // again when the player's name arrives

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
