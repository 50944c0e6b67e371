// Invitations of friends, and the push messages that bring them to the device.

#include "backend/push_api.h"
#include "backend/vrask_api.h"
#include "server/rest/routes.h"

namespace tidewake::server {

void SendPushMessage(Store& store, const std::string& from, const std::string& to, PushMessage message) {
    store.Change("DELETE FROM push_messages WHERE uid = ? AND sender = ? AND taken = 0", {to, from});
    store.Change("INSERT INTO push_messages (uid, sender, data, time) VALUES (?, ?, ?, ?)",
                 {to, from, ToJson(message), DateTime::UtcNow().UnixSeconds()});
}

void AddInvitations(Router& router, Backend& backend) {
    Store& store = backend.Data;

    router.Add("GET", "/vrask/invite/*", Access::Player, [&](const Call& call) {
        auto place = backend.Rooms.PlaceOf(call.Uid);
        auto host = FindUser(store, call.Uid);
        if (!place || !host || !AreFriends(store, call.Uid, call.Ids[0])) return Status(404);
        SendPushMessage(store, call.Uid, call.Ids[0],
                        {{{InvitationKey::JoinRoom, call.Uid}, // wherever the host is by then
                          {InvitationKey::Sender, host->PlayerName},
                          {InvitationKey::GameStageID, place->Stage}}});
        return Status(200);
    });

    // An invitation holds as long as its host is there.
    auto isOver = [&backend](const PushMessage& message) {
        auto host = std::ranges::find(message.Data, InvitationKey::JoinRoom, &PushMessage::Entry::Key);
        return host != message.Data.end() && !backend.Rooms.IsAround(host->Value);
    };
    // Only the device itself knows its token. Each message covers the player's screen: a few a minute, the others wait.
    router.Add("POST", "/push/take/*", Access::Anybody, [=, &store](const Call& call) {
        if (store.Select("SELECT 1 FROM users WHERE device_token = ?", {call.Ids[0]}).empty()) return Status(404);
        constexpr int64_t DAY = 86400, MINUTE = 60, FEW = 3;
        int64_t now = DateTime::UtcNow().UnixSeconds();
        store.Change("DELETE FROM push_messages WHERE time < ? OR taken BETWEEN 1 AND ?", {now - DAY, now - MINUTE});
        PushMessages waiting;
        for (const Row& row : store.Select("UPDATE push_messages SET taken = ?2 WHERE taken = 0 AND rowid IN "
                                           "(SELECT rowid FROM push_messages WHERE uid IN "
                                           "(SELECT uid FROM users WHERE device_token = ?1) "
                                           "ORDER BY taken = 0, rowid LIMIT ?3) RETURNING data",
                                           {call.Ids[0], now, FEW})) // those of the last minute count
            FromJson(row.Text(0), waiting.Messages.emplace_back());
        std::erase_if(waiting.Messages, isOver);
        return Json(waiting);
    });
}

}
