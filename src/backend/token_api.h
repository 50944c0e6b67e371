// Gets the tokens for joining rooms of the game server, and asks the server's directory of rooms who plays where.
#pragma once

#include "backend/backend_api.h"
#include "model/connect_token.h"

namespace tidewake {

struct SearchPlayersResponse {
    std::vector<PlayerRecord> Players;
    void Fields(auto& field) { field("Players", Players); }
};

struct GameStageStats {
    std::string ID; // id of a game stage
    int PlayerCount = 0;
    void Fields(auto& field) {
        field("ID", ID);
        field("PlayerCount", PlayerCount);
    }
};

struct GlobalStatsResponse {
    int TotalPlayerCount = 0;
    std::vector<GameStageStats> StageStats;
    void Fields(auto& field) {
        field("TotalPlayerCount", TotalPlayerCount);
        field("StageStats", StageStats);
    }
};

using TokenReceived = Callback<const SecureTokenServerResponse&>;

class TokenAPI : public BackendAPI {
public:
    using BackendAPI::BackendAPI;
    std::string_view GetModuleName() const override { return "token"; }

    void GetConnectTokenForLatest(const Session& session, TokenReceived onSuccess, RequestFailed onError) const;
    void GetConnectTokenForGameStage(const Session& session, const std::string& gameStageId, TokenReceived onSuccess,
                                     RequestFailed onError) const;
    void GetConnectTokenForRoom(const Session& session, const std::string& serverId, TokenReceived onSuccess,
                                RequestFailed onError) const;

    // Leaves out invalid ids. If no valid id remains, calls onSuccess at once with an empty result.
    void SearchPlayers(const Session& session, const std::vector<std::string>& userIds,
                       Callback<const SearchPlayersResponse&> onSuccess, RequestFailed onError) const;
    void GetGlobalStats(const Session& session, Callback<const GlobalStatsResponse&> onSuccess,
                        RequestFailed onError) const;

private:
    void Connect(const Session& session, const char* path, std::vector<PathId> ids, TokenReceived onSuccess,
                 RequestFailed onError) const;
};

}
