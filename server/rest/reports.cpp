// Reports about other players, and feedback about the game.

#include "backend/vrask_api.h"
#include "common/hashing.h"
#include "common/localization.h"
#include "engine/device/files.h"
#include "server/rest/attempt_limiter.h"
#include "server/rest/routes.h"

namespace tidewake::server {

void AddReports(Router& router, Backend& backend) {
    Store& store = backend.Data;

    // Limits apply per player and, as anybody can make a thousand accounts, per address. An address gets more, so that
    // one pupil cannot use up the limit of a whole school.
    auto limit = [](int ofPlayer, int ofAddress) {
        // Seconds after which a limit is reset. Less than a day, because a school class may begin earlier tomorrow.
        constexpr double UNTIL_TOMORROW = 16 * 3600;
        auto own = std::make_shared<AttemptLimiter>(ofPlayer, UNTIL_TOMORROW),
             all = std::make_shared<AttemptLimiter>(ofAddress, UNTIL_TOMORROW);
        return [=](const Call& call) { return own->Take(call.Uid) && all->Take(call.Caller); };
    };
    auto mayReport = limit(20, 100);
    router.Add("GET", "/vrask/report/*/*", Access::Player, [=, &store](const Call& call) {
        if (call.Ids[0] == call.Uid || !FindUser(store, call.Ids[0])) return Status(404);
        if (!mayReport(call)) return Status(429);
        store.Change(
            "INSERT INTO reports (uid, reporter, reason, time) VALUES (?, ?, ?, ?)",
            {call.Ids[0], call.Uid, std::strtoll(call.Ids[1].c_str(), nullptr, 10), DateTime::UtcNow().UnixSeconds()});
        return Status(200);
    });
    // Pictures are stored in files. In the database, they would make the daily backups huge, and writing them would
    // block the game rooms, which run on the same thread.
    auto pictureOf = [&backend](int64_t time, const std::string& uid) {
        return backend.Folder + "/feedback/" + std::to_string(time) + "-" + uid + ".jpg";
    };
    // These limits are enough for a school class. If they were higher, a stranger could push out the feedback of
    // others, because only the latest 100 entries are kept.
    auto mayWrite = limit(5, 30);
    router.AddLarge("POST", "/vrask/feedback", [=, &store](const Call& call) {
        if (!mayWrite(call)) return Status(429);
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
            constexpr int LONGEST = 280; // characters; the client's text field has the same limit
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
}

}
