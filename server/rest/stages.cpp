// The stages that are open to a player, and the player's fish book score on each.

#include "backend/vrask_api.h"
#include "gamedata/fish_util.h"
#include "model/wire_records.h"
#include "server/rest/routes.h"

namespace tidewake::server {

namespace {

GameStageScore ScoreOf(const GameDatabases& tables, const GameStageConfig& stage,
                       const std::map<uint16_t, FishBookEntryProfile>& book) {
    GameStageScore score{stage.Id};
    const FishFilterConfig* filter = tables.FishFilterDB().GetConfig(stage.FishFilterID);
    if (!filter) return score;
    for (const FishConfig* fish : tables.FishDB().GetConfigsForFishIDs(filter->FishIDs)) {
        auto caught = book.find(fish->HashedId());
        if (caught == book.end() || caught->second.Scale <= 0) continue;
        score.FisherScore += FishUtil::GetFisherScore(caught->second.Scale);
        score.UpgradeCount += caught->second.Level;
        ++(fish->SpecialFish() ? score.SpecialCount : score.NormalCount);
    }
    return score;
}
}

void AddStages(Router& router, Backend& backend) {
    // These requests need no login: everybody may see stages and scores.
    router.Add("GET", "/vrask/gamestages/active/*", Access::Anybody, [&backend](const Call& call) {
        GameStageResponse response;
        for (const GameStageConfig& stage : backend.Tables.GameStageDB().GetGameStageConfigs())
            if (backend.Rooms.IsAvailableTo(call.Ids[0], stage))
                response.GameStages.push_back(
                    {stage.Id, stage.TimeStart, stage.TimeEnd, backend.Rooms.IsUnlockedFor(call.Ids[0], stage)});
        return Json(response);
    });
    router.Add("GET", "/vrask/score/gamestages/*", Access::Anybody, [&backend](const Call& call) {
        GameStageScoreResponse response;
        std::map<uint16_t, FishBookEntryProfile> book;
        for (const Row& row :
             backend.Data.Select("SELECT species, scale, level FROM fish_book WHERE uid = ?", {call.Ids[0]})) {
            auto species = uint16_t(row.Number(0));
            book[species] = {species, FishUtil::FishScaleIntToFloat(int(row.Number(1))), 0, int(row.Number(2))};
        }
        for (const GameStageConfig& stage : backend.Tables.GameStageDB().GetGameStageConfigs())
            response.Scores.push_back(ScoreOf(backend.Tables, stage, book));
        return Json(response);
    });
}

}
