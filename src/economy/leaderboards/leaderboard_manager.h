// The boards that this session has seen. Screens open with what is known and fill in when a newer board comes.
#pragma once

#include "economy/leaderboards/leaderboard.h"
#include "engine/component.h"
#include "engine/event.h"

#include <map>

namespace tidewake {

class RankingManager;
class SocialManager;
struct RankEntries;

struct LeaderboardEvents {
    Event<const LeaderboardHandle&> LeaderboardRefreshedEvent, LeaderboardRefreshFailedEvent;
};

class LeaderboardManager : public Component {
public:
    LeaderboardManager& Setup(std::string currentUserUID, RankingManager& rankingManager, SocialManager& socialManager);
    LeaderboardEvents& Events() { return _events; }

    LeaderboardRef GetCachedLeaderboard(const LeaderboardHandle& handle);         // an empty one at first
    void DownloadLeaderboard(const LeaderboardHandle& handle, bool forceRefresh); // a fresh one is told at once
    void StoreLeaderboard(Leaderboard leaderboard);
    bool IsLeaderboardExpired(const Leaderboard& leaderboard) const;
    void OnLeaderboardRefreshRequested(const std::string& leaderboardId); // the server says that it has changed

private:
    void OnLeaderboardDownloaded(const LeaderboardHandle& handle, const RankEntries& entries);

    LeaderboardEvents _events;
    Weak<RankingManager> _rankingManager; // of the login, which may end before the session
    Weak<SocialManager> _socialManager;
    std::string _currentUserUID;
    std::map<LeaderboardHandle, LeaderboardRef> _leaderboardsCache;
};

}
