#include "hud/chat/chat_manager.h"

#include "app/session/client_context.h"
#include "app/session/clients_manager.h"
#include "backend/user.h"
#include "common/localization.h"
#include "engine/device/files.h"
#include "engine/json.h"
#include "protocol/chat_messages.h"

namespace tidewake {

static constexpr const char* MutedUsersPrefKey = "MutedUserIds";

ChatManager::ChatManager(ClientContext& client, const ChatDatabase& chatDB, const LocalizationManager& localization)
    : _client(client)
    , _chatDB(chatDB)
    , _localization(localization) {
    FromJson(Preferences::GetString(MutedUsersPrefKey, "{}"), _muted);
}

// The server sends messages only to the other players, so the client shows the player's own ones itself.
void ChatManager::PostEmoteMessage(uint16_t emoteHashedID) {
    _client.SendEmoteMessage(emoteHashedID);
    _events.EmotePostedEvent.Raise(emoteHashedID);
    OnEmoteMessage({.EmoteHashedID = emoteHashedID, .SenderClientID = _client.ClientId()});
}

void ChatManager::PostChatMessage(const std::string& message) {
    _client.SendChatMessage(message);
    Broadcast(_client.ClientId(), message, _events.ChatMessageReceivedEvent);
}

void ChatManager::OnChatMessage(const NetworkMessageChatMessage& message) {
    std::string key = ChatDatabase::KeyOfLine(message.Message); // only messages of simulated players have a translation
    Broadcast(message.SenderClientID, _localization.HasString(key) ? _localization.GetString(key) : message.Message,
              _events.ChatMessageReceivedEvent);
}

void ChatManager::OnEmoteMessage(const NetworkMessageEmoteMessage& message) {
    if (const ChatConfig* emote = _chatDB.GetConfigByHashedId(message.EmoteHashedID))
        Broadcast(message.SenderClientID, _localization.GetString(emote->Id), _events.EmoteMessageReceivedEvent);
}

void ChatManager::Broadcast(uint64_t sender, const std::string& statement,
                            Event<const std::string&, const std::string&, const std::string&>& event) {
    auto client = _client.ClientsManager().GetClient(sender);
    if (client && client->User && !IsUserMuted(client->User->Uid))
        event.Raise(client->User->Uid, client->User->PlayerName, statement);
}

void ChatManager::MuteUser(const std::string& uid) {
    if (IsUserMuted(uid)) return;
    _muted.Uids.push_back(uid);
    SaveMuted(uid, true);
}

void ChatManager::UnmuteUser(const std::string& uid) {
    std::erase(_muted.Uids, uid);
    SaveMuted(uid, false);
}

void ChatManager::SaveMuted(const std::string& uid, bool isMuted) {
    _events.UserMutedEvent.Raise(uid, isMuted);
    Preferences::SetString(MutedUsersPrefKey, ToJson(_muted));
    Preferences::Commit();
}

}
