// Reads leaderboards for the player who is logged in.
#pragma once

#include "backend/ranking_api.h"
#include "engine/component.h"

namespace tidewake {

class RankingManager : public Component {
public:
    RankingManager& Setup(RankingAPI rankingAPI, std::shared_ptr<const Session> session);

    // GetLeaderboard gets the top of the board and the player's own entry, GetLeaderboardByUids only the entries of
    // these players. Failures are logged, but show no alert: onError has to handle them.
    void GetLeaderboard(const std::string& leaderboardId, Callback<const RankEntries&> onSuccess,
                        RequestFailed onError);
    void GetLeaderboardByUids(const std::string& leaderboardId, const std::vector<std::string>& uids,
                              Callback<const RankEntries&> onSuccess, RequestFailed onError);

private:
    RequestFailed Report(RequestFailed onError);

    std::optional<RankingAPI> _rankingAPI;
    std::shared_ptr<const Session> _session;
};

}
