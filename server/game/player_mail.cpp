// The inbox: mails with gifts.
#include "common/hashing.h"
#include "common/localization.h"
#include "engine/json.h"
#include "server/game/player.h"

namespace tidewake::server {

namespace {
struct Attachment {
    std::vector<GoodsItem> Goods;
    template<class Visitor> void Fields(Visitor& field) { field("Goods", Goods); }
};
}

void Player::SendMail(Store& store, const std::string& uid, const std::string& text, const GoodsInventory& gift) {
    store.Change(
        "INSERT INTO inbox (id, uid, sender, title, body, body_args, data, creation) "
        "VALUES (?, ?, '', 'Tidewake', ?, '', ?, ?)",
        {Hashing::RandomText(20), uid, text, ToJson(Attachment{gift.AsList()}), TimeUtil::Format(DateTime::UtcNow())});
}

// A mail pays once and is then deleted.
void Player::OpenMail(const std::string& id) {
    GoodsInventory reward;
    for (auto& row : _data.Store.Select("SELECT data FROM inbox WHERE id = ? AND uid = ?", {id, Uid}))
        if (Attachment gift; FromJson(row.Text(0), gift))
            for (const GoodsItem& item : gift.Goods) reward.Add(item);
    if (!_data.Store.Change("DELETE FROM inbox WHERE id = ? AND uid = ?", {id, Uid}))
        return SendMessage([](auto& b) { return wire::CreateMessageInboxRefresh(b); });
    Profile.Exchange({}, reward);
    SendMessage([&](auto& b) { return wire::CreateMessageInboxOpenReply(b, b.CreateVectorOfStructs(ToNet(reward))); });
    if (reward.CountOfGoodsType(GoodsType::Chest)) SendChestSlots();
}

}
