#include "backend/token_manager.h"

#include "backend/http_status_name.h"

namespace tidewake {

TokenManager& TokenManager::Setup(IBackendSink& backend, TokenAPI tokenAPI, std::shared_ptr<const Session> session) {
    _backend = &backend;
    _tokenAPI.emplace(std::move(tokenAPI));
    _session = std::move(session);
    return *this;
}

TokenReceived TokenManager::ConnectToRoom(TokenReceived onSuccess) {
    return {*this, [this, onSuccess](const SecureTokenServerResponse& token) {
                TokenServerResponse data = token.Parse();
                // The server may belong to a stranger, who could send the address of a device in the player's home
                // network, such as a router. So accept only encrypted connections: these fail with such devices, which
                // have no valid certificate.
                if (_tokenAPI->URL("").starts_with("https:") && !data.URL.starts_with("wss:"))
                    return _backend->FatalError("txt_backendTokenFatalError", "token_NotEncrypted");
                _lastConnectedRoom = data.RoomID;
                onSuccess(token);
            }};
}

void TokenManager::GetConnectionTokenForLatestPlayed(TokenReceived onSuccess) {
    _tokenAPI->GetConnectTokenForLatest(*_session, ConnectToRoom(onSuccess),
                                        {*this, &TokenManager::DefaultErrorHandler});
}

void TokenManager::GetConnectionTokenForGameStage(const std::string& gameStageId, TokenReceived onSuccess) {
    _tokenAPI->GetConnectTokenForGameStage(*_session, gameStageId, ConnectToRoom(onSuccess),
                                           {*this, &TokenManager::DefaultErrorHandler});
}

void TokenManager::GetConnectionTokenForRoom(const std::string& roomId, TokenReceived onSuccess) {
    _tokenAPI->GetConnectTokenForRoom(*_session, roomId, ConnectToRoom(onSuccess),
                                      {*this, &TokenManager::DefaultErrorHandler});
}

void TokenManager::ReconnectToLastRoom(TokenReceived onSuccess) {
    if (_lastConnectedRoom.empty())
        _backend->FatalError("txt_backendTokenFatalError", "token_NoLastRoom");
    else
        GetConnectionTokenForRoom(_lastConnectedRoom, onSuccess);
}

void TokenManager::SearchPlayers(const std::vector<std::string>& userIds,
                                 Callback<const std::vector<std::string>&, const std::vector<PlayerRecord>&> onSuccess,
                                 std::optional<Callback<>> onFailure) {
    _tokenAPI->SearchPlayers(
        *_session, userIds,
        {*this, [userIds, onSuccess](const SearchPlayersResponse& found) { onSuccess(userIds, found.Players); }},
        {*this, [this, onFailure](const BackendRequest& br) {
             if (!onFailure) return DefaultErrorHandler(br);
             _backend->Error(*_tokenAPI, br);
             (*onFailure)();
         }});
}

void TokenManager::GetGlobalStats(Callback<const GlobalStatsResponse&> onSuccess, Callback<> onFailure) {
    _tokenAPI->GetGlobalStats(*_session, onSuccess, {*this, [this, onFailure](const BackendRequest& br) {
                                                         _backend->Error(*_tokenAPI, br);
                                                         onFailure();
                                                     }});
}

void TokenManager::DefaultErrorHandler(const BackendRequest& br) {
    int status = int(br.GetStatusCode());
    // For status 401, Error() shows a fatal alert that names the reason.
    if (status == 401) return _backend->Error(*_tokenAPI, br);
    const char* message = status == 404   ? "txt_backendTokenNotFound"
                          : status == 406 ? "txt_backendTokenOlderVersion"
                          : status == 426 ? "txt_backendTokenNewerVersion"
                                          : "txt_backendTokenFatalError";
    _backend->FatalError(message, "token_" + HttpStatusName(status));
}

}
