// Receives push messages for this device, and offers the data in them to the registered handlers.
#pragma once

#include "app/notices/deep_link_manager.h"
#include "backend/backend_sink.h"
#include "backend/push_api.h"

namespace tidewake {

class PushNotificationsManager : public Component, public IPushTokenSource {
public:
    void Connect(PushAPI messaging) { _messaging.emplace(std::move(messaging)); }
    // Starts to fetch push messages. Call this only if the player has allowed notifications.
    void Register();
    void Unregister() { _listening.Stop(); }

    std::string PushToken() const override { return _pushToken; }
    Event<const std::string&>& TokenReceivedEvent() override { return _tokenReceivedEvent; }
    DataHandlers CustomDataHandlers;

private:
    Task ListenCR();
    void OnTokenReceived(const std::string& token);
    void OnTokenUnknown();
    void OnMessagesReceived(const PushMessages& received);

    std::optional<PushAPI> _messaging;
    std::string _pushToken; // a new one each time the program runs
    bool _isTokenKnown = false;
    Event<const std::string&> _tokenReceivedEvent;
    TaskHandle _listening;
};

}
