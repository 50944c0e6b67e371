#include "app/session/clients_manager.h"

#include "accounts_services/friends/social_manager.h"
#include "app/session/client_context.h"
#include "protocol/session_messages.h"

namespace tidewake {

ClientsManager& ClientsManager::Setup(ClientContext& clientContext, SocialManager& socialManager,
                                      BackendEvents& backendEvents) {
    _clientContext = &clientContext;
    _socialManager = &socialManager;
    socialManager.Events().UsersReceivedEvent.Join(*this, &ClientsManager::OnUsersReceived);
    backendEvents.UserPlayerInfoChangedEvent.Join(*this, &ClientsManager::OnUserPlayerInfoChanged);
    return *this;
}

void ClientsManager::RequestClientInfo(uint64_t clientID) {
    if (clientID && !HasClient(clientID) && _requestedClients.insert(clientID).second)
        _clientContext->SendClientInfoRequest(clientID);
}

void ClientsManager::OnReceiveClientInfoUpdate(const NetworkMessageClientInfoUpdate& m) {
    // The cached profile may be outdated in two cases. Either the player has just joined, perhaps with a new name. Or
    // the server has sent an unchanged Config, with which it signals that the player's account has changed on the
    // backend.
    std::shared_ptr<ClientInfo> before = GetClient(m.ClientID);
    bool isOutdated = m.ClientID != _clientContext->ClientId() && (!before || before->Config == m.Config);
    auto info = std::make_shared<ClientInfo>(ClientInfo{m.ClientID, m.Config, std::make_shared<User>(m.Config.UID)});
    _playersByClientID[m.ClientID] = info;
    if (!m.Config.UID.empty()) {
        _playersByUID[m.Config.UID] = info;
        if (std::shared_ptr<User> profile = _socialManager->GetPublicUser(m.Config.UID)) {
            profile->UpdateXP(m.Config.XP);
            info->User = profile;
            if (isOutdated) _socialManager->RefetchUser(m.Config.UID);
        }
    }
    ReceiveClientInfoEvent.Raise(m.ClientID, *info);
}

void ClientsManager::RemoveClient(uint64_t clientID) {
    std::shared_ptr<ClientInfo> info = GetClient(clientID);
    if (!info) return;
    _playersByClientID.erase(clientID);
    // The same player may be back already, under a new client id.
    if (GetClient(info->Config.UID) == info) _playersByUID.erase(info->Config.UID);
    ClientQuitEvent.Raise(clientID, *info);
}

std::shared_ptr<ClientInfo> ClientsManager::GetClient(uint64_t clientID) const {
    auto found = _playersByClientID.find(clientID);
    return found == _playersByClientID.end() ? nullptr : found->second;
}

std::shared_ptr<ClientInfo> ClientsManager::GetClient(const std::string& uid) const {
    auto found = _playersByUID.find(uid);
    return found == _playersByUID.end() ? nullptr : found->second;
}

std::vector<std::shared_ptr<ClientInfo>> ClientsManager::GetClients() const {
    std::vector<std::shared_ptr<ClientInfo>> clients;
    for (auto& [uid, info] : _playersByUID) clients.push_back(info);
    return clients;
}

std::shared_ptr<ClientInfo> ClientsManager::Me() const { return GetClient(_clientContext->ClientId()); }

void ClientsManager::OnUsersReceived(const std::vector<std::shared_ptr<User>>& users) {
    for (auto& user : users) OnUserPlayerInfoChanged(user);
}

void ClientsManager::OnUserPlayerInfoChanged(const std::shared_ptr<User>& user) {
    if (auto info = GetClient(user->Uid)) {
        info->User = user;
        ReceiveClientInfoEvent.Raise(info->ClientID, *info);
    }
}

}
