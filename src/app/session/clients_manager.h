// The players in the room, by their client ids and by their accounts.
#pragma once

#include "backend/backend_events.h"
#include "engine/component.h"
#include "model/wire_records.h"

#include <map>
#include <set>

namespace tidewake {

class ClientContext;
class SocialManager;
struct NetworkMessageClientInfoUpdate;

struct ClientInfo {
    uint64_t ClientID = 0;
    PlayerConfig Config;
    std::shared_ptr<class User> User; // with nothing but the id until the public profile is known
};

class ClientsManager : public Component {
public:
    ClientsManager& Setup(ClientContext& clientContext, SocialManager& socialManager, BackendEvents& backendEvents);

    Event<uint64_t, const ClientInfo&> ReceiveClientInfoEvent, ClientQuitEvent; // client id, record

    void RequestClientInfo(uint64_t clientID); // at most once a session; not for the server's own id 0
    void OnReceiveClientInfoUpdate(const NetworkMessageClientInfoUpdate& m);
    void RemoveClient(uint64_t clientID);

    bool HasClient(uint64_t clientID) const { return _playersByClientID.contains(clientID); }
    std::shared_ptr<ClientInfo> GetClient(uint64_t clientID) const; // none when it is unknown
    std::shared_ptr<ClientInfo> GetClient(const std::string& uid) const;
    std::vector<std::shared_ptr<ClientInfo>> GetClients() const;
    int ClientCount() const { return int(_playersByUID.size()); }
    std::shared_ptr<ClientInfo> Me() const; // none until the server has sent the own record

private:
    void OnUsersReceived(const std::vector<std::shared_ptr<User>>& users);
    void OnUserPlayerInfoChanged(const std::shared_ptr<User>& user);

    ClientContext* _clientContext = nullptr;
    SocialManager* _socialManager = nullptr;
    std::map<uint64_t, std::shared_ptr<ClientInfo>> _playersByClientID;
    std::map<std::string, std::shared_ptr<ClientInfo>> _playersByUID;
    std::set<uint64_t> _requestedClients;
};

}
