#include "app/notices/push_notifications_manager.h"

#include "common/hashing.h"

namespace tidewake {

void PushNotificationsManager::Register() {
    Unregister();
    Start(_listening, ListenCR());
}

Task PushNotificationsManager::ListenCR() {
    constexpr float PAUSE = 3; // seconds
    co_await NextFrame();
    if (_pushToken.empty()) OnTokenReceived(Hashing::RandomText(40));
    for (;;) {
        co_await RealSeconds(PAUSE);
        _messaging->Take(_pushToken, {*this, &PushNotificationsManager::OnMessagesReceived});
    }
}

void PushNotificationsManager::OnTokenReceived(const std::string& token) {
    _pushToken = token;
    _tokenReceivedEvent.Raise(token);
}

void PushNotificationsManager::OnMessagesReceived(const PushMessages& received) {
    for (const PushMessage& message : received.Messages) {
        LinkData data;
        for (auto& [key, value] : message.Data) data[key] = value;
        if (!data.empty()) CustomDataHandlers.Offer(std::move(data));
    }
}

}
