// Events in which all of a room take part, together or against each other.
#include "gamedata/fish_util.h"
#include "server/game/room.h"

namespace tidewake::server {

void Room::TickActivity() {
    int64_t now = DateTime::UtcNow().UnixSeconds();
    if (_activity && !_activity->IsFinalized &&
        (now >= _activity->End || (_activity->Config->EndsOnGoal && _activity->IsWon()))) {
        _activity->IsFinalized = true;
        _activity->End = std::min(_activity->End, now);
        for (auto& [id, client] : _clients) {
            TellActivity(*client);
            if (!_activity->Pays(client->Uid)) continue;
            _data.Store.Together([&] {
                client->Chests->Add(client->Chests->NextReward());
                client->Chests->CountReward();
            });
            TellChestSlots(*client);
        }
    }
    if (_mode.DisableActivities || (_activity && (!_activity->IsFinalized || now < _activity->End + _activity->Rest)))
        return;
    bool isQuick = _activities < _data.Rules.QuickActivities;
    if (auto next = Activity::Announce(_data, _stage, int(_clients.size()), isQuick)) {
        ++_activities;
        _activity = std::move(next);
        for (auto& [id, client] : _clients) TellActivity(*client);
    }
}

const FishConfig* Room::WantedSpecies() const {
    return _activity && !_activity->IsFinalized ? _activity->Target : nullptr;
}

void Room::TellActivity(Client& client) {
    Tell(client, [&](auto& b) {
        const Activity& now = *_activity;
        std::vector<flatbuffers::Offset<wire::ActivityEntry>> ranking;
        for (const ActivityEntry& entry : now.Ranking)
            ranking.push_back(wire::CreateActivityEntry(b, b.CreateString(entry.UID), entry.Score));
        GoodsInventory reward;
        if (!now.IsFinalized || now.Pays(client.Uid))
            reward = GoodsItem(GoodsType::Chest, client.Chests->NextReward(), 1);
        return wire::CreateMessageActivityUpdate(
            b, now.Config->HashedID(), uint32_t(now.Start % 86400), uint32_t(now.End % 86400),
            now.Target ? now.Target->HashedId() : uint16_t(0), uint8_t(now.TargetAmount), uint8_t(now.Progress),
            now.IsFinalized, b.CreateVector(ranking), b.CreateVectorOfStructs(ToNet(reward)));
    });
}

void Room::OnCatch(Client& client, const FishConfig& fish, float scale, int coins) {
    if (_activity && _activity->Count(client.Uid, fish, scale, coins))
        for (auto& [id, other] : _clients) TellActivity(*other);
    const BaitConfig* bait = _data.Tables.BaitDB().GetConfigByHashedId(client.Line.Bait);
    Deed deed{.Rarity = fish.Rarity,
              .Rating = FishUtil::ComputeRatingFromFactor(scale),
              .Element = fish.Element,
              .IsPremium = bait && bait->IsPremium,
              .Multiplier = client.Line.Multiplier};
    for (auto [objective, amount] : {std::pair{MissionObjective::CatchFish, 1}, {MissionObjective::SellFish, coins}}) {
        deed.Objective = objective;
        deed.Amount = amount;
        Count(client, deed);
    }
    TellMissions(client, client.Missions->Measure());
}

}
