// Leaderboards, from the scores that the rooms have stored.

#include "backend/ranking_api.h"
#include "server/rest/routes.h"

namespace tidewake::server {

namespace {

// Returns the first entries of a leaderboard and, if they aren't among these, the entries of the players in uids. Equal
// scores are ordered by player id, so that each player has a rank of their own. To compute a rank, counting all better
// players one by one would take long. So the database has the number of players for each thousand points and for each
// score. Only players with the same score are counted one by one. To save time, this count stops at a thousand, and the
// rank is then only approximate.
ServerAnswer Board(Store& store, const std::string& id, const std::vector<std::string>& uids, int first) {
    RankEntries board;
    auto& entries = board.Entries;
    board.NbTotalEntries =
        int(store.Select("SELECT SUM(players) FROM score_thousands WHERE board = ?", {id})[0].Number(0));
    if (!board.NbTotalEntries) return Status(404);
    for (const Row& row :
         store.Select("SELECT uid, score FROM scores WHERE board = ? ORDER BY score DESC, uid LIMIT ?", {id, first}))
        entries.push_back({row.Text(0), int(row.Number(1)), int(entries.size()) + 1});
    std::map<int, std::set<std::string>, std::greater<>> others; // by score
    for (const std::string& uid : uids)
        for (const Row& row : store.Select("SELECT score FROM scores WHERE board = ? AND uid = ?", {id, uid}))
            if (std::ranges::find(entries, uid, &RankEntry::Uid) == entries.end())
                others[int(row.Number(0))].insert(uid);
    // The loop goes from the highest score to the lowest. "better" is the number of players whose score / 1000 is above
    // "counted", which is the score / 1000 of the previous step.
    int64_t better = 0, counted = INT64_MAX;
    for (auto& [score, equals] : others) {
        int thousand = score / 1000;
        better += store
                      .Select("SELECT TOTAL(players) FROM score_thousands WHERE board = ? AND thousand > ? AND "
                              "thousand <= ?",
                              {id, thousand, std::exchange(counted, thousand)})[0]
                      .Number(0);
        int64_t place =
            better + store
                         .Select("SELECT TOTAL(players) FROM score_counts WHERE board = ? AND score > ? AND score < ?",
                                 {id, score, (thousand + 1) * 1000})[0]
                         .Number(0);
        std::string last;
        for (const std::string& uid : equals) {
            place += store
                         .Select("SELECT COUNT(*) FROM (SELECT 1 FROM scores WHERE board = ? AND score = ? AND uid > ? "
                                 "AND uid <= ? LIMIT 1000)",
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
