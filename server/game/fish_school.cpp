#include "server/game/fish_school.h"

#include "common/collections.h"
#include "engine/clock.h"
#include "gamedata/fish_util.h"
#include "server/game/room.h"

namespace tidewake::server {

namespace {
constexpr float EDGE = 3;           // world units that fish keep from the ends of the water
constexpr float REACH = 0.4f;       // world units between mouth and hook at which a fish can bite
constexpr float LOSES_INTEREST = 2; // a fish loses interest in hooks beyond this many times NoticeRadius
// Seconds that a fish stays at the hook before it bites. Clients show fish 0.3 seconds late, so players see the fish
// reach the hook at the moment of the bite.
constexpr float TIME_TO_BITE = 0.3f;

// False if the fish would have to leave the water to bite. Some species have their mouth near the middle of their body.
bool CanReach(const Fish& fish, const FishingLine& line) {
    return fish.LeastDepth + line.Hook.Y + BaitConfig::BitePoint.Y < fish.Snout + REACH;
}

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
    for (int i = 0; i < stage.MaxFishSpawned; ++i) Appear(Rarity::None);
}

float FishSchool::BitesOf(const Client& client, int hitPoints) const {
    return _room.Mode().AttackAndHP ? float(hitPoints) / float(_room.AttackOf(client)) : 0;
}

// Picks a random species of at least this rarity or, if there is none, of the highest rarity available. If there is a
// host, picks only from the species that the host's rod can hold. Leaves out the species that an activity asks for:
// Appear adds it with a fixed probability, so that it is equally common on all stages.
const FishConfig* FishSchool::ChooseSpecies(bool special, Rarity least, const Client* host) {
    std::map<Rarity, std::vector<const FishConfig*>> byRarity;
    auto weight = [&](Rarity rarity) {
        return special ? 1 : size_t(rarity) <= _weights.size() ? _weights[size_t(rarity) - 1] : 0;
    };
    auto holds = [&](const FishConfig& fish) {
        return !host || BitesOf(*host, FishUtil::FullHitPoints(fish, FishUtil::FishScaleMin, _room.Stage())) <= 1;
    };
    for (const FishConfig* fish : _species)
        if (fish->SpecialFish() == special && weight(fish->Rarity) > 0 && holds(*fish) && fish != _room.WantedSpecies())
            byRarity[fish->Rarity].push_back(fish);
    if (byRarity.empty()) return nullptr;
    // If this stage has no species of at least the wanted rarity, add species of exactly that rarity from the other
    // stages of this world.
    if (byRarity.rbegin()->first < least)
        for (const FishConfig& fish : _data.Tables.FishDB().GetConfigs())
            if (fish.WorldId == _species[0]->WorldId && fish.Rarity == least && !fish.SpecialFish() && holds(fish))
                byRarity[least].push_back(&fish);
    least = std::min(least, byRarity.rbegin()->first);
    WeightedList<const std::vector<const FishConfig*>*> choices;
    for (auto& [rarity, fishes] : byRarity)
        if (rarity >= least) choices.Add(&fishes, std::max(1, weight(rarity)));
    std::vector<const FishConfig*> drawn = *choices.Pick(_random), unseen;
    if (host && special) // prefer species that the host's fish book lacks
        for (const FishConfig* fish : drawn)
            if (!host->Profile.Fish(fish->HashedId()).Scale) unseen.push_back(fish);
    return ListExtension::PickOne(unseen.empty() ? drawn : unseen, _random);
}

bool FishSchool::IsWatched(float x) const {
    return std::ranges::any_of(_room.Clients(), [x](auto& client) {
        return std::abs(client.second->CameraX - x) < float(client.second->ViewWidth) / 2 + 2;
    });
}

// Picks a random real player whose rod can hold a special fish. Null if there is none. Simulated players have no
// ViewWidth, because only real clients report one.
const Client* FishSchool::FindHostOfSpecialFish() {
    std::vector<const Client*> hosts;
    for (auto& [id, client] : _room.Clients())
        if (client->ViewWidth && ChooseSpecies(true, Rarity::None, client.get())) hosts.push_back(client.get());
    return ListExtension::PickOne(hosts, _random);
}

void FishSchool::Appear(Rarity least, const Client* host, bool isTooStrong) {
    const GameStageConfig& stage = _room.Stage();
    // Don't count special fish whose time is over. A player can keep such a fish near the hook for ever, which would
    // keep new ones away.
    int specials = 0;
    for (auto& [id, entity] : _room.Entities())
        specials += entity.Fish && entity.Fish->Species->SpecialFish() && entity.Fish->LeavesAt > Clock::Seconds();
    bool special =
        !host && specials < stage.MaxSpecialFishSpawned && _random.Float(0, 1) < _data.Rules.SpecialFishShare;
    if (special) host = FindHostOfSpecialFish();
    // Half of all fish appear near a random player and suit that player's rod, so that nobody has to wait long for a
    // bite.
    constexpr float SHARE_NEAR_PLAYERS = 0.5f;
    const Client* near = host;
    if (!near && !_room.Clients().empty() && _random.Float(0, 1) < SHARE_NEAR_PLAYERS)
        near = std::next(_room.Clients().begin(), _random.Int(0, int(_room.Clients().size())))->second.get();
    const FishConfig* species = ChooseSpecies(special, least, near);
    if (!species) { // the player's rod can hold none of the species: add any fish, not one called for the player
        host = nullptr;
        species = ChooseSpecies(special, least, nullptr);
    }
    const FishConfig* wanted = _room.WantedSpecies();
    if (wanted && !host && !special && wanted->Rarity >= least && _random.Float(0, 1) < _data.Rules.WantedFishShare)
        species = wanted;
    if (!species) return;

    Fish fish{.Species = species};
    fish.Scale = std::min(1 + std::pow(_random.Float(0, 1), _data.Rules.ScaleExponent), 1.999f);
    if (host) fish.Host = host->Id, fish.HostUid = host->Uid, fish.HostSeenAt = Clock::Seconds();
    // Limit the size, so that the host's rod can hold the fish. With isTooStrong, make the fish just too large instead.
    if (host && _room.Mode().AttackAndHP) {
        float largest = (float(_room.AttackOf(*host) + isTooStrong) - stage.FishPowerBoost) / species->FishPower;
        fish.Scale = std::min(isTooStrong ? 1.999f : fish.Scale, largest);
    }
    fish.LeastDepth = float(stage.WaterMinDepth);
    if (const FishCollisionConfig* outline = _data.Tables.FishCollisionsDB().GetConfig(species->Id)) {
        float drawn = FishUtil::DrawnScale(fish.Scale);
        fish.Snout = -outline->MouthOffset.X * drawn; // the drawings face left
        // Fish are drawn in front of boats, so a large one at the surface would hide the people in them. The depth
        // suffices even if the fish swims upright. The collider covers SHARE of the body, without the fins.
        constexpr float SHARE = 0.8f, FINS = 0.5f; // FINS in world units
        fish.HalfSize = Vec2{outline->CollisionSize.X, outline->CollisionSize.Y} * (drawn / SHARE / 2);
        float length = std::max(outline->CollisionSize.X, outline->CollisionSize.Y) / SHARE;
        fish.LeastDepth = std::clamp(length / 2 * drawn + FINS, fish.LeastDepth, float(stage.WaterMaxDepth));
    }
    fish.HitPoints = fish.MaxHitPoints = FishUtil::FullHitPoints(*species, fish.Scale, stage);
    fish.LeavesAt = Clock::Seconds() + _random.Float(float(stage.FishLifetimeMin), float(stage.FishLifetimeMax));
    // A called fish stays longer, because the player for whom it was called may still be busy with another fish.
    if (host) fish.LeavesAt += stage.FishLifetimeMax;
    fish.Pace = _random.Float(0.6f, 1.15f); // the species' MaxSpeed applies only on the hook
    // Common fish and the species that an activity asks for also take hooks close to the boat. Other fish usually need
    // a hook further away: the rarer the fish, the further.
    float shyness = _data.Rules.Shyness * (float(species->Rarity) - 1);
    if (isTooStrong) fish.MostBites = _data.Rules.MaxBites;
    if (least == Rarity::None && !special) {
        fish.MostBites = _data.Rules.MaxBites;
        if (shyness > 0 && species != wanted)
            fish.KeepsAway = _data.Rules.ShyDistance * std::pow(_random.Float(0, 1), 1 / shyness);
    }
    fish.Position = fish.Goal = {OutOfSight(near), -_random.Float(fish.LeastDepth, float(stage.WaterMaxDepth))};
    _room.SpawnFish(fish);
}

const ServerRules::Bait& FishSchool::RuleOf(uint16_t bait) const {
    static const ServerRules::Bait NONE{.Lure = 1};
    auto found = std::ranges::find(_data.Rules.Baits, bait, [](auto& rule) { return CRC::CRC16(rule.BaitID); });
    return found == _data.Rules.Baits.end() ? NONE : *found;
}

// Good bait may call a fish of the bait's own rarity from afar. A player who is due for the lesson about upgrading the
// rod gets one fish that is just too strong for the rod, because such fish are rare on the first stage. If the fish
// leaves before it bites, the next cast calls another.
void FishSchool::MaybeCall(const Client& client) {
    constexpr int STRONGEST = 32; // the most hit points that a fish can have, without the stage's FishPowerBoost
    int attack = _room.AttackOf(client), power = attack - int(_room.Stage().FishPowerBoost);
    auto waits = [&](auto& entity) {
        const std::optional<Fish>& fish = entity.second.Fish;
        return fish && fish->Host == client.Id && fish->HitPoints > attack;
    };
    if (!client.HasMetTooStrongFish && power < STRONGEST && client.IsDueForRodLesson() &&
        std::ranges::none_of(_room.Entities(), waits)) // no fish called for this lesson is still in the room
        // Without the stage's FishPowerBoost, fish of rarity N have 2^(N-1) to 2^N hit points, depending on their size.
        // Choose the rarity whose range contains the power of the player's rod.
        return Appear(Rarity(std::bit_width(unsigned(std::max(1, power)))), &client, true);
    const BaitConfig* bait = _data.Tables.BaitDB().GetConfigByHashedId(client.Line.Bait);
    if (bait && _random.Float(0, 1) < RuleOf(client.Line.Bait).CallChance) Appear(bait->Rarity, &client);
}

void FishSchool::Flee(Fish& fish, float boat) {
    constexpr float ASIDE = 4, DEEPER = 6; // world units
    constexpr double SECONDS = 0.9;
    float end = float(_room.Stage().WorldWidth) / 2 - EDGE;
    fish.Goal = {std::clamp(fish.Position.X + std::copysign(ASIDE, boat - fish.Position.X), -end, end),
                 std::max(fish.Position.Y - DEEPER, -float(_room.Stage().WaterMaxDepth))};
    fish.FleesUntil = Clock::Seconds() + SECONDS;
}

void FishSchool::ScareOff(Rarity below) {
    _scared = below;
    _scaredUntil = Clock::Seconds() + _data.Rules.ScareSeconds;
    std::vector<uint32_t> scared; // fish below this rarity, except those on a hook
    for (auto& [id, entity] : _room.Entities())
        if (entity.Fish && !entity.Owner && entity.Fish->Species->Rarity < below) scared.push_back(id);
    for (uint32_t id : scared) _room.Despawn(id);
}

float FishSchool::Anywhere() {
    float half = float(_room.Stage().WorldWidth) / 2 - EDGE;
    return _random.Float(-half, half);
}

// Returns the X of a place that nobody sees, near this player's boat or, for null, anywhere. It may lie beyond the end
// of the sea; the fish then swims in.
float FishSchool::OutOfSight(const Client* near) {
    // In world units. BODY: a fish this far beyond the end of the sea is completely out of sight. STEP: distance
    // between the places that are tried.
    constexpr float BODY = 2, STEP = 1;
    // The search goes in one direction. If all places up to FAR world units away are in some player's view, because the
    // room is full or a client claims to see everything, the fish appears SCREEN world units away, just off this
    // player's screen.
    constexpr float FAR = 40, SCREEN = 20;
    float end = float(_room.Stage().WorldWidth) / 2 + BODY;
    float from = near ? _room.BoatPosition(*near).X : Anywhere(), x = from, outwards = _random.Int(0, 2) ? 1.f : -1.f;
    while (IsWatched(x) && std::abs(x) < end) x += outwards * STEP;
    if (std::abs(x - from) > FAR) x = from + outwards * SCREEN;
    return x + outwards * _random.Float(0, ServerRules::FISH_COME_FROM - BODY - STEP);
}

void FishSchool::Tick() {
    double now = Clock::Seconds();
    int count = 0, strays = 0;
    std::vector<uint32_t> leaving;
    std::vector<wire::SyncEntityState> states;
    ++_sequence;
    for (auto& [id, client] : _room.Clients())
        if (client->Line.IsWaitingForBite() && !client->Line.InWaterSince) {
            client->Line.InWaterSince = now;
            MaybeCall(*client);
        }
    _bodies.clear();
    for (auto& [id, entity] : _room.Entities())
        if (entity.Fish) _bodies.push_back({entity.Fish->Position, entity.Fish->HalfSize});
    for (auto& [id, entity] : _room.Entities()) {
        if (!entity.Fish) continue;
        Fish& fish = *entity.Fish;
        count += !fish.Host; // fish called for a player don't count, or they would keep others from appearing
        if (!fish.Host || _room.Clients().contains(fish.Host)) fish.HostSeenAt = now;
        if (entity.Owner) continue; // the fish is on a hook, so the client of that hook's player moves it
        // Limit the called fish whose players have left. Otherwise, many new guests could fill the sea: each gets some
        // good bait as a gift, and it calls fish. But a player who has only lost the connection may soon be back.
        constexpr double ABSENCE = 10; // seconds
        bool isStray = now > fish.HostSeenAt + ABSENCE;
        strays += isStray;
        bool isTooMany = isStray && strays > _room.Stage().MaxFishSpawned;
        if ((now > fish.LeavesAt || isTooMany) && !fish.Angler) {
            leaving.push_back(id);
            continue;
        }
        constexpr float DART = 2; // share of the way to its goal that a fleeing fish covers per second, at first
        if (now < fish.FleesUntil)
            fish.Ahead = fish.Velocity = (fish.Goal - fish.Position) * DART;
        else if (fish.Angler)
            Approach(entity, fish);
        else
            Wander(fish);
        if (entity.Owner) continue; // it has just bitten
        // A fish that follows a hook upwards stops at its least depth. One that escaped above that depth sinks back.
        constexpr float SINKS = 1.5f; // world units a second
        float rise = std::max(-SINKS, (-fish.LeastDepth - fish.Position.Y) / TICK);
        fish.Velocity.Y = std::min(fish.Velocity.Y, rise);
        fish.Position += fish.Velocity * TICK;
        constexpr float TURN = 0.35f; // share of the remaining angle per tick; clients turn hooked fish about as fast
        float heading = NetworkMessageUtil::NetToRot(entity.Last.rotation());
        heading += std::remainder(fish.Ahead.Angle() + 180 - heading, 360.f) * TURN; // the drawings face left
        entity.Last = {id, _sequence, ToNet(fish.Position), NetworkMessageUtil::RotToNet(heading)};
        states.push_back(entity.Last);
    }
    for (auto& [id, client] : _room.Clients())
        if (!client->IsBehind()) client->SendStates(ChooseStates(states, *client));
    for (uint32_t id : leaving) _room.Despawn(id);
    if (count < _room.Stage().MaxFishSpawned && now > _nextAt) {
        _nextAt = now + _data.Rules.SpawnSeconds;
        Appear(now < _scaredUntil && _random.Int(0, 2) ? _scared : Rarity::None);
    }
}

// Leaves out two of three states of the fish that are out of the player's sight. Clients show all fish 0.3 seconds
// late, so even if such a fish comes into view, it swims smoothly.
std::vector<wire::SyncEntityState> FishSchool::ChooseStates(const std::vector<wire::SyncEntityState>& states,
                                                            const Client& client) const {
    std::vector<wire::SyncEntityState> chosen;
    std::ranges::copy_if(states, std::back_inserter(chosen), [&](const wire::SyncEntityState& state) {
        // in view, or up to half a screen away from it, because the view moves
        bool isNear = std::abs(FromNet(state.position()).X - client.CameraX) < float(client.ViewWidth);
        return isNear || (_sequence + state.entity_id()) % 3 == 0;
    });
    return chosen;
}

// Returns the distance from this fish's goal to the nearest goal of another fish.
float FishSchool::SpaceAround(const Fish& fish) const {
    float space = 1e6f;
    for (auto& [id, entity] : _room.Entities())
        if (entity.Fish && &*entity.Fish != &fish) space = std::min(space, (entity.Fish->Goal - fish.Goal).Length());
    return space;
}

// Returns the velocity with which a fish avoids others, because fish at the same place hide each other.
Vec2 FishSchool::VelocityAside(const Fish& fish) const {
    constexpr float BETWEEN = 1; // world units that a fish wants between its body and others
    constexpr float MOST = 1.5f; // world units a second, along and up
    constexpr float URGENCY = 6; // world units a second if both fish are at the same place, before the limit MOST
    Vec2 aside;
    for (const Body& other : _bodies) {
        Vec2 away = fish.Position - other.Position, space = fish.HalfSize + other.HalfSize + Vec2{BETWEEN, BETWEEN};
        float x = std::abs(away.X) / space.X, y = std::abs(away.Y) / space.Y;
        if (x >= 1 || y >= 1 || away == Vec2()) continue; // too far away, or the fish itself
        bool isAbove = away.Y == 0 ? away.X > 0 : away.Y > 0;
        aside += Vec2{away.X > 0 ? 1.f : -1.f, isAbove ? 1.f : -1.f} * (URGENCY * (1 - x) * (1 - y));
    }
    // The closer a fish is to the floor, the more slowly it may dive.
    float aboveFloor = std::clamp(fish.Position.Y + float(_room.Stage().WaterMaxDepth), 0.f, MOST);
    return {std::clamp(aside.X, -MOST, MOST), std::clamp(aside.Y, -aboveFloor, MOST)};
}

void FishSchool::Wander(Fish& fish) {
    const GameStageConfig& stage = _room.Stage();
    float end = float(stage.WorldWidth) / 2 - EDGE;
    if ((fish.Goal - fish.Position).Length() < 0.5f) {
        float from = fish.Position.X, far = 10;
        if (auto host = _room.Clients().find(fish.Host); host != _room.Clients().end()) { // stays in the host's view
            from = host->second->CameraX;
            far = float(host->second->ViewWidth) / 2;
        }
        // Swim to a place where no other fish is going, if there is one nearby. Otherwise, fish often hide each other.
        constexpr int TRIES = 5;
        constexpr float APART = 2; // world units
        for (int i = 0; i == 0 || (i < TRIES && SpaceAround(fish) < APART); ++i)
            fish.Goal = {
                _random.Float(std::max(from - far, -end), std::min(from + far, end)),
                std::clamp(fish.Position.Y + _random.Float(-2, 2), -float(stage.WaterMaxDepth), -fish.LeastDepth)};
        // Some fish swim towards a hook, so that nobody waits long for a bite.
        constexpr float FROM = 20, SHARE = 0.6f; // SHARE of the fish within FROM world units do so
        for (auto& [id, client] : _room.Clients())
            if (client->Line.IsWaitingForBite() && (client->Line.Hook - fish.Position).Length() < FROM &&
                WouldTake(fish, *client) && _random.Float(0, 1) < SHARE)
                fish.Goal = {std::clamp(client->Line.Hook.X, -end, end),
                             std::min(client->Line.Hook.Y, -fish.LeastDepth)};
    }
    Vec2 wanted = (fish.Goal - fish.Position).Normalized() * fish.Pace;
    // To avoid others, the fish swims higher, lower, faster or more slowly, but doesn't turn back.
    constexpr float SLOWEST = 0.2f; // share of its usual speed along the sea
    Vec2 aside = VelocityAside(fish);
    wanted.X *= std::max(SLOWEST, 1 + (wanted.X < 0 ? -aside.X : aside.X));
    wanted.Y += aside.Y;
    fish.Velocity += (wanted - fish.Velocity) * 0.15f;
    // Like a hooked fish, it never points more than 45 degrees up or down.
    float steepest = std::abs(fish.Velocity.X);
    fish.Ahead = {fish.Velocity.X, std::clamp(fish.Velocity.Y, -steepest, steepest)};
    // Fish at the ends of the sea ignore hooks until they have swum further in. Otherwise, they could bite from beyond
    // the end, where the player can't see the fight.
    if (std::abs(fish.Position.X) < end) LookForHook(fish);
}

bool FishSchool::IsBeginner(const Client& client) const { return _room.Mode().IsTutorial && !client.Line.Bites; }

bool FishSchool::HasWaitedLong(const Client& client) const {
    double since = client.Line.InWaterSince;
    return since && Clock::Seconds() > since + _data.Rules.LongWaitSeconds;
}

bool FishSchool::WouldTake(const Fish& fish, const Client& client) const {
    // Fish don't bite until the player has completed the lesson about reeling in.
    if (!client.HasCompleted(TutorialID::ReelIn)) return false;
    if (!CanReach(fish, client.Line)) return false;
    // A called fish ignores other players' hooks while its host is in the room, because the host has paid for it.
    // Special fish are for everybody.
    if (fish.Host != client.Id && !fish.Species->SpecialFish() && _room.Clients().contains(fish.Host)) return false;
    // A beginner's first fish must be easy to land.
    if (IsBeginner(client) && fish.Species->Rarity != Rarity::Common) return false;
    // Shy fish ignore hooks near the rod. Fish that are far too strong ignore all hooks, because they would only tear
    // them off. Neither applies to a fish that has escaped from this player, or after a long wait: otherwise, a player
    // with a weak rod would get no bites, and never learn that the rod is the reason.
    bool isShy = std::abs(client.Line.Hook.X - client.Line.CastFrom) < fish.KeepsAway;
    bool isTooStrong = BitesOf(client, fish.HitPoints) > fish.MostBites;
    if ((isShy || isTooStrong) && fish.LastAngler != client.Id && !HasWaitedLong(client)) return false;
    return fish.Host == client.Id || fish.LastAngler == client.Id || !HasCalledFish(client);
}

bool FishSchool::HasCalledFish(const Client& client) const {
    // While a fish that was called for this player is within AROUND world units of the hook, most other fish ignore the
    // hook, see WouldTake.
    constexpr float AROUND = 9;
    return std::ranges::any_of(_room.Entities(), [&](auto& entry) {
        const Entity& other = entry.second;
        return other.Fish && !other.Owner && other.Fish->Host == client.Id &&
               (client.Line.Hook - other.Fish->Position).Length() < AROUND && WouldTake(*other.Fish, client);
    });
}

void FishSchool::LookForHook(Fish& fish) {
    for (auto& [id, client] : _room.Clients()) {
        const FishingLine& line = client->Line;
        bool hasWaitedLong = HasWaitedLong(*client);
        float radius = _data.Rules.NoticeRadius * (IsBeginner(*client) || hasWaitedLong ? LOSES_INTEREST : 1);
        bool isHost = fish.Host == id;
        if (!line.IsWaitingForBite() || (!isHost && (line.Hook - fish.Position).Length() > radius)) continue;
        if (!WouldTake(fish, *client)) continue;
        // Limit the number of fish that follow one hook. Otherwise, a player who kept the hook out of reach could
        // attract all fish, and leave none for the other players.
        constexpr int MOST = 3;
        auto follows = [id](auto& entity) { return entity.second.Fish && entity.second.Fish->Angler == id; };
        if (!isHost && std::ranges::count_if(_room.Entities(), follows) >= MOST) continue;
        float lure = std::pow(RuleOf(line.Bait).Lure, float(fish.Species->Rarity) - 1);
        float chance = _data.Rules.NoticeChance * lure * TICK;
        if (Clock::Seconds() < line.TeasedUntil) chance *= _data.Rules.TeasedFactor;
        // Near the ends of the sea, there are fish on only one side of the hook. They notice the hook sooner, so that
        // the player doesn't wait longer there.
        float end = float(_room.Stage().WorldWidth) / 2 - EDGE, beyond = std::abs(line.Hook.X) + radius - end;
        if (beyond > 0) chance *= 2 * radius / std::max(1.f, 2 * radius - beyond);
        if (hasWaitedLong) chance = 1;
        bool isSure = isHost || fish.LastAngler == id || IsBeginner(*client); // a beginner's first fish comes soon
        // In a crowd, each player has to wait between bites. Otherwise, players who hold their hook in front of one
        // fish after another would leave none for the other players.
        constexpr int FEW = 3;        // number of players for whom there are always enough fish
        constexpr double BY_HAND = 7; // minimum seconds between a player's bites; most players need this long anyway
        if (!isSure && _room.HumanCount() > FEW && Clock::Seconds() < line.BittenAt + BY_HAND) continue;
        if (!isSure && _random.Float(0, 1) > chance) continue;
        fish.Angler = id;
        fish.SecondsAtHook = 0;
        return;
    }
}

// Swims towards the hook: fast at first, then carefully for the last world unit. Fish that come from afar are faster,
// so that nobody waits long for them.
void FishSchool::Approach(Entity& entity, Fish& fish) {
    constexpr float CAREFUL = 0.8f; // world units a second
    constexpr float HASTE = 0.7f;   // least share of the distance to the hook that the fish covers per second
    auto found = _room.Clients().find(fish.Angler);
    Client* client = found == _room.Clients().end() ? nullptr : found->second.get();
    Vec2 way = client ? client->Line.Hook + BaitConfig::BitePoint - fish.Position : Vec2();
    bool isTooFar = fish.Angler != fish.Host && way.Length() > LOSES_INTEREST * _data.Rules.NoticeRadius;
    if (!client || !client->Line.IsWaitingForBite() || isTooFar || !CanReach(fish, client->Line)) {
        fish.Angler = 0;
        fish.Goal = fish.Position;
        return Wander(fish);
    }
    float distance = way.Length() - fish.Snout; // negative if the fish overlaps the hook; then the fish backs off
    float fastest = std::max(_data.Rules.ApproachSpeed, HASTE * distance);
    float speed = distance > 1 ? fastest : std::clamp(distance / TICK, -CAREFUL, CAREFUL);
    Vec2 wanted = way.Normalized() * speed;
    // Keep up with a moving hook, but only as long as its client reports where it is.
    constexpr double RECENT = 0.5; // seconds
    if (distance <= 1 && Clock::Seconds() < client->Line.HeardAt + RECENT) wanted += client->Line.Velocity;
    wanted = wanted.Normalized() * std::min(wanted.Length(), fastest);
    // Make way for others by swimming around the hook, at the same distance from it, but not beyond the end of the sea.
    Vec2 around = Vec2{-way.Y, way.X}.Normalized(), aside = around * around.Dot(VelocityAside(fish));
    float end = float(_room.Stage().WorldWidth) / 2 - EDGE, x = fish.Position.X;
    if (std::abs(x + aside.X) <= std::max(end, std::abs(x))) wanted += aside;
    fish.Velocity += (wanted - fish.Velocity) * (distance > 1 ? 0.3f : 0.7f);
    fish.Ahead = distance > 1 ? fish.Velocity : way;
    fish.SecondsAtHook = distance < REACH ? fish.SecondsAtHook + TICK : 0;
    // The rarer a fish, the further it follows the hook away from the boat before it bites. Otherwise, the fight with a
    // great fish could be over in two seconds. It bites at once if the player reels in, or if it has just escaped from
    // the player.
    constexpr float FURTHER = 2.6f;  // world units for each level of rarity
    constexpr double PATIENCE = 5.5; // seconds in the water after which the hook is far enough for all fish
    constexpr float RISING = 1;      // world units a second
    const FishingLine& line = client->Line;
    bool isFarEnough = (line.Hook - Vec2{line.CastFrom, 0}).Length() >= FURTHER * (float(fish.Species->Rarity) - 1) ||
                       Clock::Seconds() > line.InWaterSince + PATIENCE || line.Velocity.Y > RISING ||
                       fish.LastAngler == client->Id;
    if (fish.SecondsAtHook >= TIME_TO_BITE && isFarEnough) _room.Bite(*client, entity);
}

}
