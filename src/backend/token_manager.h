// Gets the tokens that let the player join rooms. A failure is fatal: it shows an alert that restarts the game.
#pragma once

#include "backend/backend_sink.h"
#include "backend/token_api.h"

namespace tidewake {

class TokenManager : public Component {
public:
    TokenManager& Setup(IBackendSink& backend, TokenAPI tokenAPI, std::shared_ptr<const Session> session);

    void GetConnectionTokenForLatestPlayed(TokenReceived onSuccess);
    void GetConnectionTokenForGameStage(const std::string& gameStageId, TokenReceived onSuccess);
    void GetConnectionTokenForRoom(const std::string& roomId, TokenReceived onSuccess);
    void ReconnectToLastRoom(TokenReceived onSuccess);
    // Returns the id of the room that the last token was for, or an empty text before the first token.
    const std::string& LastConnectedRoom() const { return _lastConnectedRoom; }

    // Calls onSuccess with the requested ids and the records that were found. If there are no ids, this happens at
    // once. Without onFailure, a failure shows an alert that restarts the game.
    void SearchPlayers(const std::vector<std::string>& userIds,
                       Callback<const std::vector<std::string>&, const std::vector<PlayerRecord>&> onSuccess,
                       std::optional<Callback<>> onFailure = {});
    // Counts the players on each stage. A failure shows an alert only if its status is 401.
    void GetGlobalStats(Callback<const GlobalStatsResponse&> onSuccess, Callback<> onFailure);

private:
    // Returns a callback that refuses an unencrypted game server, unless the backend is local. Otherwise, it remembers
    // the room of the token and calls onSuccess.
    TokenReceived ConnectToRoom(TokenReceived onSuccess);
    void DefaultErrorHandler(const BackendRequest& br);

    IBackendSink* _backend = nullptr;
    std::optional<TokenAPI> _tokenAPI;
    std::shared_ptr<const Session> _session;
    std::string _lastConnectedRoom;
};

}
