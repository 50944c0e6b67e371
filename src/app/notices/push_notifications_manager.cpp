#include "app/notices/push_notifications_manager.h"

#include "common/hashing.h"

namespace tidewake {

void PushNotificationsManager::Register() { Start(_listening, ListenCR()); }

Task PushNotificationsManager::ListenCR() {
    constexpr float PAUSE = 3; // seconds between two requests for new messages
    co_await NextFrame();
    if (_pushToken.empty()) OnTokenReceived(Hashing::RandomText(40));
    for (;;) {
        co_await RealSeconds(PAUSE);
        _messaging->Take(_pushToken, {*this, &PushNotificationsManager::OnMessagesReceived},
                         {*this, &PushNotificationsManager::OnTokenUnknown});
    }
}

void PushNotificationsManager::OnTokenReceived(const std::string& token) {
    _pushToken = token;
    _tokenReceivedEvent.Raise(token);
}

// Called if no account on the backend has this push token. If the backend has known the token before, the player has
// logged in on another device since then, which now gets the messages. Otherwise, the request that contained the token
// was lost, so a new token is created and sent.
void PushNotificationsManager::OnTokenUnknown() {
    if (!_isTokenKnown) OnTokenReceived(Hashing::RandomText(40));
}

void PushNotificationsManager::OnMessagesReceived(const PushMessages& received) {
    _isTokenKnown = true;
    for (const PushMessage& message : received.Messages) {
        LinkData data;
        for (auto& [key, value] : message.Data) data[key] = value;
        if (!data.empty()) CustomDataHandlers.Offer(std::move(data));
    }
}

}
