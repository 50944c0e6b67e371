// Leaderboards, from the scores that the rooms have stored.

#include "backend/ranking_api.h"
#include "server/rest/routes.h"

namespace tidewake::server {

namespace {

// Returns the first entries of a leaderboard, and the entries of these players. Equal scores are ordered by player id,
// so that each player has a place of their own. As many scores may be equal, each count continues from the previous
// player instead of starting over.
ServerAnswer Board(Store& store, const std::string& id, const std::vector<std::string>& uids, int first) {
    RankEntries board;
    auto& entries = board.Entries;
    board.NbTotalEntries =
        int(store.Select("SELECT SUM(players) FROM score_counts WHERE board = ?", {id})[0].Number(0));
    if (!board.NbTotalEntries) return Status(404);
    for (const Row& row :
         store.Select("SELECT uid, score FROM scores WHERE board = ? ORDER BY score DESC, uid LIMIT ?", {id, first}))
        entries.push_back({row.Text(0), int(row.Number(1)), int(entries.size()) + 1});
    std::map<int, std::set<std::string>, std::greater<>> others; // by score
    for (const std::string& uid : uids)
        for (const Row& row : store.Select("SELECT score FROM scores WHERE board = ? AND uid = ?", {id, uid}))
            if (std::ranges::find(entries, uid, &RankEntry::Uid) == entries.end())
                others[int(row.Number(0))].insert(uid);
    int64_t better = 0, counted = INT64_MAX; // number of players with a score above "counted"
    for (auto& [score, equals] : others) {
        better += store
                      .Select("SELECT TOTAL(players) FROM score_counts WHERE board = ? AND score > ? AND score <= ?",
                              {id, score, std::exchange(counted, score)})[0]
                      .Number(0);
        int64_t place = better;
        std::string last;
        for (const std::string& uid : equals) {
            place += store
                         .Select("SELECT COUNT(*) FROM scores WHERE board = ? AND score = ? AND uid > ? AND uid <= ?",
                                 {id, score, last, uid})[0]
                         .Number(0);
            entries.push_back({last = uid, score, int(place)});
        }
    }
    return Json(board);
}

}

void AddLeaderboards(Router& router, Backend& backend) {
    Store& store = backend.Data;

    router.Add("GET", "/ranking/leaderboards/*/search/*", Access::Player,
               [&store](const Call& call) { return Board(store, call.Ids[0], call.List(1), 0); });
    router.Add("GET", "/ranking/leaderboards/*/*", Access::Player, [&store, &rules = backend.Rules](const Call& call) {
        return Board(store, call.Ids[0], {call.Uid}, rules.BoardNames);
    });
}

}
