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

// Called if the backend doesn't know this device's push token. If the backend has never known the token, the request
// that contained it was lost, so a new token is created and sent. Otherwise, the player has moved to another device,
// which now gets the messages.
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
