#include "backend/ranking_api.h"

namespace tidewake {

std::string RankEntry::ToString() const {
    return "[RankEntry] Uid = " + Uid + ", Score = " + std::to_string(Score) +
           ", Position = " + std::to_string(Position);
}

void RankingAPI::GetLeaderboard(const Session& session, const std::string& leaderboardId,
                                Callback<const RankEntries&> onSuccess, RequestFailed onError) const {
    Send({.Path = "/leaderboards/{0}/{1}",
          .Ids = {leaderboardId, session.Uid},
          .Login = &session,
          .Expected = {200, 404}},
         onError, Reads<RankEntries>(onSuccess));
}

void RankingAPI::SearchLeaderboard(const Session& session, const std::string& leaderboardId,
                                   const std::vector<std::string>& uids, Callback<const RankEntries&> onSuccess,
                                   RequestFailed onError) const {
    Send({.Path = "/leaderboards/{0}/search/{1}",
          .Ids = {leaderboardId, uids},
          .Login = &session,
          .Expected = {200, 404}},
         onError, Reads<RankEntries>(onSuccess));
}

}
