// Activities: goals that all players in a room share, and contests between them.
#include "server/game/room.h"

#include <set>

namespace tidewake::server {

void Room::TickActivity() {
    int64_t now = DateTime::UtcNow().UnixSeconds();
    // An activity that ends when its goal is reached lasts at least TIME_FOR_ONE seconds, unless every real player has
    // already landed a fish for it. Otherwise, a few players who began with a fish on the hook could leave the others
    // without a prize.
    constexpr int64_t TIME_FOR_ONE = 60; // seconds to land a fish
    auto isReached = [&] {
        auto shares = [&](auto& entry) { return entry.second->IsSimulated || _activity->Pays(entry.second->Uid); };
        return _activity->Config->EndsOnGoal && _activity->IsWon() &&
               (now >= _activity->Start + TIME_FOR_ONE || std::ranges::all_of(_clients, shares));
    };
    if (_activity && !_activity->IsFinalized && (now >= _activity->End || isReached())) {
        _activity->IsFinalized = true;
        _activity->End = std::min(_activity->End, now);
        PayActivity();
    }
    if (_mode.DisableActivities || (_activity && (!_activity->IsFinalized || now < _activity->End + _activity->Rest)))
        return;
    bool isQuick = _activities < _data.Rules.QuickActivities;
    // The goal grows with the number of fish landed in this room since the last announcement, so that slow and fast
    // players reach it equally often. If there are simulated players, it is at least what they and one average player
    // catch. Otherwise, they would reach it alone while a real player changes gear. Without them, it is a little less
    // than what the players have landed, because one or two players can simply be unlucky. Before a room's first
    // activity, nobody has landed anything yet, so each player counts as an average one.
    constexpr double USUAL_CATCH = 12.5; // fish that an average player lands in ActivityRunSeconds
    int players = int(_clients.size()), landed = 0, simulated = 0;
    for (auto& [id, client] : _clients) (client->IsSimulated ? simulated : landed) += client->Landed;
    double usual = USUAL_CATCH * std::max(1.0, Clock::Seconds() - _announcedAt) / _data.Rules.ActivityRunSeconds;
    double pace = players == HumanCount() ? std::max(0.25, landed / usual - 0.25)
                                          : simulated / usual + std::max(1.0, landed / usual);
    if (isQuick && !_activities) pace = players;
    if (auto next = Activity::Announce(_data, _stage, players, pace, isQuick)) {
        ++_activities;
        _activity = std::move(next);
        _announcedAt = Clock::Seconds();
        for (auto& [id, client] : _clients) {
            client->Landed = 0;
            SendActivity(*client);
        }
    }
}

// Without a RewardChestID, the first prizes come from FirstChests. After those, ChestCycle repeats.
GoodsItem Room::NextPrize(const std::string& uid) const {
    if (const std::string& chest = _activity->Config->RewardChestID; !chest.empty())
        return {GoodsType::Chest, CRC::CRC16(chest), 1};
    const ServerRules& rules = _data.Rules;
    size_t first = rules.FirstChests.size(), cycle = rules.ChestCycle.size(), won = 0;
    for (auto& row : _data.Store.Select("SELECT rewards FROM chest_counts WHERE uid = ?", {uid}))
        won = size_t(row.Number(0));
    std::string chest = won < first ? rules.FirstChests[won] : cycle ? rules.ChestCycle[(won - first) % cycle] : "";
    return {GoodsType::Chest, CRC::CRC16(chest), 1};
}

// Sends everybody the results, and the winners their prizes. Winners who have left, or whose connection has been silent
// for a moment, get theirs by mail.
void Room::PayActivity() {
    constexpr double A_MOMENT = 2; // seconds
    std::set<std::string> winners;
    for (const ActivityEntry& entry : _activity->Ranking)
        if (_activity->Pays(entry.UID)) winners.insert(entry.UID);
    for (auto& [id, client] : _clients) {
        bool wins = Clock::Seconds() <= client->LastHeard + A_MOMENT && winners.erase(client->Uid);
        SendActivity(*client, wins);
        if (wins) GivePrize(*client);
    }
    for (const std::string& uid : winners) {
        _data.Store.InTransaction([&] { Player::SendMail(_data.Store, uid, "txt_mailPrize", TakePrize(uid)); });
        OnMail(uid);
    }
}

GoodsItem Room::TakePrize(const std::string& uid) {
    GoodsItem chest = NextPrize(uid);
    // Don't count a chest that the activity names. Otherwise, the player would miss one of the usual chests.
    if (_activity->Config->RewardChestID.empty())
        _data.Store.Change("INSERT INTO chest_counts (uid, rewards) VALUES (?, 1) "
                           "ON CONFLICT DO UPDATE SET rewards = rewards + 1",
                           {uid});
    return chest;
}

void Room::GivePrize(Client& winner) {
    _data.Store.InTransaction([&] {
        GoodsItem chest = TakePrize(winner.Uid);
        winner.Profile.Exchange({}, chest);
        winner.Prize = chest.ID;
        winner.SendChestSlots();
    });
}

const FishConfig* Room::WantedSpecies() const {
    return _activity && !_activity->IsFinalized ? _activity->Target : nullptr;
}

void Room::SendActivity(Client& client, bool hasPrize) {
    client.SendMessage([&](auto& b) {
        const Activity& now = *_activity;
        std::vector<flatbuffers::Offset<wire::ActivityEntry>> ranking;
        for (const ActivityEntry& entry : now.Ranking)
            ranking.push_back(wire::CreateActivityEntry(b, b.CreateString(entry.UID), entry.Score));
        GoodsInventory reward;
        if (hasPrize) reward = NextPrize(client.Uid);
        return wire::CreateMessageActivityUpdate(
            b, now.Config->HashedID(), uint32_t(now.Start % 86400), uint32_t(now.End % 86400),
            now.Target ? now.Target->HashedId() : uint16_t(0), uint8_t(now.TargetAmount), uint8_t(now.Progress),
            now.IsFinalized, b.CreateVector(ranking), b.CreateVectorOfStructs(ToNet(reward)));
    });
}

void Room::CountForActivity(const Client& client, const FishConfig& fish, float scale, int coins) {
    if (_activity && _activity->Count(client.Uid, fish, scale, coins))
        for (auto& [id, other] : _clients) SendActivity(*other);
}

}
