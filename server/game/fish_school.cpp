#include "server/game/fish_school.h"

#include "common/collections.h"
#include "engine/clock.h"
#include "gamedata/fish_util.h"
#include "server/game/room.h"

namespace tidewake::server {

namespace {
constexpr float EDGE = 3;            // world units that fish keep from the ends of the water
constexpr float REACH = 0.4f;        // of a mouth
constexpr float LOSES_INTEREST = 2;  // times the distance it notices from
constexpr float TIME_TO_BITE = 0.3f; // seconds; players see fish as late as that
}

FishSchool::FishSchool(Room& room, const ServerData& data)
    : _room(room)
    , _data(data)
    , _random(Random::Global().Next()) {
    const GameStageConfig& stage = room.Stage();
    if (const FishFilterConfig* filter = data.Tables.FishFilterDB().GetConfig(stage.FishFilterID))
        _species = data.Tables.FishDB().GetConfigsForFishIDs(filter->FishIDs);
    for (auto& spawn : data.Rules.Spawns)
        if (spawn.GameStageID == stage.Id) _weights = spawn.Weights;
    for (int i = 0; i < stage.MaxFishSpawned; ++i) Appear(Anywhere());
}

const FishConfig* FishSchool::ChooseSpecies(bool special, Rarity least) {
    std::map<int, std::vector<const FishConfig*>> byRarity;
    for (const FishConfig* fish : _species)
        if (fish->SpecialFish() == special && fish->Rarity >= least) byRarity[int(fish->Rarity)].push_back(fish);
    auto weight = [&](int rarity) {
        return special ? 1 : rarity >= 1 && rarity <= int(_weights.size()) ? _weights[size_t(rarity - 1)] : 0;
    };
    WeightedList<const std::vector<const FishConfig*>*> choices;
    for (auto& [rarity, fishes] : byRarity) choices.Add(&fishes, weight(rarity));
    auto* drawn = choices.Pick(_random);
    return drawn ? ListExtension::PickOne(*drawn, _random) : nullptr;
}

bool FishSchool::IsWatched(float x) const {
    return std::ranges::any_of(_room.Clients(), [x](auto& client) {
        return std::abs(client.second->CameraX - x) < float(client.second->ViewWidth) / 2 + 2;
    });
}

void FishSchool::Appear(float x, Rarity least) {
    const GameStageConfig& stage = _room.Stage();
    int specials = 0;
    for (auto& [id, entity] : _room.Entities()) specials += entity.Fish && entity.Fish->Species->SpecialFish();
    bool special = specials < stage.MaxSpecialFishSpawned && _random.Float(0, 1) < _data.Rules.SpecialFishShare;
    const FishConfig* species = ChooseSpecies(special, least);
    if (!species && special) species = ChooseSpecies(special = false, least);
    if (const FishConfig* wanted = _room.WantedSpecies();
        wanted && !special && wanted->Rarity >= least && _random.Float(0, 1) < _data.Rules.WantedFishShare)
        species = wanted;
    if (!species) return;

    Fish fish{.Species = species};
    fish.Scale = std::min(1 + std::pow(_random.Float(0, 1), _data.Rules.ScaleExponent), 1.999f);
    if (const FishCollisionConfig* outline = _data.Tables.FishCollisionsDB().GetConfig(species->Id))
        fish.Snout = -outline->MouthOffset.X * FishUtil::DrawnScale(fish.Scale); // the drawings face left
    fish.HitPoints = fish.MaxHitPoints = FishUtil::FullHitPoints(*species, fish.Scale, stage);
    fish.LeavesAt = Clock::Seconds() + _random.Float(float(stage.FishLifetimeMin), float(stage.FishLifetimeMax));
    fish.Pace = species->MaxSpeed * _random.Float(0.25f, 0.45f);
    // Common fish come to any hook, as do those that everybody looks for; rare ones to few that hang near a boat.
    float shyness = _data.Rules.Shyness * (float(species->Rarity) - 1);
    if (shyness > 0 && !special && least == Rarity::None && species != _room.WantedSpecies())
        fish.KeepsAway = _data.Rules.ShyDistance * std::pow(_random.Float(0, 1), 1 / shyness);
    fish.Position = fish.Goal = {x, -_random.Float(float(stage.WaterMinDepth), float(stage.WaterMaxDepth))};
    _room.SpawnFish(fish);
}

void FishSchool::CallShoal(float x, Rarity least) {
    constexpr int FISH = 10;
    constexpr float AROUND = 8; // world units
    float half = float(_room.Stage().WorldWidth) / 2 - EDGE;
    for (int i = 0; i < FISH; ++i) Appear(std::clamp(x + _random.Float(-AROUND, AROUND), -half, half), least);
}

float FishSchool::Anywhere() {
    float half = float(_room.Stage().WorldWidth) / 2 - EDGE;
    return _random.Float(-half, half);
}

// Where players fish, more come: they take out more.
float FishSchool::OutOfSight() {
    constexpr float SHARE_NEAR_PLAYERS = 0.5f, NEAR = 6; // world units beyond the edge of a view
    float half = float(_room.Stage().WorldWidth) / 2 - EDGE, x = 0;
    for (int i = 0; i < 8; ++i) {
        x = Anywhere();
        if (_random.Float(0, 1) < SHARE_NEAR_PLAYERS) {
            auto near = std::next(_room.Clients().begin(), _random.Int(0, int(_room.Clients().size())));
            float away = float(near->second->ViewWidth) / 2 + _random.Float(2, NEAR);
            x = std::clamp(near->second->CameraX + (_random.Int(0, 2) ? away : -away), -half, half);
        }
        if (!IsWatched(x)) break;
    }
    return x;
}

void FishSchool::Tick() {
    double now = Clock::Seconds();
    int count = 0;
    std::vector<uint32_t> leaving;
    std::vector<wire::SyncEntityState> states;
    ++_sequence;
    for (auto& [id, entity] : _room.Entities()) {
        if (!entity.Fish) continue;
        Fish& fish = *entity.Fish;
        ++count;
        if (entity.Owner) continue; // it hangs on a hook, and that player swims it
        if (now > fish.LeavesAt && !fish.Angler) {
            leaving.push_back(id);
            continue;
        }
        if (fish.Angler)
            Approach(entity, fish);
        else
            Wander(fish);
        if (entity.Owner) continue; // it has just bitten
        fish.Position += fish.Velocity * TICK;
        float heading = fish.Ahead.Angle() + 180; // the drawings face left
        entity.Last = {id, _sequence, ToNet(fish.Position), NetworkMessageUtil::RotToNet(heading)};
        states.push_back(entity.Last);
    }
    _room.TellStates(states);
    for (uint32_t id : leaving) _room.Despawn(id);
    if (count < _room.Stage().MaxFishSpawned && now > _nextAt) {
        _nextAt = now + _data.Rules.SpawnSeconds;
        Appear(OutOfSight());
    }
}

void FishSchool::Wander(Fish& fish) {
    const GameStageConfig& stage = _room.Stage();
    if ((fish.Goal - fish.Position).Length() < 0.5f) {
        float half = float(stage.WorldWidth) / 2 - EDGE;
        fish.Goal = {std::clamp(fish.Position.X + _random.Float(-10, 10), -half, half),
                     std::clamp(fish.Position.Y + _random.Float(-2, 2), -float(stage.WaterMaxDepth),
                                -float(stage.WaterMinDepth))};
        // Some drift towards a hook, so that nobody waits long.
        constexpr float FROM = 20, SHARE = 0.6f; // world units; of the fish that are as near
        for (auto& [id, client] : _room.Clients())
            if (client->Line.IsFree() && (client->Line.Hook - fish.Position).Length() < FROM &&
                WouldTake(fish, *client) && _random.Float(0, 1) < SHARE)
                fish.Goal = client->Line.Hook;
    }
    Vec2 wanted = (fish.Goal - fish.Position).Normalized() * fish.Pace;
    fish.Velocity += (wanted - fish.Velocity) * 0.15f;
    fish.Ahead = fish.Velocity;
    LookForHook(fish);
}

bool FishSchool::IsBeginner(const Client& client) const { return _room.Mode().IsTutorial && !client.Line.Bites; }

bool FishSchool::WouldTake(const Fish& fish, const Client& client) const {
    // Nobody sees fish before that lesson is over.
    if (!client.HasCompleted(TutorialID::ReelIn)) return false;
    // A beginner's first fish is one that anybody lands.
    if (IsBeginner(client) && fish.Species->Rarity != Rarity::Common) return false;
    // One that has bitten before is not shy any more.
    if (std::abs(client.Line.Hook.X - client.Line.CastFrom) < fish.KeepsAway && fish.LastAngler != client.Id)
        return false;
    // One far too strong would only tear hooks off.
    return !_room.Mode().AttackAndHP || _room.AttackOf(client) * _data.Rules.MaxBites >= fish.HitPoints;
}

void FishSchool::LookForHook(Fish& fish) {
    for (auto& [id, client] : _room.Clients()) {
        const FishingLine& line = client->Line;
        float radius = _data.Rules.NoticeRadius * (IsBeginner(*client) ? LOSES_INTEREST : 1);
        if (!line.IsFree() || (line.Hook - fish.Position).Length() > radius) continue;
        if (!WouldTake(fish, *client)) continue;
        float lure = 1;
        for (auto& bait : _data.Rules.Baits)
            if (CRC::CRC16(bait.BaitID) == line.Bait) lure = bait.Lure;
        float chance = _data.Rules.NoticeChance * std::pow(lure, float(fish.Species->Rarity) - 1) * TICK;
        if (Clock::Seconds() < line.TeasedUntil) chance *= _data.Rules.TeasedFactor;
        bool isSure = fish.LastAngler == id || IsBeginner(*client); // whose first fish comes soon
        if (!isSure && _random.Float(0, 1) > chance) continue;
        fish.Angler = id;
        fish.AtHook = 0;
        return;
    }
}

// Fast from afar, and the last bit no faster than a careful fish would.
void FishSchool::Approach(Entity& entity, Fish& fish) {
    constexpr float CAREFUL = 0.8f; // world units a second
    auto found = _room.Clients().find(fish.Angler);
    Client* client = found == _room.Clients().end() ? nullptr : found->second.get();
    Vec2 way = client ? client->Line.Hook + BaitConfig::BitePoint - fish.Position : Vec2();
    if (!client || !client->Line.IsFree() || way.Length() > LOSES_INTEREST * _data.Rules.NoticeRadius) {
        fish.Angler = 0;
        fish.Goal = fish.Position;
        return Wander(fish);
    }
    float distance = way.Length() - fish.Snout; // below 0 it lies over the hook, and backs off
    float speed = distance > 1 ? _data.Rules.ApproachSpeed : std::clamp(distance / TICK, -CAREFUL, CAREFUL);
    Vec2 wanted = way.Normalized() * speed;
    if (distance <= 1) wanted += client->Line.Velocity; // it keeps up with a moving hook
    wanted = wanted.Normalized() * std::min(wanted.Length(), _data.Rules.ApproachSpeed);
    fish.Velocity += (wanted - fish.Velocity) * (distance > 1 ? 0.3f : 0.7f);
    fish.Ahead = distance > 1 ? fish.Velocity : way;
    fish.AtHook = distance < REACH ? fish.AtHook + TICK : 0;
    if (fish.AtHook >= TIME_TO_BITE) _room.Bite(*client, entity);
}

}
