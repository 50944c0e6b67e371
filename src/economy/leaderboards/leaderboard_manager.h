// Caches the leaderboards of this session. Screens open with the cached board and update when a newer one arrives.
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

    // Never null: before the first download, returns a board without entries.
    LeaderboardRef GetCachedLeaderboard(const LeaderboardHandle& handle);
    // Without forceRefresh, a board that was updated a moment ago isn't downloaded again. Instead,
    // LeaderboardRefreshedEvent is raised at once.
    void DownloadLeaderboard(const LeaderboardHandle& handle, bool forceRefresh);
    void StoreLeaderboard(Leaderboard leaderboard);
    bool IsLeaderboardExpired(const Leaderboard& leaderboard) const;
    void OnLeaderboardRefreshRequested(const std::string& leaderboardId); // called when the server reports a change

private:
    void OnLeaderboardDownloaded(const LeaderboardHandle& handle, const RankEntries& entries);

    LeaderboardEvents _events;
    // Both managers belong to BackendContext, which may be destroyed before this object.
    Weak<RankingManager> _rankingManager;
    Weak<SocialManager> _socialManager;
    std::string _currentUserUID;
    std::map<LeaderboardHandle, LeaderboardRef> _leaderboardsCache;
};

}
