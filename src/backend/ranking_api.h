// Reads the backend's leaderboards.
#pragma once

#include "backend/backend_api.h"

namespace tidewake {

struct RankEntry {
    std::string Uid;
    int Score = 0;
    int Position = 0; // on the whole board; 1 for the best player

    void Fields(auto& field) {
        field("Uid", Uid);
        field("Score", Score);
        field("Position", Position);
    }
    std::string ToString() const;
};

struct RankEntries {
    std::vector<RankEntry> Entries; // best first
    int NbTotalEntries = 0;         // number of entries on the whole board

    void Fields(auto& field) {
        field("Entries", Entries);
        field("NbTotalEntries", NbTotalEntries);
    }
};

// A leaderboard that doesn't exist reads as empty.
class RankingAPI : public BackendAPI {
public:
    using BackendAPI::BackendAPI;
    std::string_view GetModuleName() const override { return "ranking"; }

    void GetLeaderboard(const Session& session, const std::string& leaderboardId,
                        Callback<const RankEntries&> onSuccess, RequestFailed onError) const;
    void SearchLeaderboard(const Session& session, const std::string& leaderboardId,
                           const std::vector<std::string>& uids, Callback<const RankEntries&> onSuccess,
                           RequestFailed onError) const;
};

}
