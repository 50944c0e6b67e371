// What the players in a room say to each other: typed messages, and emotes, which are short statements that everybody
// reads in their own language.
#pragma once

#include "engine/event.h"
#include "gamedata/chat_database.h"

namespace tidewake {

class ClientContext;
class LocalizationManager;
struct NetworkMessageChatMessage;
struct NetworkMessageEmoteMessage;

struct ChatEvents {
    Event<uint16_t> EmotePostedEvent; // raised when this player sends an emote
    // The sender's account id and name, and the text. The text of an emote is in this player's language.
    Event<const std::string&, const std::string&, const std::string&> ChatMessageReceivedEvent,
        EmoteMessageReceivedEvent;
    Event<const std::string&, bool> UserMutedEvent;
};

class ChatManager : public Tracked {
public:
    ChatManager(ClientContext& client, const ChatDatabase& chatDB, const LocalizationManager& localization);
    ChatEvents& Events() { return _events; }
    const std::vector<ChatConfig>& GetConfigs() const { return _chatDB.GetConfigs(); }

    void PostEmoteMessage(uint16_t emoteHashedID);
    void PostChatMessage(const std::string& message);
    void OnChatMessage(const NetworkMessageChatMessage& message);
    void OnEmoteMessage(const NetworkMessageEmoteMessage& message);

    // Messages from muted players are hidden on this device, in all rooms.
    bool IsUserMuted(std::string_view uid) const { return std::ranges::find(_muted.Uids, uid) != _muted.Uids.end(); }
    void MuteUser(const std::string& uid);
    void UnmuteUser(const std::string& uid);

private:
    void Broadcast(uint64_t sender, const std::string& statement,
                   Event<const std::string&, const std::string&, const std::string&>& event);
    void SaveMuted(const std::string& uid, bool isMuted);

    struct MutedUsers {
        std::vector<std::string> Uids;
        template<class Visitor> void Fields(Visitor& field) { field("Uids", Uids); }
    };

    ClientContext& _client;
    const ChatDatabase& _chatDB;
    const LocalizationManager& _localization;
    ChatEvents _events;
    MutedUsers _muted;
};

}
