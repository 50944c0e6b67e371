// What players tell the makers: reports of others, and feedback.

#include "backend/vrask_api.h"
#include "common/hashing.h"
#include "common/localization.h"
#include "engine/device/files.h"
#include "server/rest/allowance.h"
#include "server/rest/routes.h"

namespace tidewake::server {

void AddReports(Router& router, Backend& backend) {
    Store& store = backend.Data;

    // Anybody can make a thousand accounts, so addresses count, too. But one pupil must not silence a school.
    auto limit = [](int ofPlayer, int ofAddress) {
        constexpr double UNTIL_TOMORROW = 16 * 3600; // when a class comes again, at an earlier hour
        auto own = std::make_shared<Allowance>(ofPlayer, UNTIL_TOMORROW),
             all = std::make_shared<Allowance>(ofAddress, UNTIL_TOMORROW);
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
    // A picture in the database would hold up the rooms, and make a giant of its daily copies: it lies in a file.
    auto pictureOf = [&backend](int64_t time, const std::string& uid) {
        return backend.Folder + "/feedback/" + std::to_string(time) + "-" + uid + ".jpg";
    };
    auto mayWrite = limit(5, 30); // a class's; a stranger would push out the others'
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
}

}
