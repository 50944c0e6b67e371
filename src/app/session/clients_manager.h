// The players in the room, by client id and by account.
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
    std::shared_ptr<class User> User; // only the id is set until the public profile arrives
};

class ClientsManager : public Component {
public:
    ClientsManager& Setup(ClientContext& clientContext, SocialManager& socialManager, BackendEvents& backendEvents);

    Event<uint64_t, const ClientInfo&> ReceiveClientInfoEvent, ClientQuitEvent; // the number is the client id

    void RequestClientInfo(uint64_t clientID); // asks once per client; ignores 0, the server's id
    void OnReceiveClientInfoUpdate(const NetworkMessageClientInfoUpdate& m);
    void RemoveClient(uint64_t clientID);

    bool HasClient(uint64_t clientID) const { return _playersByClientID.contains(clientID); }
    std::shared_ptr<ClientInfo> GetClient(uint64_t clientID) const; // null if the client is unknown
    std::shared_ptr<ClientInfo> GetClient(const std::string& uid) const;
    std::vector<std::shared_ptr<ClientInfo>> GetClients() const;
    int ClientCount() const { return int(_playersByUID.size()); }
    std::shared_ptr<ClientInfo> Me() const; // null until the server has sent this player's ClientInfo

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
