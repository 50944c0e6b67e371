// Connect tokens admit one player once to one room. Also: who is playing where.

#include "backend/token_api.h"
#include "common/game_version.h"
#include "common/hashing.h"
#include "common/localization.h"
#include "model/connect_token.h"
#include "server/connect_tokens.h"
#include "server/game/server_data.h"
#include "server/rest/routes.h"

namespace tidewake::server {

namespace {

std::string UtcWithFraction(DateTime time) {
    std::string text = TimeUtil::Format(time), thousandths = std::to_string(1000 + time.Ticks / 10000 % 1000);
    return text.substr(0, text.size() - 1) + "." + thousandths.substr(1) + "Z";
}

}

void AddTokens(Router& router, Backend& backend) {
    auto admit = [&backend](const Call& call) {
        auto user = FindUser(backend.Data, call.Uid);
        if (!user) return Status(404);
        if (user->Version != GameVersion::GetGameVersion()) // the older side has to update
            return Status(VersionNumbers(user->Version) < VersionNumbers(GameVersion::GetGameVersion()) ? 426 : 406);
        if (backend.Rooms.IsTooBusyFor(call.Uid)) return Status(503);
        std::string url = backend.SocketUrl.empty()
                              ? "ws://" + call.LocalAddress + ":" + std::to_string(backend.SocketPort) + "/"
                              : backend.SocketUrl;
        std::string wish = call.Ids.empty() ? "" : call.Ids[0];
        // A player who moves from another room to a friend's room has chosen this friend, see ChooseFriend. A player
        // who is in no room has just started the game, which may follow an earlier invitation without asking. That
        // doesn't count as choosing the friend.
        if (backend.Rooms.PlaceOf(call.Uid)) ChooseFriend(backend.Data, call.Uid, wish);
        RoomDirectory::Place place = backend.Rooms.AssignRoom(call.Uid, wish);
        return Json(IssueToken(backend.Data, {place.Room, 0, call.Uid, REALM, call.LocalAddress, url}, place.Stage));
    };
    for (const char* wish : {"latest", "gamestage/*", "room/*"})
        router.Add("POST", ("/token/connect/" + std::string(wish)).c_str(), Access::Player, admit);

    // The reply includes players who have left. Their records contain no room, so that the client stops showing them in
    // a room.
    router.AddInMemory("/token/search/players/*", [&backend](const Call& call) {
        SearchPlayersResponse response;
        for (const std::string& uid : call.List(0)) {
            auto place = backend.Rooms.PlaceOf(uid);
            std::optional<double> away = place ? 0 : backend.Rooms.SecondsAway(uid);
            if (!away) continue;
            PlayerRecord& record = response.Players.emplace_back();
            record.UID = uid;
            if (place) record.RoomID = place->Room, record.GameStageID = place->Stage;
            record.UpdateTime = UtcWithFraction(DateTime::UtcNow().AddSeconds(-*away));
        }
        return Json(response);
    });

    router.AddInMemory("/token/stats/global", [&backend](const Call&) {
        GlobalStatsResponse response;
        for (auto& [stage, count] : backend.Rooms.PlayersByStage()) {
            response.StageStats.push_back({stage, count});
            response.TotalPlayerCount += count;
        }
        return Json(response);
    });
}

}
