// What players say to each other: typed lines and emotes.
#include "common/text_format.h"
#include "protocol/chat_messages.h"
#include "server/game/room.h"

namespace tidewake::server {

// Screens show four lines a second, and a rare catch shall not wait behind words: each player has one a second, all
// together three. A few may come at once, as after a bad line; more are not heard.
bool Room::TakeWord(Client& client) {
    constexpr double AT_ONCE = 5.1; // seconds' worth, and a bit for rounding
    double now = Clock::Seconds(), own = std::max(client.SpokenUntil, now) + 1,
           all = std::max(_spokenUntil, now) + 1 / 3.0;
    if (std::max(own, all) > now + AT_ONCE) return false;
    client.SpokenUntil = own;
    _spokenUntil = all;
    return true;
}

void Room::Chat(Client& client, const flatbuffers::String* line) {
    if (!line || !line->size() || !client.MayChat()) return;
    if (OneLine(line->string_view(), NetworkMessageChatMessage::MOST_CHARACTERS) != line->string_view()) return;
    if (!TakeWord(client)) return;
    TellAll([&](auto& b) { return wire::CreateMessageChat(b, b.CreateString(line), client.Id); }, &client);
}

void Room::ShowEmote(Client& client, uint16_t emote) {
    if (!_data.Tables.ChatDB().Find(emote) || !TakeWord(client)) return;
    client.Greets = emote == HELLO;
    TellAll([&](auto& b) { return wire::CreateMessageEmote(b, emote, client.Id, client.Boat); }, &client);
}

}
