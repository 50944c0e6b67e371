#include "economy/leaderboards/leaderboard_manager.h"

#include "accounts_services/friends/social_manager.h"
#include "app/session/client_context.h"
#include "app/session/game_context.h"
#include "backend/ranking_manager.h"
#include "engine/scene.h"
#include "gamedata/game_parameters.h"

namespace tidewake {

std::string LeaderboardHelper::IdOf(const GameContext& game, const std::string& name) {
    return LeaderboardID::Of(game.ClientContext().Realm(), game.GameParameters().GameStageConfig.GameModeID, name);
}

LeaderboardManager& LeaderboardManager::Setup(std::string currentUserUID, RankingManager& rankingManager,
                                              SocialManager& socialManager) {
    _currentUserUID = std::move(currentUserUID);
    _rankingManager = rankingManager;
    _socialManager = socialManager;
    return *this;
}

LeaderboardRef LeaderboardManager::GetCachedLeaderboard(const LeaderboardHandle& handle) {
    LeaderboardRef& cached = _leaderboardsCache[handle];
    if (!cached) cached = std::make_shared<Leaderboard>(Leaderboard{.Handle = handle});
    return cached;
}

bool LeaderboardManager::IsLeaderboardExpired(const Leaderboard& leaderboard) const {
    constexpr double RefreshBuffer = 30; // a downloaded board counts as current for this many seconds of real time
    return !leaderboard.LastUpdateTimestamp || Scene().Time().Real >= leaderboard.LastUpdateTimestamp + RefreshBuffer;
}

void LeaderboardManager::DownloadLeaderboard(const LeaderboardHandle& handle, bool forceRefresh) {
    if (!forceRefresh && !IsLeaderboardExpired(*GetCachedLeaderboard(handle)))
        return _events.LeaderboardRefreshedEvent.Raise(handle);
    if (!_rankingManager.Live() || !_socialManager.Live()) return;
    Callback<const RankEntries&> onSuccess{
        *this, [this, handle](const RankEntries& entries) { OnLeaderboardDownloaded(handle, entries); }};
    RequestFailed onError{
        *this, [this, handle](const BackendRequest&) { _events.LeaderboardRefreshFailedEvent.Raise(handle); }};
    if (handle.Scope == LeaderboardScope::Global) return _rankingManager->GetLeaderboard(handle.ID, onSuccess, onError);
    std::vector<std::string> uids;
    for (const Friend& known : _socialManager->GetFriends()) uids.push_back(known.Uid);
    uids.push_back(_currentUserUID);
    _rankingManager->GetLeaderboardByUids(handle.ID, uids, onSuccess, onError);
}

// On the friends board, positions are recalculated, because the server sends the positions among all players.
void LeaderboardManager::OnLeaderboardDownloaded(const LeaderboardHandle& handle, const RankEntries& entries) {
    Leaderboard board{
        .Handle = handle, .NbTotalEntries = entries.NbTotalEntries, .LastUpdateTimestamp = Scene().Time().Real};
    std::vector<std::string> uids;
    for (const RankEntry& entry : entries.Entries) {
        uids.push_back(entry.Uid);
        board.Entries.push_back({entry.Uid, entry.Position, entry.Score, entry.Uid == _currentUserUID});
    }
    if (handle.Scope == LeaderboardScope::Friends) {
        std::ranges::stable_sort(board.Entries, std::greater(), &LeaderboardEntry::Score);
        for (size_t i = 0; i < board.Entries.size(); ++i) board.Entries[i].Position = int(i) + 1;
    }
    if (_socialManager.Live()) _socialManager->GetPublicUsers(uids); // their names arrive later
    StoreLeaderboard(std::move(board));
}

void LeaderboardManager::StoreLeaderboard(Leaderboard leaderboard) {
    LeaderboardHandle handle = leaderboard.Handle;
    _leaderboardsCache[handle] = std::make_shared<Leaderboard>(std::move(leaderboard));
    _events.LeaderboardRefreshedEvent.Raise(handle);
}

void LeaderboardManager::OnLeaderboardRefreshRequested(const std::string& leaderboardId) {
    DownloadLeaderboard({leaderboardId, LeaderboardScope::Global}, false);
    DownloadLeaderboard({leaderboardId, LeaderboardScope::Friends}, false);
}

}
