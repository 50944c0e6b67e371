// What players say to each other: typed lines and emotes.
#include "common/text_format.h"
#include "protocol/chat_messages.h"
#include "server/game/room.h"

namespace tidewake::server {

// Typed lines are for owners of the pass, and while the chat is being tried out for testers alone.
bool Room::MayChat(const Client& client) const {
    if (!client.Profile->IsVIP(_stage.GameModeID)) return false;
    return !_data.Tables.KeyValueDB().Get(KeyValue::ChatForTesterOnly, true) ||
           !_data.Store
                .Select("SELECT 1 FROM users WHERE uid = ? AND ',' || tags || ',' LIKE '%,tester,%'", {client.Uid})
                .empty();
}

void Room::Chat(Client& client, const flatbuffers::String* line) {
    if (!line || !line->size() || !MayChat(client)) return;
    if (OneLine(line->string_view(), NetworkMessageChatMessage::MOST_CHARACTERS) != line->string_view()) return;
    TellAll([&](auto& b) { return wire::CreateMessageChat(b, b.CreateString(line), client.Id); }, &client);
}

void Room::ShowEmote(Client& client, uint16_t emote) {
    if (!_data.Tables.ChatDB().Find(emote)) return;
    TellAll([&](auto& b) { return wire::CreateMessageEmote(b, emote, client.Id, client.Boat); }, &client);
}

}
