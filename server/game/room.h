// One instance of a stage, with its players. The client that owns an entity reports the entity's position, and the room
// passes it on to the other clients.
//
// Real and simulated players are treated alike: frames of messages go in through Receive, and come out through a
// client's Send.
#pragma once

#include "common/enum_util.h"
#include "engine/clock.h"
#include "model/fixed_point.h"
#include "protocol/wire_table.h"
#include "server/game/activity.h"
#include "server/game/fish_school.h"
#include "server/game/player.h"

namespace tidewake::server {

inline wire::Vec2 ToNet(Vec2 position) {
    return {NetworkMessageUtil::PosToNet(position.X), NetworkMessageUtil::PosToNet(position.Y)};
}
inline Vec2 FromNet(const wire::Vec2& position) {
    return {NetworkMessageUtil::NetToPos(position.x()), NetworkMessageUtil::NetToPos(position.y())};
}

constexpr uint16_t HELLO = CRC::CRC16("txt_emoteHello");

struct Entity {
    uint32_t Id = 0;
    uint64_t Owner = 0; // client id; 0 if it belongs to the room itself
    EntityKind Kind = EntityKind::None;
    uint16_t Type = 0;
    wire::SyncEntityState Last; // position and rotation, as last reported
    std::optional<server::Fish> Fish;
};

// A player's fishing line. Room::RenewHook replaces it whenever the player gets a new hook.
struct FishingLine {
    double Since = Clock::Seconds();
    bool IsOut = false; // cast, and neither reeled in nor broken
    uint16_t Bait = 0, Multiplier = 1;
    uint32_t Fish = 0; // entity id of the fish on the hook, or 0
    float Bonus = 0;   // size bonus: 0 leaves the fish as it is, 1 makes it the largest
    Vec2 Hook, Velocity;
    float CastFrom = 0;      // the hook's X at the cast
    double InWaterSince = 0; // when the hook first came into the water, or 0
    double HeardAt = 0, TeasedUntil = 0;
    int Bites = 0; // bites on all of the player's hooks since the player joined
    // Time of the last bite. It starts 4 seconds in the past, so that a new player's first bite comes sooner.
    double BittenAt = Clock::Seconds() - 4;
    float Way = 0; // world units from the boat to where the fish bit

    bool IsWaitingForBite() const { return IsOut && !Fish && Hook.Y < 0; }
};

// A player in a room: the connection, and what the others see.
struct Client : Player {
    using Player::Player;
    void SendStates(const std::vector<wire::SyncEntityState>& states); // positions of other players and of fish

    uint64_t Id = 0;
    std::function<void(std::vector<uint8_t> frame)> Send;
    std::function<bool()> IsBehind = [] { return false; }; // see AcceptedSocket
    std::function<void(DisconnectReason)> End;             // closes the connection, after sending what is left

    uint32_t Boat = 0, Hook = 0;
    FishingLine Line;
    double LandedAt = 0; // the earliest time at which the player's reel could have landed the last catch
    int Landed = 0;      // fish since the room's latest activity was announced
    uint16_t FrameId = 0;
    PlayerOccupation Occupation = PlayerOccupation::None;
    bool Struggles = false; // true while the player's character shows the animation for reeling in
    int Power = 0;          // the result of Room::AttackOf, as last sent to all clients
    float CameraX = 0;
    uint8_t ViewWidth = 0; // world units
    double LastHeard = 0;
    // Each chat message moves this time ahead. If it is too far in the future, the player's messages have to wait, see
    // PassesChatLimits. It starts in the future, so that a new player's first message waits 3 seconds, in which the
    // others can mute the player.
    double SpokenUntil = Clock::Seconds() + 7;
    std::vector<uint8_t> PendingMessage; // the latest chat message or emote, until it is sent to the others
    bool HasMetTooStrongFish = false;    // such a fish has bitten, see FishSchool::MaybeCall
    bool Greets = false;                 // set when the player says hello, cleared when SimulatedPlayers has seen it
    std::optional<uint16_t> Ping;        // sequence number of a ping, answered after all earlier messages
};

class Room {
public:
    Room(std::string id, const GameStageConfig& stage, const ServerData& data);

    void Join(std::unique_ptr<Client> joining);
    // Handles the messages in a network frame, up to the first damaged message. A StoreError disconnects the client,
    // but if the player is simulated, it is thrown to the caller.
    void Receive(uint64_t clientId, std::span<const uint8_t> frame);
    void Leave(uint64_t clientId);                                     // removes the client, and tells the others
    void Tick();                                                       // called ten times a second
    void Introduce(const Client& client);                              // sends this client's PlayerConfig to the others
    std::function<void(const std::string& uid)> OnMail = [](auto&) {}; // called after sending a mail to this player

