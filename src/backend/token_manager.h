// Gets the player into rooms. What fails here is fatal: one alert, and the client starts again.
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
    const std::string& LastConnectedRoom() const { return _lastConnectedRoom; } // the room of the last token

    // Tells the ids that were asked for and what is known of them, at once when there are none. Who has an answer to a
    // failure plays on.
    void SearchPlayers(const std::vector<std::string>& userIds,
                       Answer<const std::vector<std::string>&, const std::vector<PlayerRecord>&> onSuccess,
                       std::optional<Answer<>> onFailure = {});
    // How many players are at each place: no reason to end a game, either
    void GetGlobalStats(Answer<const GlobalStatsResponse&> onSuccess, Answer<> onFailure);

private:
    TokenReceived ConnectToRoom(TokenReceived onSuccess); // remembers the room first
    void DefaultErrorHandler(const BackendRequest& br);

    IBackendSink* _backend = nullptr;
    std::optional<TokenAPI> _tokenAPI;
    std::shared_ptr<const Session> _session;
    std::string _lastConnectedRoom;
};

}
