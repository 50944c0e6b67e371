// Chat messages and emotes between players.
#include "common/text_format.h"
#include "protocol/chat_messages.h"
#include "server/game/room.h"

namespace tidewake::server {

// Limits each player to one chat message or emote per second, and the room to three. Clients show four lines per
// second, so one is left for news such as a rare catch. A few messages may come at once, as after a network delay. If
// more come, only the player's last one is sent, later. Players who write rarely may exceed the room's limit, so that
// they are heard even if others use it up.
bool Room::PassesChatLimits(Client& client) {
    // Each message moves the player's SpokenUntil ahead by one second, and the room's _spokenUntil by a third. AT_ONCE:
    // maximum seconds that these times can be ahead of the clock, plus 0.1 for rounding errors. PAUSE: seconds of
    // silence after which a player counts as writing rarely.
    constexpr double AT_ONCE = 5.1, PAUSE = 2;
    double now = Clock::Seconds(), own = std::max(client.SpokenUntil, now) + 1,
           all = std::max(_spokenUntil, now) + 1 / 3.0;
    bool isRare = now > client.SpokenUntil + PAUSE;
    if (own > now + AT_ONCE || (all > now + AT_ONCE && !isRare)) return false;
    client.SpokenUntil = own;
    _spokenUntil = all;
    return true;
}

void Room::SendPendingMessage(Client& client) {
    if (!client.PendingMessage.empty() && PassesChatLimits(client))
        PassOn(std::exchange(client.PendingMessage, {}), &client);
}

void Room::Chat(Client& client, const flatbuffers::String* line) {
    if (!line || !line->size() || !client.MayChat()) return;
    if (OneLine(line->string_view(), NetworkMessageChatMessage::MOST_CHARACTERS) != line->string_view()) return;
    client.PendingMessage =
        BytesOf([&](auto& b) { return wire::CreateMessageChat(b, b.CreateString(line), client.Id); });
    SendPendingMessage(client);
}

void Room::ShowEmote(Client& client, uint16_t emote) {
    if (!_data.Tables.ChatDB().Find(emote)) return;
    client.Greets = emote == HELLO;
    client.PendingMessage =
        BytesOf([&](auto& b) { return wire::CreateMessageEmote(b, emote, client.Id, client.Boat); });
    SendPendingMessage(client);
}

}
