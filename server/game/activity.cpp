#include "server/game/activity.h"

#include "common/collections.h"
#include "common/date_time.h"
#include "engine/random.h"
#include "gamedata/fish_util.h"
#include "protocol/pending_request.h"

namespace tidewake::server {

constexpr int MOST_TOLD = 255; // the highest TargetAmount, because clients receive it as one byte

std::optional<Activity> Activity::Announce(const ServerData& data, const GameStageConfig& stage, int players,
                                           double pace, bool isQuick) {
    const ServerRules& rules = data.Rules;
    double runs = isQuick ? rules.QuickActivityRunSeconds : rules.ActivityRunSeconds; // seconds
    Activity round;
    round.Start = DateTime::UtcNow().UnixSeconds() +
                  (isQuick ? rules.QuickActivityAnnounceSeconds : rules.ActivityAnnounceSeconds);
    round.End = round.Start + int64_t(runs);
    round.Rest = isQuick ? rules.QuickActivityRestSeconds : rules.ActivityRestSeconds;
    // Don't announce an activity that would run past midnight, see activity.h. LATE: how many seconds a client's clock
    // may be wrong, or a message may be late.
    constexpr auto LATE = int64_t(LONGEST_SILENCE);
    if ((DateTime::UtcNow().UnixSeconds() - LATE) / 86400 != (round.End + LATE) / 86400) return {};
    WeightedList<const ActivityConfig*> kinds;
    for (const ActivityConfig& kind : data.Tables.ActivityDB().GetConfigs())
        if (players >= kind.MinPlayers && players <= kind.MaxPlayers) kinds.Add(&kind, std::max(0, kind.RandomWeight));
    round.Config = kinds.Pick();
    round.Winners = data.Tables.KeyValueDB().GetContestWinners();
    if (!round.Config) return {};
    double usual = round.Config->TargetAmountBase + pace * round.Config->TargetAmountPlayerMult;
    double part = runs / rules.ActivityRunSeconds;
    if (isQuick) part *= round.Config->SpecificFish ? rules.QuickSpeciesTarget : rules.QuickFishTarget;
    round.TargetAmount = std::clamp(int(usual * part), 1, MOST_TOLD);
    if (round.Config->SpecificFish) {
        std::vector<const FishConfig*> wanted; // species that everybody can catch
        if (const FishFilterConfig* filter = data.Tables.FishFilterDB().GetConfig(stage.FishFilterID))
            for (const FishConfig* fish : data.Tables.FishDB().GetConfigsForFishIDs(filter->FishIDs))
                if (!fish->SpecialFish() && fish->Rarity <= Rarity::Uncommon) wanted.push_back(fish);
        if (wanted.empty()) return {};
        round.Target = wanted[size_t(Random::Global().Int(0, int(wanted.size())))];
    }
    return round;
}

bool Activity::Count(const std::string& uid, const FishConfig& fish, float scale, int coins) {
    int64_t now = DateTime::UtcNow().UnixSeconds();
    if (IsFinalized || now < Start || now >= End || (Target && Target->HashedId() != fish.HashedId()) ||
        fish.Rarity < Config->MinFishRarity)
        return false;
    auto entry = std::ranges::find(Ranking, uid, &ActivityEntry::UID);
    if (entry == Ranking.end()) entry = Ranking.insert(Ranking.end(), {uid, 0});
    switch (Config->ScoreType) {
    case ActivityScoreType::Coins:
    case ActivityScoreType::CoinsTotal: entry->Score += coins; break;
    case ActivityScoreType::Scale: entry->Score = std::max(entry->Score, FishUtil::FishScaleFloatToInt(scale)); break;
    case ActivityScoreType::None:
    case ActivityScoreType::Count: ++entry->Score; break;
    }
    std::ranges::stable_sort(Ranking, std::greater(), &ActivityEntry::Score);
    Progress += !IsWon();
    return true;
}

bool Activity::Pays(const std::string& uid) const {
    auto entry = std::ranges::find(Ranking, uid, &ActivityEntry::UID);
    return entry != Ranking.end() && IsWon() && (Config->IsCoop || entry - Ranking.begin() < Winners);
}

}
