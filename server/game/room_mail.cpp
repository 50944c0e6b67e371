// The inbox: mails that bring something.
#include "common/localization.h"
#include "engine/json.h"
#include "server/game/room.h"

namespace tidewake::server {

namespace {
struct Attachment {
    std::vector<GoodsItem> Goods;
    template<class Visitor> void Fields(Visitor& field) { field("Goods", Goods); }
};
}

void Room::SendWelcomeMail(const Client& client) {
    Attachment gift{{GoodsItem(GoodsType::Bait, CRC::CRC16("baitGlow"), 3)}};
    _data.Store.Change("INSERT INTO inbox (id, uid, sender, title, body, body_args, data, creation) "
                       "VALUES (?, ?, '', 'Tidewake', 'txt_mailWelcome', '', ?, ?)",
                       {"welcome-" + client.Uid, client.Uid, ToJson(gift), TimeUtil::Format(DateTime::UtcNow())});
}

// A message pays once, and is gone.
void Room::OpenMail(Client& client, const std::string& id) {
    GoodsInventory reward;
    for (auto& row : _data.Store.Select("SELECT data FROM inbox WHERE id = ? AND uid = ?", {id, client.Uid}))
        if (Attachment gift; FromJson(row.Text(0), gift))
            for (const GoodsItem& item : gift.Goods) reward.Add(item);
    if (!_data.Store.Change("DELETE FROM inbox WHERE id = ? AND uid = ?", {id, client.Uid}))
        return Tell(client, [](auto& b) { return wire::CreateMessageInboxRefresh(b); });
    client.Profile->Exchange({}, reward);
    Tell(client, [&](auto& b) { return wire::CreateMessageInboxOpenReply(b, b.CreateVectorOfStructs(ToNet(reward))); });
}

}
