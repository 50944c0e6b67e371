#include "backend/ranking_manager.h"

namespace tidewake {

RankingManager& RankingManager::Setup(RankingAPI rankingAPI, std::shared_ptr<const Session> session) {
    _rankingAPI.emplace(std::move(rankingAPI));
    _session = std::move(session);
    return *this;
}

RequestFailed RankingManager::Report(RequestFailed onError) {
    return {*this, [this, onError](const BackendRequest& br) {
                _rankingAPI->LogFailure(br);
                onError(br);
            }};
}

void RankingManager::GetLeaderboard(const std::string& leaderboardId, Callback<const RankEntries&> onSuccess,
                                    RequestFailed onError) {
    _rankingAPI->GetLeaderboard(*_session, leaderboardId, std::move(onSuccess), Report(std::move(onError)));
}

void RankingManager::GetLeaderboardByUids(const std::string& leaderboardId, const std::vector<std::string>& uids,
                                          Callback<const RankEntries&> onSuccess, RequestFailed onError) {
    _rankingAPI->SearchLeaderboard(*_session, leaderboardId, uids, std::move(onSuccess), Report(std::move(onError)));
}

}
