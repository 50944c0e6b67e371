// The inbox: lists mails, marks them as read and deletes them. The game server hands out the gifts in a mail, see
// Player::OpenMail.

#include "backend/mailbox_api.h"
#include "server/rest/routes.h"

namespace tidewake::server {

void AddMail(Router& router, Backend& backend) {
    Store& store = backend.Data;

    router.Add("GET", "/mailbox/inbox/*", Access::Owner, [&store](const Call& call) {
        PlayerInbox inbox;
        for (const Row& row : store.Select("SELECT id, sender, title, body, body_args, data, is_open, creation FROM "
                                           "inbox WHERE uid = ? ORDER BY creation DESC",
                                           {call.Uid}))
            inbox.Messages.push_back({.Id = row.Text(0),
                                      .Sender = row.Text(1),
                                      .Title = row.Text(2),
                                      .Body = row.Text(3),
                                      .BodyArgs = row.Text(4),
                                      .Data = row.Text(5),
                                      .IsOpen = row.Number(6) != 0,
                                      .Creation = row.Text(7)});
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
