// One part of the sea with its players. Whoever owns an entity says where it is; the room passes it on.
//
// Players with a socket and simulated ones are the same here: frames of messages go in through Receive, and come out
// through a client's Send.
#pragma once

#include "engine/random.h"
#include "gamedata/game_databases.h"
#include "model/wire_enums.h"
#include "protocol/wire_table.h"

#include <map>

namespace tidewake::server {

struct Entity {
    uint32_t Id = 0;
    uint64_t Owner = 0; // 0: the room itself
    EntityKind Kind = EntityKind::None;
    uint16_t Type = 0;
    wire::SyncEntityState Last; // as it was last heard of
};

struct Client {
    uint64_t Id = 0;
    std::string Uid;
    std::function<void(std::vector<uint8_t> frame)> Send;
    std::function<void(DisconnectReason)> End; // closes its connection, after what was sent

    uint32_t Boat = 0, Hook = 0;
    uint16_t Xp = 0, FrameId = 0;
    uint16_t FisherPower = 6; // of the rod that everybody begins with
    uint32_t TutorialStates = 0;
    uint16_t BaitMultiplier = 1;
    PlayerOccupation Occupation = PlayerOccupation::None;
    float CameraX = 0;
    double LastHeard = 0;
    ByteWriter Out; // waits for the end of what is being handled
};

class Room {
public:
    Room(std::string id, const GameStageConfig& stage, const GameDatabases& tables);

    void Join(std::unique_ptr<Client> joining);
    void Receive(uint64_t clientId, std::span<const uint8_t> frame); // never throws; a damaged frame ends early
    void Leave(uint64_t clientId);                                   // and tells the others
    void Tick();                                                     // ten times a second

    const std::string& Id() const { return _id; }
    const GameStageConfig& Stage() const { return _stage; }
    const std::map<uint64_t, std::unique_ptr<Client>>& Clients() const { return _clients; }
    const Entity* Find(uint32_t entity) const;
    bool IsForgotten() const; // nobody has come or gone for a while
    bool IsFull() const { return int(_clients.size()) >= _stage.MaxPlayerCount; }

private:
    template<class Create> void Tell(Client& client, NetworkMessageType type, Create create) {
        WriteTable(client.Out, type, create);
    }
    template<class Create> void TellOthers(const Client& client, NetworkMessageType type, Create create) {
        for (auto& [id, other] : _clients)
            if (other.get() != &client) Tell(*other, type, create);
    }
    void Flush();

    void Handle(Client& client, NetworkMessageType type, ByteReader& reader);
    void Relay(Client& client, const wire::MessageSyncEntities& message);
    void TellInfo(Client& to, const Client& about);
    void TellSpawn(Client& to, const Entity& entity);
    Entity& Spawn(const Client& owner, EntityKind kind, uint16_t type, Vec2 position);

    std::string _id;
    const GameStageConfig& _stage;
    const GameDatabases& _tables;
    float _groundCurve;
    int32_t _decorationSeed;
    std::map<uint64_t, std::unique_ptr<Client>> _clients;
    std::map<uint32_t, Entity> _entities;
    uint32_t _lastEntity = 0;
    double _lastChange = 0; // of who is here
};

}
