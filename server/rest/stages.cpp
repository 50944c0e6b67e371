// Open stages, boards, the inbox, invitations, reports and feedback.

#include "backend/mailbox_api.h"
#include "backend/ranking_api.h"
#include "backend/vrask_api.h"
#include "common/hashing.h"
#include "common/localization.h"
#include "engine/device/files.h"
#include "gamedata/fish_util.h"
#include "model/wire_records.h"
#include "server/rest/allowance.h"
#include "server/rest/routes.h"

namespace tidewake::server {

namespace {

GameStageScore ScoreOf(const GameDatabases& tables, const GameStageConfig& stage,
                       const std::map<uint16_t, FishBookEntryProfile>& book) {
    GameStageScore score{stage.Id};
    const FishFilterConfig* filter = tables.FishFilterDB().GetConfig(stage.FishFilterID);
    if (!filter) return score;
    for (const FishConfig* fish : tables.FishDB().GetConfigsForFishIDs(filter->FishIDs)) {
        auto caught = book.find(fish->HashedId());
        if (caught == book.end() || caught->second.Scale <= 0) continue;
        score.FisherScore += FishUtil::GetFisherScore(caught->second.Scale);
        score.UpgradeCount += caught->second.Level;
        ++(fish->SpecialFish() ? score.SpecialCount : score.NormalCount);
    }
    return score;
}
}

void AddStages(Router& router, Backend& backend) {
    Store& store = backend.Data;

    // Stages and results on them are open to everybody.
    router.Add("GET", "/vrask/gamestages/active/*", Access::Anybody, [&backend](const Call& call) {
        GameStageResponse response;
        for (const GameStageConfig& stage : backend.Tables.GameStageDB().GetGameStageConfigs())
            response.GameStages.push_back(
                {stage.Id, stage.TimeStart, stage.TimeEnd, backend.Rooms.IsOpenTo(call.Ids[0], stage)});
        return Json(response);
    });
    router.Add("GET", "/vrask/score/gamestages/*", Access::Anybody, [&backend](const Call& call) {
        GameStageScoreResponse response;
        std::map<uint16_t, FishBookEntryProfile> book;
        for (const Row& row :
             backend.Data.Select("SELECT species, scale, level FROM fish_book WHERE uid = ?", {call.Ids[0]})) {
            auto species = uint16_t(row.Number(0));
            book[species] = {species, FishUtil::FishScaleIntToFloat(int(row.Number(1))), 0, int(row.Number(2))};
        }
        for (const GameStageConfig& stage : backend.Tables.GameStageDB().GetGameStageConfigs())
            response.Scores.push_back(ScoreOf(backend.Tables, stage, book));
        return Json(response);
    });

    router.Add("GET", "/vrask/invite/*", Access::Player, [&backend](const Call& call) {
        auto place = backend.Rooms.PlaceOf(call.Uid);
        auto host = FindUser(backend.Data, call.Uid);
        if (!place || !host || !AreFriends(backend.Data, call.Uid, call.Ids[0])) return Status(404);
        SendPushMessage(backend.Data, call.Uid, call.Ids[0],
                        {{{InvitationKey::JoinRoom, call.Uid}, // wherever the host is by then
                          {InvitationKey::Sender, host->PlayerName},
                          {InvitationKey::GameStageID, place->Stage}}});
        return Status(200);
    });
    auto reports = std::make_shared<Allowance>(20, 86400);
    router.Add("GET", "/vrask/report/*/*", Access::Player, [=, &store](const Call& call) {
        if (!FindUser(store, call.Ids[0])) return Status(404);
        if (!reports->Take(call.Uid)) return Status(429);
        store.Change(
            "INSERT INTO reports (uid, reporter, reason, time) VALUES (?, ?, ?, ?)",
            {call.Ids[0], call.Uid, std::strtoll(call.Ids[1].c_str(), nullptr, 10), DateTime::UtcNow().UnixSeconds()});
        return Status(200);
    });
    // A picture in the database would hold up the rooms, and make a giant of its daily copies: it lies in a file.
    auto pictureOf = [&backend](int64_t time, const std::string& uid) {
        return backend.Folder + "/feedback/" + std::to_string(time) + "-" + uid + ".jpg";
    };
    auto feedback = std::make_shared<Allowance>(5, 86400);
    router.AddLarge("POST", "/vrask/feedback", [=, &store](const Call& call) {
        if (!feedback->Take(call.Uid)) return Status(429);
        int64_t time = DateTime::UtcNow().UnixSeconds();
        auto body = std::make_shared<std::string>(call.Body);
        auto payload = std::make_shared<VraskAPI::FeedbackPayload>();
        auto isKept = std::make_shared<bool>(false);
        ServerAnswer answer;
        answer.Work = [=, uid = call.Uid] {
            if (!FromJson(*body, *payload)) return;
            std::string picture = Hashing::FromBase64(payload->TextureData).value_or("");
            *isKept = picture.empty() || Files::Write(pictureOf(time, uid), picture);
        };
        answer.Then = [=, &store, uid = call.Uid] {
            constexpr int LONGEST = 280; // characters, as the client's field has
            if (!*isKept) return Status(400);
            store.Change("INSERT INTO feedback (uid, time, sentiment, comments, screenshot) VALUES (?, ?, ?, ?, '')",
                         {uid, time, OneLine(payload->Sentiment, 20), OneLine(payload->Comments, LONGEST)});
            for (const Row& old : store.Select("DELETE FROM feedback WHERE time NOT IN "
                                               "(SELECT time FROM feedback ORDER BY time DESC LIMIT 100) "
                                               "RETURNING time, uid"))
                Files::Delete(pictureOf(old.Number(0), old.Text(1)));
            return Status(200);
        };
        return answer;
    });

    // The first ones, and these players wherever they stand. Among equals the id decides, so each has a place of its
    // own. Many may be equal: from one player to the next, only those between them are counted.
    auto board = [&store](const std::string& id, const std::vector<std::string>& uids, int first) -> ServerAnswer {
        RankEntries board;
        auto& entries = board.Entries;
        board.NbTotalEntries =
            int(store.Select("SELECT SUM(players) FROM score_counts WHERE board = ?", {id})[0].Number(0));
        if (!board.NbTotalEntries) return Status(404);
        for (const Row& row : store.Select(
                 "SELECT uid, score FROM scores WHERE board = ? ORDER BY score DESC, uid LIMIT ?", {id, first}))
            entries.push_back({row.Text(0), int(row.Number(1)), int(entries.size()) + 1});
        std::map<int, std::set<std::string>, std::greater<>> others; // by score
        for (const std::string& uid : uids)
            for (const Row& row : store.Select("SELECT score FROM scores WHERE board = ? AND uid = ?", {id, uid}))
                if (std::ranges::find(entries, uid, &RankEntry::Uid) == entries.end())
                    others[int(row.Number(0))].insert(uid);
        for (auto& [score, equals] : others) {
            auto place =
                store.Select("SELECT TOTAL(players) FROM score_counts WHERE board = ? AND score > ?", {id, score})[0]
                    .Number(0);
            std::string last;
            for (const std::string& uid : equals) {
                place +=
                    store
                        .Select("SELECT COUNT(*) FROM scores WHERE board = ? AND score = ? AND uid > ? AND uid <= ?",
                                {id, score, last, uid})[0]
                        .Number(0);
                entries.push_back({last = uid, score, int(place)});
            }
        }
        return Json(board);
    };
    router.Add("GET", "/ranking/leaderboards/*/search/*", Access::Player,
               [board](const Call& call) { return board(call.Ids[0], call.List(1), 0); });
    router.Add("GET", "/ranking/leaderboards/*/*", Access::Player,
               [board](const Call& call) { return board(call.Ids[0], {call.Uid}, 50); });

    router.Add("GET", "/mailbox/inbox/*", Access::Owner, [&store](const Call& call) {
        PlayerInbox inbox;
        for (const Row& row : store.Select("SELECT id, sender, title, body, body_args, data, is_open, creation FROM "
                                           "inbox WHERE uid = ? ORDER BY creation DESC",
                                           {call.Uid})) {
            InboxMessage& message = inbox.Messages.emplace_back();
            std::string* texts[] = {&message.Id,   &message.Sender,   &message.Title,
                                    &message.Body, &message.BodyArgs, &message.Data};
            for (size_t i = 0; i < std::size(texts); ++i) *texts[i] = row.Text(i);
            message.IsOpen = row.Number(6);
            message.Creation = row.Text(7);
        }
        return inbox.Messages.empty() ? Status(404) : Json(inbox);
    });
    router.Add("PUT", "/mailbox/inbox/*/*", Access::Owner, [&store](const Call& call) {
        return Status(
            store.Change("UPDATE inbox SET is_open = 1 WHERE uid = ? AND id = ?", {call.Uid, call.Ids[1]}) ? 200 : 404);
    });
    router.Add("DELETE", "/mailbox/inbox/*/*", Access::Owner, [&store](const Call& call) {
        return Status(store.Change("DELETE FROM inbox WHERE uid = ? AND id = ?", {call.Uid, call.Ids[1]}) ? 200 : 404);
    });
}

}
