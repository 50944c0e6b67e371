// Push messages: where this device gets them, and who takes the data that comes with them.
#pragma once

#include "app/notices/deep_link_manager.h"
#include "backend/backend_sink.h"

namespace tidewake {

// The messaging service as the game needs it. On a computer nothing ever arrives, but a test may send something.
struct PushMessaging {
    static inline bool NeedsConsent = false; // of the player, before messages may come
    static inline Event<const std::string&> TokenReceivedEvent;
    static inline Event<const LinkData&> MessageReceivedEvent;
};

class PushNotificationsManager : public Component, public IPushTokenSource {
public:
    void Register() { // once the player allows it
        PushMessaging::TokenReceivedEvent.Join(*this, &PushNotificationsManager::OnTokenReceived);
        PushMessaging::MessageReceivedEvent.Join(*this, &PushNotificationsManager::OnMessageReceived);
    }
    void Unregister() {
        PushMessaging::TokenReceivedEvent.Leave(*this, &PushNotificationsManager::OnTokenReceived);
        PushMessaging::MessageReceivedEvent.Leave(*this, &PushNotificationsManager::OnMessageReceived);
    }

    std::string PushToken() const override { return _pushToken; }
    Event<const std::string&>& TokenReceivedEvent() override { return _tokenReceivedEvent; }
    DataHandlers CustomDataHandlers;

private:
    void OnTokenReceived(const std::string& token) {
        _pushToken = token;
        _tokenReceivedEvent.Raise(token);
    }
    void OnMessageReceived(const LinkData& data) {
        if (!data.empty()) CustomDataHandlers.Offer(data);
    }

    std::string _pushToken;
    Event<const std::string&> _tokenReceivedEvent;
};

}
