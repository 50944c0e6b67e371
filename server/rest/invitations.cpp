// Players invite friends into their room. The friend's device fetches the invitation as a push message.

#include "backend/push_api.h"
#include "backend/vrask_api.h"
#include "server/rest/routes.h"

namespace tidewake::server {

// An invitation waits at most a day for the friend's device to fetch it. If the player invites the same friend again,
// the new invitation replaces the waiting one.
void AddInvitations(Router& router, Backend& backend) {
    constexpr int64_t DAY = 86400, MINUTE = 60;
    constexpr size_t FEW = 3;
    // Invitations are looked up for at most this many accounts per device, those with the latest logins, because
    // somebody could create thousands of accounts on one device.
    constexpr int ACCOUNTS = 8;
    Store& store = backend.Data;

    // An invitation covers the friend's screen. So a friend who hasn't chosen the player gets only one a day.
    auto isTooSoon = [&store](const std::string& host, const std::string& guest) {
        int64_t now = DateTime::UtcNow().UnixSeconds();
        auto today =
            store.Select("SELECT 1 FROM push_messages old JOIN friends ON friends.uid = old.uid AND friend = sender "
                         "WHERE old.uid = ? AND sender = ? AND taken > ? AND taken <= ? AND NOT is_chosen",
                         {guest, host, now - DAY, now});
        return !today.empty();
    };

    router.Add("GET", "/vrask/invite/*", Access::Player, [&, isTooSoon](const Call& call) {
        const std::string& guest = call.Ids[0];
        auto place = backend.Rooms.PlaceOf(call.Uid);
        auto host = FindUser(store, call.Uid);
        if (!place || !host || !ChooseFriend(store, call.Uid, guest)) return Status(404);
        if (isTooSoon(call.Uid, guest)) return Status(429);
        // JoinRoom has the host's id instead of a room's, because the host may change rooms before the friend accepts.
        PushMessage message{{{InvitationKey::JoinRoom, call.Uid},
                             {InvitationKey::Sender, host->PlayerName},
                             {InvitationKey::GameStageID, place->Stage}}};
        int64_t now = DateTime::UtcNow().UnixSeconds();
        store.Change("DELETE FROM push_messages WHERE uid = ? AND sender = ? AND taken = 0", {guest, call.Uid});
        // Delete invitations that have expired or have a future date, from a time when the clock was wrong. Look only
        // at this friend's and at the oldest ones: somebody could create so many that reading all of them takes long.
        store.Change("DELETE FROM push_messages WHERE "
                     "(uid = ? OR rowid IN (SELECT rowid FROM push_messages ORDER BY rowid LIMIT 100)) AND "
                     "MAX(time, taken) NOT BETWEEN ? AND ?",
                     {guest, now - DAY, now});
        store.Change("INSERT INTO push_messages (uid, sender, data, time) VALUES (?, ?, ?, ?)",
                     {guest, call.Uid, ToJson(message), now});
        return Status(200);
    });

    // No login is needed, because only the device itself knows its token. A device gets only a few invitations per
    // minute, and the others wait.
    router.Add("POST", "/push/take/*", Access::Anybody, [&](const Call& call) {
        const std::string& device = call.Ids[0];
        if (store.Select("SELECT 1 FROM users WHERE device_token = ? LIMIT 1", {device}).empty()) return Status(404);
        int64_t now = DateTime::UtcNow().UnixSeconds();
        auto latest = store.Select("SELECT 1 FROM push_messages WHERE taken > ? AND uid IN "
                                   "(SELECT uid FROM users WHERE device_token = ? ORDER BY last_login DESC LIMIT ?)",
                                   {now - MINUTE, device, ACCOUNTS});
        size_t heard = latest.size();
        PushMessages messages;
        for (const Row& row :
             store.Select("SELECT new.rowid, sender, data, new.uid FROM push_messages new "
                          "JOIN friends ON friends.uid = new.uid AND friend = sender "
                          "WHERE new.uid IN "
                          "(SELECT uid FROM users WHERE device_token = ?1 ORDER BY last_login DESC LIMIT ?3) AND "
                          "taken = 0 AND time > ?2 ORDER BY new.rowid",
                          {device, now - DAY, ACCOUNTS})) {
            if (!backend.Rooms.IsAround(row.Text(1))) { // an invitation is valid only while its host is around
                store.Change("DELETE FROM push_messages WHERE rowid = ?", {row.Number(0)});
            } else if (heard++ < FEW) {
                // Delete this sender's earlier invitations, except those of the last minute, which count towards FEW.
                store.Change("DELETE FROM push_messages WHERE uid = ? AND sender = ? AND taken BETWEEN 1 AND ?",
                             {row.Text(3), row.Text(1), now - MINUTE});
                store.Change("UPDATE push_messages SET taken = ? WHERE rowid = ?", {now, row.Number(0)});
                FromJson(row.Text(2), messages.Messages.emplace_back());
            }
        }
        return Json(messages);
    });
}

}
