// Reads boards for who is logged in.
#pragma once

#include "backend/ranking_api.h"
#include "engine/component.h"

namespace tidewake {

class RankingManager : public Component {
public:
    RankingManager& Setup(RankingAPI rankingAPI, std::shared_ptr<const Session> session);

    // A page of the board around the player, or the named players alone. A failure is logged, and a matter for the
    // asker alone.
    void GetLeaderboard(const std::string& leaderboardId, Answer<const RankEntries&> onSuccess, RequestFailed onError);
    void GetLeaderboardByUids(const std::string& leaderboardId, const std::vector<std::string>& uids,
                              Answer<const RankEntries&> onSuccess, RequestFailed onError);

private:
    RequestFailed Report(RequestFailed onError);

    std::optional<RankingAPI> _rankingAPI;
    std::shared_ptr<const Session> _session;
};

}
