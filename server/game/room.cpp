#include "server/game/room.h"

#include "engine/clock.h"
#include "engine/log.h"
#include "protocol/pending_request.h"
#include "server/game/weather.h"

namespace tidewake::server {

namespace {

constexpr size_t MOST_STATES = 20; // one message holds at most this many positions
}

Room::Room(std::string id, const GameStageConfig& stage, const ServerData& data)
    : _id(std::move(id))
    , _stage(stage)
    , _mode(ModeOf(stage, data.Tables))
    , _data(data)
    , _groundCurve(Random::Global().Float(0.1f, 0.6f))
    , _decorationSeed(Random::Global().Int(1, 1'000'000))
    , _lastChange(Clock::Seconds()) {}

const Entity* Room::Find(uint32_t entity) const {
    auto found = _entities.find(entity);
    return found == _entities.end() ? nullptr : &found->second;
}

bool Room::IsForgotten() const {
    bool mayPay = _activity && !_activity->IsFinalized && !_activity->Ranking.empty();
    return Clock::Seconds() > _lastChange + 60 && !mayPay;
}

int Room::HumanCount() const {
    return int(std::ranges::count_if(_clients, [](auto& client) { return !client.second->IsSimulated; }));
}

void Room::Flush() {
    for (auto& [id, client] : _clients)
        // Other clients need the effects of a player's characters to show critical hits.
        if (client->Profile.TakeNewStrength())
            for (auto& [otherId, other] : _clients) other->SendKits(client->Profile.Characters());
    for (auto& [id, client] : _clients) {
        client->SendNewAmounts();
        if (auto ping = std::exchange(client->Ping, {}))
            client->SendMessage([&](auto& b) { return wire::CreateMessagePong(b, *ping); });
        if (!client->Out.Position()) continue;
        client->Out.WriteByte(255); // the end of a packet
        client->Send(client->Out.Take());
        client->Out = {};
    }
}

// ---- Coming and going

void Room::Join(std::unique_ptr<Client> joining) {
    Client& client = *(_clients[joining->Id] = std::move(joining));
    for (auto& [id, entity] : _entities)
        if (entity.Fish && entity.Fish->HostUid == client.Uid) entity.Fish->Host = client.Id;
    _data.Store.InTransaction([&] { Welcome(client); });
    Flush();
}

void Room::Welcome(Client& client) {
    client.LastHeard = _lastChange = Clock::Seconds();
    client.BringScores();
    client.SendMessage([&](auto& b) {
        int64_t now = (Clock::UtcTicks() - TICKS_AT_1970) * 100; // nanoseconds since 1970
        return wire::CreateMessageGameInit(b, b.CreateString(_stage.Id), now, float(_stage.WorldWidth),
                                           float(_stage.WorldHeight), -float(ServerRules::FLOOR_DEPTH), _groundCurve,
                                           _decorationSeed);
    });

    // Clients rely on this order: data comes before the messages that refer to it.
    SendPossessions(client);
    const NetworkKitData* boat = client.Profile.Kit(client.Profile.Loadout()[GoodsType::Boat]);
    uint16_t look = boat ? boat->GearHashedID : 0;
    client.Boat = Spawn(client, EntityKind::Boat, look, {ChoosePlace(client), 0}).Id;
    RenewHook(client);
    client.Power = AttackOf(client);
    SendInfo(client, client);
    client.SendTutorials();
    for (auto& [id, other] : _clients)
        if (other.get() != &client) SendInfo(client, *other);
    Introduce(client);
    for (bool isFish : {false, true}) // boats and hooks first: a fish may be on a hook
        for (auto& [id, entity] : _entities)
            if (entity.Owner != client.Id && entity.Fish.has_value() == isFish) SendSpawn(client, entity);
    SendWeather(client); // before any activity message, because the activity panel also shows the forecast
    client.SendChestSlots();
    client.SendMissions(); // after the chests, which would otherwise push the missions' button down when they appear
    client.CheckIn();
    client.MaybeGivePass();
}

// Returns the X for a new client's boat: next to a friend or, if there is none here, near the boat that is closest to
// the middle, because fish gather where players are.
float Room::ChoosePlace(const Client& client) const {
    struct Boat {
        float X;
        bool IsSimulated;
    };
    std::vector<Boat> boats;
    for (auto& [id, other] : _clients)
        if (other->Boat) boats.push_back({BoatPosition(*other).X, other->IsSimulated});
    auto nearest = std::ranges::min_element(boats, {}, [](const Boat& boat) { return std::abs(boat.X); });
    float start = boats.empty() ? 0 : nearest->X, end = EndForBoats();
    // If friends are in the room, start at a friend's boat. The loop keeps the last match, so friends whom the player
    // has chosen come after the others, who may be strangers.
    bool hasFriend = false;
    for (const Row& row :
         _data.Store.Select("SELECT friend FROM friends WHERE uid = ? ORDER BY is_chosen", {client.Uid}))
        for (auto& [id, other] : _clients)
            if (other->Uid == row.Text(0) && other->Boat && !other->IsSimulated)
                start = BoatPosition(*other).X, hasFriend = true;

    // An upright phone shows boats up to IN_VIEW world units from the player's completely, and those from OUT_OF_VIEW
    // hardly at all. In between, buttons half cover them.
    constexpr float IN_VIEW = BOAT_ROOM + 0.5f, OUT_OF_VIEW = 10;
    // Each fault of a place adds one of these numbers, and the place with the smallest sum is the best. Simulated
    // players make way for a new boat that is too close to theirs.
    constexpr int HALF_COVERED = 1, NEAR_SIMULATED = 10, FAR_FROM_FRIEND = 100, NEAR_REAL = 1000;
    auto faultsOf = [&](float x) {
        int faults = hasFriend && std::abs(start - x) > IN_VIEW ? FAR_FROM_FRIEND : 0;
        for (const Boat& boat : boats) {
            float away = std::abs(boat.X - x);
            if (away < BOAT_ROOM)
                faults += boat.IsSimulated ? NEAR_SIMULATED : NEAR_REAL;
            else if (away > IN_VIEW && away < OUT_OF_VIEW)
                faults += HALF_COVERED;
        }
        return faults;
    };
    // Look on both sides of the start, first on the side away from the middle: the camera comes from the middle, so
    // that there is more space on the screen between the neighbour and the buttons.
    float best = start, step = start < 0 ? -0.5f : 0.5f;
    for (int i = 1, least = faultsOf(best); least && i < 600; ++i) {
        float x = std::clamp(start + float(i / 2) * (i % 2 ? -step : step), -end, end);
        if (int faults = faultsOf(x); faults < least) least = faults, best = x;
    }
    return best;
}

void Room::Leave(uint64_t clientId) {
    auto found = _clients.find(clientId);
    if (found == _clients.end()) return;
    SetFree(*found->second);
    auto client = std::move(found->second);
    _clients.erase(found);
    _lastChange = Clock::Seconds();
    std::vector<uint32_t> gone;
    for (auto& [id, entity] : _entities)
        if (entity.Owner == clientId) gone.push_back(id);
    for (uint32_t id : gone) Despawn(id);
    SendToAll([&](auto& b) { return wire::CreateMessageClientQuit(b, clientId); });
    Flush();
}

void Room::Tick() {
    std::vector<uint64_t> silent;
    for (auto& [id, client] : _clients)
        if (Clock::Seconds() > client->LastHeard + LONGEST_SILENCE) silent.push_back(id);
    for (uint64_t id : silent) {
        auto end = _clients[id]->End;
        end(DisconnectReason::ConnectedTimedOut);
        Leave(id);
    }
    TickActivity(); // even in an empty room: players who have left can still win
    if (_clients.empty()) return;
    if (int64_t spell = DateTime::UtcNow().UnixSeconds() / _data.Rules.LightSeconds;
        std::exchange(_weather, spell) != spell)
        for (auto& [id, client] : _clients) SendWeather(*client);
    SendMoves();
    _school.Tick();
    SendPowers();
    for (auto& [id, client] : _clients) {
        SendPendingMessage(*client);
        client->Tick();
    }
    Flush();
}

void Room::SendWeather(Client& to) {
    constexpr int64_t HOUR = 3600; // seconds
    int64_t now = DateTime::UtcNow().UnixSeconds(), next = (now / HOUR + 1) * HOUR, later = next + HOUR;
    auto at = [this](int64_t time) { // in the tutorial, it is always day
        return uint8_t(_stage.Id == GameStageDatabase::TutorialGameStageID ? MeteoStatus::Day
                                                                           : Weather::Of(time, _data.Rules));
    };
    to.SendMessage([&](auto& b) { // the weather now, and forecasts for the next two full hours
        return wire::CreateMessageMeteoStatusUpdate(b, at(now), at(next), uint32_t(next), at(later), uint32_t(later));
    });
}

// ---- Entities

Entity& Room::Spawn(const Client& owner, EntityKind kind, uint16_t type, Vec2 position) {
    Entity& entity = _entities[++_lastEntity];
    entity = {_lastEntity, owner.Id, kind, type, {_lastEntity, 0, ToNet(position), 0}, {}};
    for (auto& [id, client] : _clients) SendSpawn(*client, entity);
    return entity;
}

void Room::SpawnFish(const Fish& fish) {
    Entity& entity = _entities[++_lastEntity];
    entity = {_lastEntity, 0, EntityKind::Fish, fish.Species->HashedId(), {_lastEntity, 0, ToNet(fish.Position), 0},
              fish};
    for (auto& [id, client] : _clients) SendSpawn(*client, entity);
    if (fish.Species->SpecialFish())
        SendToAll([&](auto& b) { return wire::CreateMessageSpecialFishAppeared(b, entity.Type); });
}

void Room::Despawn(uint32_t entity) {
    if (_entities.erase(entity)) SendToAll([&](auto& b) { return wire::CreateMessageEntityDespawn(b, entity); });
}

void Room::SendDecorator(Client& to, uint32_t id) {
    auto wearer = std::ranges::find_if(
        _entities, [id](auto& entity) { return entity.second.Fish && entity.second.Fish->TornHook == id; });
    if (id && wearer != _entities.end()) return SendTornHook(to, wearer->second);
    to.SendMessage([&](auto& b) { return wire::CreateMessageDecoratorDespawn(b, id); });
}

void Room::SendTornHook(Client& to, const Entity& entity) {
    to.SendMessage([&](auto& b) {
        return wire::CreateMessageDecoratorSpawn(b, entity.Fish->TornHook, entity.Id, uint8_t(DecoratorKind::Hook),
                                                 entity.Fish->TornHookType);
    });
}

void Room::SendSpawn(Client& to, const Entity& entity) {
    if (const auto& fish = entity.Fish) {
        to.SendMessage([&](auto& b) {
            return wire::CreateMessageFishSpawn(b, entity.Id, entity.Owner, entity.Type, fish->Scale,
                                                &entity.Last.position(), int16_t(fish->HitPoints));
        });
        if (fish->TornHook) SendTornHook(to, entity);
        return;
    }
    to.SendMessage([&](auto& b) {
        return wire::CreateMessageEntitySpawn(b, entity.Id, entity.Owner, uint8_t(entity.Kind), entity.Type,
                                              &entity.Last.position());
    });
    // A client that has just joined has missed the message that started this animation.
    if (entity.Kind == EntityKind::Boat && _clients.at(entity.Owner)->Struggles)
        to.SendMessage([&](auto& b) {
            return wire::CreateMessageSyncFisherAnimation(b, entity.Id, uint8_t(FisherAnimationState::struggle));
        });
}

void Room::SendInfo(Client& to, const Client& about) {
    to.SendMessage([&](auto& b) {
        auto config = wire::CreatePlayerConfig(b, b.CreateString(about.Uid), about.Boat, uint16_t(AttackOf(about)),
                                               uint16_t(about.Profile.Xp()), about.TutorialStates,
                                               uint8_t(about.Occupation), about.BaitMultiplier(), about.FrameId);
        return wire::CreateMessageClientInfoUpdate(b, about.Id, config);
    });
}

void Room::Introduce(const Client& client) {
    for (auto& [id, other] : _clients)
        if (other.get() != &client) SendInfo(*other, client);
}

void Room::SendPowers() {
    for (auto& [id, client] : _clients)
        if (int power = AttackOf(*client); std::exchange(client->Power, power) != power)
            for (auto& [other, to] : _clients) SendInfo(*to, *client);
}

// ---- Messages from clients

void Room::Receive(uint64_t clientId, std::span<const uint8_t> frame) {
    auto found = _clients.find(clientId);
    if (found == _clients.end()) return;
    found->second->LastHeard = Clock::Seconds();
    bool isSimulated = found->second->IsSimulated;
    try {
        // One transaction: even if the server crashes, nobody has paid without getting the goods. Send holds the
        // replies until all changes are on disk.
        _data.Store.InTransaction([&] { HandleAll(clientId, frame); });
    } catch (const StoreError& error) { // the room's state may now differ from the database
        // The caller, SimulatedPlayer::Act, still uses this client, so don't remove it here. GameServer::Tick catches
        // the error and restarts all rooms.
        if (isSimulated) throw;
        if (found = _clients.find(clientId); found != _clients.end()) {
            LogError(found->second->Uid + " was disconnected after a database error: " + error.what());
            auto end = found->second->End;
            Leave(clientId);
            end(DisconnectReason::ServerError);
        }
    }
    Flush();
}

void Room::HandleAll(uint64_t clientId, std::span<const uint8_t> frame) {
    std::string uid = _clients.at(clientId)->Uid;
    try {
        ByteReader reader(frame);
        for (uint8_t type; (type = reader.ReadByte()) != 255;) {
            auto found = _clients.find(clientId); // an earlier message may have removed the client
            if (found == _clients.end()) break;
            Handle(*found->second, NetworkMessageType(type), reader);
        }
    } catch (const ReadError& error) {
        LogWarning("Received a damaged message from " + uid + ": " + error.what());
    }
    if (auto found = _clients.find(clientId); found != _clients.end())
        if (std::exchange(found->second->AsksForKitOffers, false)) found->second->SendKitOffers();
}

// Updates where the hook is, and how fast it moves. A hook that is jerked attracts fish for a while.
static void FollowHook(FishingLine& line, Vec2 position, float teasedSeconds) {
    // A hook that moves faster than JERK, in world units per second, has been jerked. Hooks that sink or are reeled in
    // move more slowly.
    constexpr float JERK = 4;
    double now = Clock::Seconds();
    if (now > line.HeardAt) line.Velocity = (position - line.Hook) / float(std::max(0.05, now - line.HeardAt));
    line.Hook = position;
    line.HeardAt = now;
    if (position.Y < 0 && line.Velocity.Length() > JERK) line.TeasedUntil = now + teasedSeconds;
}

// Accepts only movements of entities that the sender owns. The next tick sends them all to the other clients.
void Room::Move(Client& client, const wire::MessageSyncEntities& message) {
    if (!message.states()) return;
    for (const wire::SyncEntityState* state : *message.states()) {
        auto entity = _entities.find(state->entity_id());
        if (entity == _entities.end() || entity->second.Owner != client.Id) continue;
        if (state->entity_id() == client.Hook && !IsInReach(client, FromNet(state->position()))) continue;
        entity->second.Last = *state;
        _moves.emplace_back(client.Id, *state);
        if (entity->second.Fish) entity->second.Fish->Position = FromNet(state->position());
        if (state->entity_id() == client.Hook)
            FollowHook(client.Line, FromNet(state->position()), _data.Rules.TeasedSeconds);
    }
}

void Room::SendMoves() {
    std::erase_if(_moves, [this](auto& move) { // skip entities that are gone or have a new owner
        const Entity* entity = Find(move.second.entity_id());
        return !entity || entity->Owner != move.first;
    });
    for (auto& [id, client] : _clients) {
        std::vector<wire::SyncEntityState> others;
        // On a slow connection, send only the latest state of each entity. Otherwise, players who send far too many
        // could fill it.
        bool isBehind = client->IsBehind();
        for (auto move = _moves.begin(); move != _moves.end(); ++move) {
            auto isSame = [move](auto& later) { return later.second.entity_id() == move->second.entity_id(); };
            bool isOutdated = isBehind && std::any_of(move + 1, _moves.end(), isSame);
            if (move->first != id && !isOutdated) others.push_back(move->second);
        }
        client->SendStates(others);
    }
    _moves.clear();
}

void Client::SendStates(const std::vector<wire::SyncEntityState>& states) {
    for (size_t first = 0; first < states.size(); first += MOST_STATES) {
        size_t count = std::min(MOST_STATES, states.size() - first);
        SendMessage([&](auto& b) {
            return wire::CreateMessageSyncEntities(b, b.CreateVectorOfStructs(states.data() + first, count));
        });
    }
}

}
