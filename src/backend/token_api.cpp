#include "backend/token_api.h"

namespace tidewake {

void TokenAPI::Connect(const Session& session, const char* path, std::vector<PathId> ids, TokenReceived onSuccess,
                       RequestFailed onError) const {
    Send({.Method = "POST",
          .Path = path,
          .Ids = std::move(ids),
          .Login = &session,
          .Priority = RequestPriority::Blocking},
         onError, Reads<SecureTokenServerResponse>(onSuccess));
}

void TokenAPI::GetConnectTokenForLatest(const Session& session, TokenReceived onSuccess, RequestFailed onError) const {
    Connect(session, "/connect/latest", {}, onSuccess, onError);
}

void TokenAPI::GetConnectTokenForGameStage(const Session& session, const std::string& gameStageId,
                                           TokenReceived onSuccess, RequestFailed onError) const {
    Connect(session, "/connect/gamestage/{0}", {gameStageId}, onSuccess, onError);
}

void TokenAPI::GetConnectTokenForRoom(const Session& session, const std::string& serverId, TokenReceived onSuccess,
                                      RequestFailed onError) const {
    Connect(session, "/connect/room/{0}", {serverId}, onSuccess, onError);
}

void TokenAPI::SearchPlayers(const Session& session, const std::vector<std::string>& userIds,
                             Callback<const SearchPlayersResponse&> onSuccess, RequestFailed onError) const {
    PathId ids(userIds);
    if (ids.Text().empty()) return onSuccess({});
    Send({.Path = "/search/players/{0}", .Ids = {ids}, .Login = &session}, onError,
         Reads<SearchPlayersResponse>(onSuccess));
}

void TokenAPI::GetGlobalStats(const Session& session, Callback<const GlobalStatsResponse&> onSuccess,
                              RequestFailed onError) const {
    Send({.Path = "/stats/global", .Login = &session}, onError, Reads<GlobalStatsResponse>(onSuccess));
}

}
