// Buttons that open a leaderboard: the one in the HUD shows the player's fisher score, and those for a species show the
// rank of the player's largest fish.
#pragma once

#include "economy/leaderboards/leaderboard.h"
#include "gamedata/fish_database.h"
#include "model/wire_records.h"
#include "ui/orvel_button.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_layout.h"

namespace tidewake {

class GameMenuContext;

class WidgetPlayerFisherScore : public OrvelWidget {
public:
    static WidgetPlayerFisherScore& Create(GameMenuContext& context);

private:
    void RefreshScore();

    GameMenuContext* _context = nullptr;
    LeaderboardHandle _board;
    OrvelLabel* _fishScoreLabel = nullptr;
};

class WidgetBestFishRanking : public OrvelWidget {
public:
    static WidgetBestFishRanking& Create(GameMenuContext& context, const FishConfig& fishConfig,
                                         const FishBookEntryProfile& bestFish);
    void IgnoreTouches(float seconds);

    OrvelLabel* BestLength = nullptr; // the length of the player's largest fish

private:
    struct Place {
        LeaderboardHandle Board;
        OrvelLabel *Loading = nullptr, *Position = nullptr;
        OrvelButton* Button = nullptr; // opens the leaderboard; hidden until the leaderboard has been downloaded
    };
    OrvelWidget& CreatePlace(Place& place, const char* caption);
    void OnLeaderboardRefreshed(const LeaderboardHandle& handle);

    GameMenuContext* _context = nullptr;
    Place _friends, _global;
};

}