    const std::string& Id() const { return _id; }
    const GameStageConfig& Stage() const { return _stage; }
    const GameModeConfig& Mode() const { return _mode; }
    const std::map<uint64_t, std::unique_ptr<Client>>& Clients() const { return _clients; }
    std::map<uint32_t, Entity>& Entities() { return _entities; }
    const Entity* Find(uint32_t entity) const;
    Vec2 BoatPosition(const Client& client) const;
    bool IsForgotten() const; // true if nobody came or left for a minute, and nobody can win a prize
    int HumanCount() const;   // real players, without the simulated ones
    bool IsFull() const { return int(_clients.size()) >= _stage.MaxPlayerCount; }

    // Boats of new and simulated players keep BOAT_ROOM world units away from other boats, and stay within EndForBoats
    // of the middle.
    static constexpr float BOAT_ROOM = 5;
    float EndForBoats() const { return float(_stage.WorldWidth) / 2 - 8; }

    // Called by FishSchool
    void SpawnFish(const Fish& fish);
    void Despawn(uint32_t entity);
    void Bite(Client& client, Entity& fish);
    const FishConfig* WantedSpecies() const;  // species that the announced or running activity asks for, or null
    int AttackOf(const Client& client) const; // hit points that this player's gear takes from a fish in a normal bite

private:
    template<class Create> void SendToAll(Create create, const Client* except = nullptr) {
        PassOn(BytesOf(create), except);
    }
    template<class Create> static std::vector<uint8_t> BytesOf(Create create) {
        ByteWriter message;
        WriteTable(message, create);
        return message.Take();
    }
    void PassOn(const std::vector<uint8_t>& message, const Client* except) {
        for (auto& [id, client] : _clients)
            if (client.get() != except) client->Out.WriteBytes(message);
    }
    void Flush();
    void Welcome(Client& client); // sends a new client its own data and the room's state, and introduces it to others
    float ChoosePlace(const Client& client) const;
    void HandleAll(uint64_t clientId, std::span<const uint8_t> frame);
    void Handle(Client& client, NetworkMessageType type, ByteReader& reader); // room_handlers.cpp

    // Entities, players and weather
    Entity& Spawn(const Client& owner, EntityKind kind, uint16_t type, Vec2 position);
    void Move(Client& client, const wire::MessageSyncEntities& message);
    void SendMoves();
    void SendInfo(Client& to, const Client& about);
    void SendPowers(); // sends the result of AttackOf for each player for whom it has changed
    void SendSpawn(Client& to, const Entity& entity);
    void SendDecorator(Client& to, uint32_t id);
    void SendTornHook(Client& to, const Entity& entity);
    void SendWeather(Client& to);

    // room_fishing.cpp
    bool IsInReach(const Client& client, Vec2 hook) const;
    bool CanHaveLanded(Client& client);
    void CastLine(Client& client);
    void BreakLine(Client& client);
    void TakeBackCast(Client& client);
    void CollectHook(Client& client, uint32_t fish);
    void SetFree(Client& client); // returns the fish on the hook, if any, to the sea
    void RenewHook(Client& client);
    MissionEvent MissionEventWith(const FishingLine& line) const; // an event that describes this line's bait

    // room_gear.cpp
    // Sends a new client what it owns and what the others wear, and sends the others what the new client wears.
    void SendPossessions(Client& client);
    void EquipBait(Client& client, uint16_t bait);
    void SetBaitMultiplier(Client& client, uint16_t multiplier);
    void UsePowerUp(Client& client, uint16_t id);
    void SendLoadout(Client& to, const Client& about);
    void Wear(Client& client, const wire::KitLoadoutData* wanted);

    // room_activities.cpp
    void TickActivity();
    // Sends the state of the activity, with the chest that this client can win. hasPrize is false if the activity has
    // ended and this client gets no chest with the message.
    void SendActivity(Client& client, bool hasPrize = true);
    GoodsItem NextPrize(const std::string& uid) const;
    GoodsItem TakePrize(const std::string& uid);
    void PayActivity();
    void GivePrize(Client& winner);
    void CountForActivity(const Client& client, const FishConfig& fish, float scale, int coins); // counts a catch

    // room_talk.cpp
    bool PassesChatLimits(Client& client); // if it returns true, the message counts towards the limits
    void SendPendingMessage(Client& client);
    void Chat(Client& client, const flatbuffers::String* line);
    void ShowEmote(Client& client, uint16_t emote);

    std::string _id;
    const GameStageConfig& _stage;
    const GameModeConfig& _mode;
    const ServerData& _data;
    float _groundCurve;
    int32_t _decorationSeed;
    std::map<uint64_t, std::unique_ptr<Client>> _clients;
    std::map<uint32_t, Entity> _entities;
    std::vector<std::pair<uint64_t, wire::SyncEntityState>> _moves; // since the last tick, with the sender's client id
    double _spokenUntil = 0;
    uint32_t _lastEntity = 0;
    double _lastChange = 0; // when somebody last joined or left
    std::optional<Activity> _activity;
    int _activities = 0;                    // number of activities so far
    double _announcedAt = Clock::Seconds(); // when the latest activity was announced, or the room opened
    int64_t _weather = 0;                   // number of the weather period that was last sent
    FishSchool _school{*this, _data};
};

}
