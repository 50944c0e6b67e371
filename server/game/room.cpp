#include "server/game/room.h"

#include "engine/clock.h"
#include "engine/log.h"
#include "model/fixed_point.h"

namespace tidewake::server {

namespace {

using Type = NetworkMessageType;
constexpr float GROUND_DEPTH = 10;   // world units below the surface
constexpr double SILENCE = 30;       // seconds until a client counts as gone: it speaks ten times a second
constexpr size_t LONGEST_CHAT = 400; // bytes

int16_t Net(float position) { return NetworkMessageUtil::PosToNet(position); }

}

Room::Room(std::string id, const GameStageConfig& stage, const GameDatabases& tables)
    : _id(std::move(id))
    , _stage(stage)
    , _tables(tables)
    , _groundCurve(Random::Global().Float(0, 100))
    , _decorationSeed(Random::Global().Int(1, 1'000'000)) {}

const Entity* Room::Find(uint32_t entity) const {
    auto found = _entities.find(entity);
    return found == _entities.end() ? nullptr : &found->second;
}

bool Room::IsForgotten() const { return Clock::Seconds() > _lastChange + 60; }

void Room::Flush() {
    for (auto& [id, client] : _clients) {
        if (!client->Out.Position()) continue;
        client->Out.WriteByte(255); // the end of a packet
        client->Send(client->Out.Take());
        client->Out = {};
    }
}

// ---- Coming and going

void Room::Join(std::unique_ptr<Client> joining) {
    Client& client = *(_clients[joining->Id] = std::move(joining));
    client.LastHeard = _lastChange = Clock::Seconds();
    Tell(client, Type::GameInit, [&](auto& b) {
        int64_t now = (Clock::UtcTicks() - TICKS_AT_1970) * 100; // nanoseconds
        return wire::CreateMessageGameInit(b, b.CreateString(_stage.Id), now, float(_stage.WorldWidth),
                                           float(_stage.WorldHeight), GROUND_DEPTH, _groundCurve, _decorationSeed);
    });

    // A free place on the water, from the middle outwards.
    auto taken = [this](float x) {
        return std::any_of(_entities.begin(), _entities.end(), [x](auto& e) {
            return e.second.Kind == EntityKind::Boat &&
                   std::abs(NetworkMessageUtil::NetToPos(e.second.Last.position().x()) - x) < 5;
        });
    };
    float x = 0;
    for (int i = 1; taken(x) && i < 40; ++i) x = float(i / 2 * 6) * (i % 2 ? -1.f : 1.f);
    client.Boat =
        Spawn(client, EntityKind::Boat, CRC::CRC16(GearDatabase::GetDefaultGearID(GoodsType::Boat)), {x, 0}).Id;
    client.Hook = Spawn(client, EntityKind::Hook, CRC::CRC16(_stage.BaseBait), {x, 1}).Id;

    TellInfo(client, client);
    Tell(client, Type::TutorialUpdate,
         [&](auto& b) { return wire::CreateMessageTutorialUpdate(b, client.TutorialStates); });
    for (auto& [id, other] : _clients) {
        if (other.get() == &client) continue;
        TellInfo(client, *other);
        TellInfo(*other, client);
    }
    for (auto& [id, entity] : _entities)
        if (entity.Owner != client.Id) TellSpawn(client, entity);
    Flush();
}

void Room::Leave(uint64_t clientId) {
    auto found = _clients.find(clientId);
    if (found == _clients.end()) return;
    auto client = std::move(found->second);
    _clients.erase(found);
    _lastChange = Clock::Seconds();
    std::vector<uint32_t> gone;
    for (auto& [id, entity] : _entities)
        if (entity.Owner == clientId) gone.push_back(id);
    for (uint32_t id : gone) {
        _entities.erase(id);
        TellOthers(*client, Type::EntityDespawn, [&](auto& b) { return wire::CreateMessageEntityDespawn(b, id); });
    }
    TellOthers(*client, Type::ClientQuit, [&](auto& b) { return wire::CreateMessageClientQuit(b, clientId); });
    Flush();
}

void Room::Tick() {
    std::vector<uint64_t> silent;
    for (auto& [id, client] : _clients)
        if (Clock::Seconds() > client->LastHeard + SILENCE) silent.push_back(id);
    for (uint64_t id : silent) {
        auto end = _clients[id]->End;
        end(DisconnectReason::ConnectedTimedOut);
        Leave(id);
    }
    Flush();
}

// ---- Entities

Entity& Room::Spawn(const Client& owner, EntityKind kind, uint16_t type, Vec2 position) {
    Entity& entity = _entities[++_lastEntity];
    entity = {_lastEntity, owner.Id, kind, type, {_lastEntity, 0, {Net(position.X), Net(position.Y)}, 0}};
    for (auto& [id, client] : _clients) TellSpawn(*client, entity);
    return entity;
}

void Room::TellSpawn(Client& to, const Entity& entity) {
    Tell(to, Type::EntitySpawn, [&](auto& b) {
        return wire::CreateMessageEntitySpawn(b, entity.Id, entity.Owner, uint8_t(entity.Kind), entity.Type,
                                              &entity.Last.position());
    });
}

void Room::TellInfo(Client& to, const Client& about) {
    Tell(to, Type::ClientInfoUpdate, [&](auto& b) {
        auto config = wire::CreatePlayerConfig(b, b.CreateString(about.Uid), about.Boat, about.FisherPower, about.Xp,
                                               about.TutorialStates, uint8_t(about.Occupation), about.BaitMultiplier,
                                               about.FrameId);
        return wire::CreateMessageClientInfoUpdate(b, about.Id, config);
    });
}

// ---- What clients say

void Room::Receive(uint64_t clientId, std::span<const uint8_t> frame) {
    auto found = _clients.find(clientId);
    if (found == _clients.end()) return;
    found->second->LastHeard = Clock::Seconds();
    try {
        ByteReader reader(frame);
        for (uint8_t type; (type = reader.ReadByte()) != 255;) {
            found = _clients.find(clientId); // a message may have ended it
            if (found == _clients.end()) break;
            Handle(*found->second, Type(type), reader);
        }
    } catch (const ReadError& error) {
        LogWarning("A frame of client " + std::to_string(clientId) + " is damaged: " + error.what());
    }
    Flush();
}

void Room::Handle(Client& client, Type type, ByteReader& reader) {
    switch (type) {
    case Type::ClientInfoRequest: {
        auto about = _clients.find(ReadTable<wire::MessageClientInfoRequest>(reader).client_id());
        if (about != _clients.end()) TellInfo(client, *about->second);
        break;
    }
    case Type::ClientCameraInfo:
        client.CameraX = NetworkMessageUtil::NetToPos(ReadTable<wire::MessageClientCameraInfo>(reader).camera_x());
        break;
    case Type::SyncEntities: Relay(client, ReadTable<wire::MessageSyncEntities>(reader)); break;
    case Type::SyncFisherAnimation: {
        auto& message = ReadTable<wire::MessageSyncFisherAnimation>(reader);
        if (message.entity_id() != client.Boat) break;
        TellOthers(client, type,
                   [&](auto& b) { return wire::CreateMessageSyncFisherAnimation(b, client.Boat, message.state()); });
        break;
    }
    case Type::EntityRequest: {
        uint32_t id = ReadTable<wire::MessageEntityRequest>(reader).entity_id();
        if (const Entity* entity = Find(id))
            TellSpawn(client, *entity);
        else
            Tell(client, Type::EntityDespawn, [&](auto& b) { return wire::CreateMessageEntityDespawn(b, id); });
        break;
    }
    case Type::DecoratorRequest: {
        uint32_t id = ReadTable<wire::MessageDecoratorRequest>(reader).decorator_id();
        Tell(client, Type::DecoratorDespawn, [&](auto& b) { return wire::CreateMessageDecoratorDespawn(b, id); });
        break;
    }
    case Type::PlayerOccupationSync: {
        auto occupation = ReadTable<wire::MessagePlayerOccupationSync>(reader).current_occupation();
        if (occupation > uint8_t(PlayerOccupation::Chat)) break;
        client.Occupation = PlayerOccupation(occupation);
        for (auto& [id, other] : _clients)
            if (other.get() != &client) TellInfo(*other, client);
        break;
    }
    case Type::ChatMessage: { // whoever it claims to be from
        auto& message = ReadTable<wire::MessageChat>(reader);
        if (!message.message() || !message.message()->size() || message.message()->size() > LONGEST_CHAT) break;
        TellOthers(client, type, [&](auto& b) {
            return wire::CreateMessageChat(b, b.CreateString(message.message()->string_view()), client.Id);
        });
        break;
    }
    case Type::EmoteMessage: {
        uint16_t emote = ReadTable<wire::MessageEmote>(reader).emote_hashed_id();
        if (!_tables.ChatDB().Find(emote)) break;
        TellOthers(client, type, [&](auto& b) { return wire::CreateMessageEmote(b, emote, client.Id, client.Boat); });
        break;
    }
    case Type::ClientDisconnect: {
        reader.ReadBody();
        auto end = client.End;
        Leave(client.Id);
        end(DisconnectReason::None);
        break;
    }
    default: reader.ReadBody(); // what this room has no answer to
    }
}

// Only what the sender owns. Each of the others gets it in portions that its messages allow.
void Room::Relay(Client& client, const wire::MessageSyncEntities& message) {
    if (!message.states()) return;
    std::vector<wire::SyncEntityState> states;
    for (const wire::SyncEntityState* state : *message.states()) {
        auto entity = _entities.find(state->entity_id());
        if (entity == _entities.end() || entity->second.Owner != client.Id) continue;
        entity->second.Last = *state;
        states.push_back(*state);
    }
    constexpr size_t MOST = 20;
    for (size_t first = 0; first < states.size(); first += MOST) {
        size_t count = std::min(MOST, states.size() - first);
        TellOthers(client, Type::SyncEntities, [&](auto& b) {
            return wire::CreateMessageSyncEntities(b, b.CreateVectorOfStructs(states.data() + first, count));
        });
    }
}

}
