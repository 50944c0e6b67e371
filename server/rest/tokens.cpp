// Connect tokens admit one player once to one room. Also: who is playing where.

#include "backend/token_api.h"
#include "common/game_version.h"
#include "common/hashing.h"
#include "common/localization.h"
#include "model/connect_token.h"
#include "server/admission.h"
#include "server/game/server_data.h"
#include "server/rest/routes.h"

namespace tidewake::server {

namespace {

std::string UtcWithFraction() {
    DateTime now = DateTime::UtcNow();
    std::string text = TimeUtil::Format(now), thousandths = std::to_string(1000 + now.Ticks / 10000 % 1000);
    return text.substr(0, text.size() - 1) + "." + thousandths.substr(1) + "Z";
}

}

int LevelOf(const Backend& backend, const std::string& uid) {
    auto user = FindUser(backend.Data, uid);
    return backend.Tables.PlayerLevelDB().GetLevel(GameModeDatabase::AdventureGameModeID, user ? user->XP : 0);
}

void AddTokens(Router& router, Backend& backend) {
    auto admit = [&backend](const Call& call, const RoomDirectory::Place& place) {
        auto user = FindUser(backend.Data, call.Uid);
        if (!user) return Status(404);
        if (user->Version != GameVersion::GetGameVersion()) // the older side has to update
            return Status(VersionNumbers(user->Version) < VersionNumbers(GameVersion::GetGameVersion()) ? 426 : 406);
        if (backend.Rooms.IsTooBusyFor(call.Uid)) return Status(503);
        std::string url = backend.SocketUrl.empty()
                              ? "ws://" + call.LocalAddress + ":" + std::to_string(backend.SocketPort) + "/"
                              : backend.SocketUrl;
        TokenServerResponse token{place.Room, 0, call.Uid, REALM, call.LocalAddress, url};
        return Json(IssueToken(backend.Data, token, place.Stage));
    };
    auto admitToStage = [&backend, admit](const Call& call, const std::string& stageId) {
        const GameStageConfig* stage = backend.Tables.GameStageDB().Find(stageId);
        if (!stage || (!stage->AlwaysUnlocked && stage->LevelRequired > LevelOf(backend, call.Uid))) return Status(404);
        return admit(call, backend.Rooms.RoomOfStage(stageId, call.Uid));
    };

    router.Add("POST", "/token/connect/latest", Access::Player, [&backend, admitToStage](const Call& call) {
        auto rows = backend.Data.Select("SELECT last_stage FROM users WHERE uid = ?", {call.Uid});
        std::string stage = rows.empty() ? "" : rows[0].Text(0);
        return admitToStage(call, backend.Tables.GameStageDB().Find(stage) ? stage : backend.FirstStage);
    });
    router.Add("POST", "/token/connect/gamestage/*", Access::Player,
               [admitToStage](const Call& call) { return admitToStage(call, call.Ids[0]); });
    router.Add("POST", "/token/connect/room/*", Access::Player, [&backend, admit](const Call& call) {
        auto place = backend.Rooms.FindRoom(call.Ids[0], call.Uid);
        if (!place) return Status(404);
        const GameStageConfig* stage = backend.Tables.GameStageDB().Find(place->Stage);
        bool open = stage && (stage->AlwaysUnlocked || stage->LevelRequired <= LevelOf(backend, call.Uid));
        return open ? admit(call, *place) : Status(404);
    });

    router.Add("GET", "/token/search/players/*", Access::Player, [&backend](const Call& call) {
        SearchPlayersResponse response;
        for (const std::string& uid : call.List(0))
            if (auto place = backend.Rooms.PlaceOf(uid)) {
                PlayerRecord& record = response.Players.emplace_back();
                record.UID = uid;
                record.RoomID = place->Room;
                record.GameStageID = place->Stage;
                record.UpdateTime = UtcWithFraction();
            }
        return Json(response);
    });

    router.Add("GET", "/token/stats/global", Access::Player, [&backend](const Call&) {
        GlobalStatsResponse response;
        for (auto& [stage, count] : backend.Rooms.PlayersByStage()) {
            response.StageStats.push_back({stage, count});
            response.TotalPlayerCount += count;
        }
        return Json(response);
    });
}

}
