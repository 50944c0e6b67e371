// A leaderboard: players ranked by score, either all of them or only the player and their friends.
#pragma once

#include "model/leaderboard_id.h"

namespace tidewake {

class GameContext;

enum class LeaderboardScope : uint8_t { Global, Friends };

struct LeaderboardHandle {
    std::string ID;
    LeaderboardScope Scope = LeaderboardScope::Global;
    auto operator<=>(const LeaderboardHandle&) const = default;
};

struct LeaderboardEntry {
    std::string UserID;
    int Position = 0; // 1 for the best player
    int Score = 0;
    bool IsCurrentUser = false;
};

struct Leaderboard {
    LeaderboardHandle Handle;
    int NbTotalEntries = -1;               // includes entries that aren't in Entries; -1 if never downloaded
    double LastUpdateTimestamp = 0;        // as in FrameTime::Real, in seconds; 0 if never updated
    std::vector<LeaderboardEntry> Entries; // best first; some positions may be missing

    const LeaderboardEntry* Me() const { // null if the player isn't on the board
        for (const LeaderboardEntry& entry : Entries)
            if (entry.IsCurrentUser) return &entry;
        return nullptr;
    }
    std::string GetBestPositionUserID() const { return Entries.empty() ? "" : Entries.front().UserID; }
};

// Never modified: an update replaces the whole board.
using LeaderboardRef = std::shared_ptr<const Leaderboard>;

struct LeaderboardHelper {
    static std::string GetFisherScoreLeaderboardID(const GameContext& game) {
        return IdOf(game, LeaderboardID::FISHER_SCORE);
    }
    static std::string GetFishLeaderboardID(const GameContext& game, const std::string& fishID) {
        return IdOf(game, fishID); // scores on this board are fish sizes, see FishUtil::FishScaleIntToFloat
    }

private:
    static std::string IdOf(const GameContext& game, const std::string& name);
};

}
