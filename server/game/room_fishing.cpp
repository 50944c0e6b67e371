// Casts, bites, catches and broken lines. Clients understand a catch only if its messages come in the order in which
// CollectHook sends them.
#include "engine/log.h"
#include "gamedata/fish_util.h"
#include "model/caught_fish.h"
#include "model/leaderboard_id.h"
#include "server/game/room.h"

namespace tidewake::server {

// ---- Checks against cheating. They allow for messages that are late, or arrive several at once.

Vec2 Room::BoatPosition(const Client& client) const { return FromNet(_entities.at(client.Boat).Last.position()); }

bool Room::IsInReach(const Client& client, Vec2 hook) const {
    constexpr float BEYOND = 8; // extra world units for the rod, a stretched line, and a boat that has moved on
    return (hook - BoatPosition(client)).Length() < client.Profile.Attribute(FishingAttribute::LineLength) + BEYOND;
}

// True if the reel can have landed the fish by now. Late messages can make one catch seem too early, but not several in
// a row.
bool Room::CanHaveLanded(Client& client) {
    constexpr float ROD = 2; // a hook this many world units from the boat has already reached the rod
    // CAST: minimum seconds between a catch and the next bite. EARLY: maximum seconds by which a catch may seem too
    // early.
    constexpr double CAST = 4, EARLY = 8;
    float speed = client.Profile.Attribute(FishingAttribute::ReelingSpeed);
    double soonest =
        std::max(client.LandedAt + CAST, client.Line.BittenAt) + std::max(0.f, client.Line.Way - ROD) / speed;
    if (Clock::Seconds() + EARLY < soonest) {
        LogWarning(client.Uid + " reels in faster than its reel allows");
        return false;
    }
    client.LandedAt = soonest;
    return true;
}

void Room::CastLine(Client& client) {
    FishingLine& line = client.Line;
    if (line.IsOut) return;
    Profile& profile = client.Profile;
    const BaitConfig* bait = _data.Tables.BaitDB().GetConfigByHashedId(line.Bait);
    if (!bait) return;
    line.Multiplier = 1;
    if (!bait->IsInfinite) {
        int used = std::min<int>(client.BaitMultiplier(), profile.Amount(GoodsType::Bait, line.Bait));
        if (!used) // refuse the cast: nothing bites on a bare hook
            return profile.Correct(GoodsItem(GoodsType::Bait, line.Bait, 0));
        profile.Exchange(GoodsItem(GoodsType::Bait, line.Bait, used));
        line.Multiplier = uint16_t(used);
    }
    line.IsOut = true;
    line.CastFrom = line.Hook.X;
    SendToAll([&](auto& b) { return wire::CreateMessageLineCast(b, client.Boat, line.Multiplier); }, &client);
}

// Undoes a cast that the client made with its old hook, before it knew of the new one. The new hook is still at the
// rod.
void Room::TakeBackCast(Client& client) {
    FishingLine& line = client.Line;
    if (!line.IsOut || line.Fish || line.InWaterSince) return;
    line.IsOut = false;
    const BaitConfig* bait = _data.Tables.BaitDB().GetConfigByHashedId(line.Bait);
    if (bait && !bait->IsInfinite) client.Profile.Exchange({}, GoodsItem(GoodsType::Bait, line.Bait, line.Multiplier));
}

// Returns the rod's attack, plus the bait's unless the player has run out of it.
int Room::AttackOf(const Client& client) const {
    const BaitConfig* bait = _data.Tables.BaitDB().GetConfigByHashedId(client.Line.Bait);
    bool isThere =
        bait && (client.Line.IsOut || bait->IsInfinite || client.Profile.Amount(GoodsType::Bait, client.Line.Bait) > 0);
    return int(client.Profile.Attribute(FishingAttribute::LineTensionMax)) + (isThere ? bait->Boost : 0);
}

void Room::Bite(Client& client, Entity& entity) {
    Fish& fish = *entity.Fish;
    const Profile& profile = client.Profile;
    bool isCritical = Random::Global().Float(0, 100) < profile.Attribute(FishingAttribute::CriticalHit);
    float damage = float(AttackOf(client)) * (isCritical ? _data.Rules.CriticalFactor : 1);
    int level = _mode.FishUpgrade ? profile.Fish(entity.Type).Level : 0;
    float bonus = profile.Attribute(FishingAttribute::GrowFish) / 100 + FishUtil::GetFishSizeBonus(level);

    client.Line.Fish = entity.Id;
    client.Line.BittenAt = Clock::Seconds();
    client.Line.Way = (client.Line.Hook - BoatPosition(client)).Length();
    ++client.Line.Bites;
    entity.Owner = client.Id;
    for (auto& [id, other] : _entities) { // the other fish stop following, even if the player casts again at once
        if (!other.Fish || other.Fish->Angler != client.Id) continue;
        other.Fish->Angler = 0;
        other.Fish->Goal = other.Fish->Position;
    }
    fish.Origin = fish.Position.X - fish.Carried;
    fish.HitPoints = _mode.AttackAndHP ? std::max(0, fish.HitPoints - int(damage)) : 0;
    client.HasMetTooStrongFish |= fish.HitPoints > 0;
    SendToAll([&](auto& b) { return wire::CreateMessageEntityUpdate(b, entity.Id, client.Id); });
    SendToAll([&](auto& b) {
        auto hundredths = uint8_t(RoundToWhole(double(100 * std::clamp(bonus, 0.f, 1.f))));
        return wire::CreateMessageFishHooked(b, client.Hook, entity.Id, int16_t(std::min(damage, 32767.f)), hundredths,
                                             isCritical);
    });
    client.Line.Bonus = std::clamp(bonus, 0.f, 1.f);
    if (!isCritical) return;
    client.Count({.Objective = MissionObjective::CritFish, .Rarity = fish.Species->Rarity});
    if (profile.Attribute(FishingAttribute::CritStun) > 0)
        client.Count({.Objective = MissionObjective::StunFish, .Rarity = fish.Species->Rarity});
}

// Returns the hooked fish, if any, to the sea: the line broke, the player left, or CollectHook refused the catch.
void Room::SetFree(Client& client) {
    auto found = _entities.find(std::exchange(client.Line.Fish, 0u));
    if (found == _entities.end()) return;
    Entity& entity = found->second;
    Fish& fish = *entity.Fish;
    entity.Owner = 0;
    fish.LastAngler = client.Id;
    // Its time may have run out while it was on the hook.
    constexpr double STAYS = 20; // least number of seconds until the fish leaves
    fish.LeavesAt = std::max(fish.LeavesAt, Clock::Seconds() + STAYS);
    // Limit how far fishing lines can drag a fish in total, whatever positions clients report. LINE exceeds the length
    // of every fishing line.
    constexpr float LINE = 20; // world units
    fish.Position = {std::clamp(fish.Position.X, fish.Origin - LINE, fish.Origin + LINE),
                     std::clamp(fish.Position.Y, -float(_stage.WaterMaxDepth), -float(_stage.WaterMinDepth))};
    fish.Carried = fish.Position.X - fish.Origin;
    fish.Goal = fish.Position;
    fish.Velocity = {};
    if (!_mode.AttackAndHP) fish.HitPoints = fish.MaxHitPoints;
    SendToAll([&](auto& b) { return wire::CreateMessageEntityUpdate(b, entity.Id, 0); });
    SendToAll([&](auto& b) { return wire::CreateMessageFishStatusUpdate(b, entity.Id, int16_t(fish.HitPoints)); });
}

// The line may break with or without a fish on the hook; the client doesn't say which.
void Room::BreakLine(Client& client) {
    if (!client.Line.IsOut) return;
    client.Count({.Objective = MissionObjective::LineBreak});
    auto fish = _entities.find(client.Line.Fish);
    SetFree(client);
    if (fish != _entities.end()) _school.Flee(*fish->second.Fish, BoatPosition(client).X);
    if (fish != _entities.end() && !fish->second.Fish->TornHook) { // the fish takes the hook along
        fish->second.Fish->TornHook = ++_lastEntity;
        fish->second.Fish->TornHookType = client.Line.Bait;
        SendToAll([&](auto& b) {
            return wire::CreateMessageDecoratorSpawn(b, _lastEntity, fish->first, uint8_t(DecoratorKind::Hook),
                                                     client.Line.Bait);
        });
    }
    RenewHook(client);
}

void Room::CollectHook(Client& client, uint32_t fishId) {
    auto found = _entities.find(client.Line.Fish);
    // A fish with hit points left escapes, whatever the client says. So does one that was reeled in too fast.
    if (found == _entities.end() || client.Line.Fish != fishId || found->second.Fish->HitPoints > 0 ||
        !CanHaveLanded(client)) {
        SetFree(client);
        return RenewHook(client);
    }
    ++client.Landed;
    const Fish& fish = *found->second.Fish;
    Profile& profile = client.Profile;
    float scale = Lerp(fish.Scale, FishUtil::FishScaleMax, client.Line.Bonus);
    int value = _data.Rules.SaleValue(*fish.Species, scale, _stage);
    auto sellPlus = uint8_t(std::clamp(profile.Attribute(FishingAttribute::SellPlus), 0.f, 255.f));
    int coins =
        FishCatch{.FishValue = value, .SellPlus = sellPlus, .Multiplier = client.Line.Multiplier}.GetTotalCoins();
    if (coins == value * client.Line.Multiplier) sellPlus = 0; // the bonus is too small to change the price

    FishBookEntryProfile entry = profile.Fish(fish.Species->HashedId());
    bool isNew = entry.Scale == 0;
    int scoreIncrease = std::max(0, FishUtil::GetFisherScore(scale) - FishUtil::GetFisherScore(entry.Scale));
    entry.Scale = std::max(entry.Scale, scale);
    entry.Count = std::min(entry.Count + 1, 4095);
    int xp = std::clamp(_data.Rules.CatchXP(*fish.Species, scale, isNew), 1, 255);
    const PlayerLevelDatabase& levels = _data.Tables.PlayerLevelDB();
    int level = levels.GetLevel(_stage.GameModeID, profile.Xp());
    profile.ChangeFish(entry);
    profile.Exchange({}, GoodsItem(LootItem{LootID::Coin, coins}));
    int earned = std::exchange(xp, profile.AddXp(xp, _stage.GameModeID));

    SendToAll([&](auto& b) {
        return wire::CreateMessageFishCollected(b, client.Hook, fishId, scale, uint16_t(value), client.Line.Multiplier,
                                                uint8_t(scoreIncrease), uint8_t(xp), sellPlus);
    });
    if (levels.GetLevel(_stage.GameModeID, profile.Xp()) > level) {
        client.RewardLevel(); // after the catch, because clients show rewards in the order in which they arrive
        for (auto& [id, other] : _clients) SendInfo(*other, client);
    }
    client.UpdateScores(*fish.Species);
    // Several baits on one hook multiply the coins, but give no advantage in an activity.
    CountForActivity(client, *fish.Species, scale, coins / client.Line.Multiplier);
    client.CountCatch(*fish.Species, scale, coins, MissionEventWith(client.Line));
    // If no experience is added, as at the highest level, missions count the experience that the catch would have
    // earned.
    client.Count({.Objective = MissionObjective::XP, .Amount = xp ? xp : earned});
    client.Line.Fish = 0;
    RenewHook(client);
    Despawn(fishId);
}

MissionEvent Room::MissionEventWith(const FishingLine& line) const {
    const BaitConfig* bait = _data.Tables.BaitDB().GetConfigByHashedId(line.Bait);
    return {.IsPremium = bait && bait->IsPremium, .Multiplier = line.Multiplier};
}

// Each hook is cast once. Clients drop the old one when the new one appears.
void Room::RenewHook(Client& client) {
    _entities.erase(client.Hook);
    Vec2 boat = BoatPosition(client);
    // Missions count a cast only when its hook is replaced, because TakeBackCast can undo the cast until then. They
    // ignore casts whose hook is less than SWING seconds old: players need longer to cast, and a slow connection only
    // adds to that time.
    constexpr double SWING = 0.25; // seconds
    if (client.Line.IsOut && Clock::Seconds() >= client.Line.Since + SWING) {
        MissionEvent cast = MissionEventWith(client.Line);
        cast.Objective = MissionObjective::CastBait;
        client.Count(cast);
    }
    const BaitConfig* bait = _data.Tables.BaitDB().GetConfigByHashedId(client.Profile.Bait());
    bool isSpent = bait && !bait->IsInfinite && !client.Profile.Amount(GoodsType::Bait, bait->HashedId());
    // Good bait that is used up stays selected, so that the client offers to buy more at the next cast. Players who
    // haven't had the lesson about bait go back to the basic bait.
    if (!bait || (isSpent && !client.HasCompleted(TutorialID::Bait)))
        client.Profile.SetBait(CRC::CRC16(_stage.BaseBait));
    client.Line = {.Bait = client.Profile.Bait(),
                   .Hook = {boat.X, 1},
                   .Bites = client.Line.Bites,
                   .BittenAt = client.Line.BittenAt};
    client.Hook = Spawn(client, EntityKind::Hook, client.Line.Bait, client.Line.Hook).Id;
}

}
