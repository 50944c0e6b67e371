// The connection menu of development runs, for choosing the backend and the number of clients.
#pragma once

#include "ui/orvel_view.h"

namespace tidewake {

class DevContext;
class OrvelTextField;

class ServerConnectMenuView : public OrvelView {
public:
    static ServerConnectMenuView& Create(OrvelCanvas& canvas, const std::vector<std::string>& addresses);

    Event<const std::string&> ServerAddressSelectedEvent;
    OrvelTextField* ClientCountInput = nullptr;

private:
    void Setup(const std::vector<std::string>& addresses);
    OrvelWidget& CreateServerAddressesWidget(const std::vector<std::string>& addresses);

    OrvelTextField* _serverAddressInput = nullptr;
};

class ServerConnectMenuController : public Component {
public:
    ServerConnectMenuController& Setup(DevContext& context, OrvelCanvas& canvas);
    void ShowConnectMenu(const std::vector<std::string>& addresses, int clientCount);

private:
    void OnConnectButtonClicked(const std::string& ip);

    DevContext* _context = nullptr;
    OrvelCanvas* _canvas = nullptr;
    Weak<ServerConnectMenuView> _view;
};

}
