// One part of the sea with its players. Whoever owns an entity says where it is; the room passes it on.
//
// Players with a socket and simulated ones are the same here: frames of messages go in through Receive, and come out
// through a client's Send.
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
    uint64_t Owner = 0; // 0: the room itself
    EntityKind Kind = EntityKind::None;
    uint16_t Type = 0;
    wire::SyncEntityState Last; // as it was last heard of
    std::optional<server::Fish> Fish;
};

// From one hook to the next
struct FishingLine {
    double Since = Clock::Seconds();
    bool IsOut = false; // cast, and neither brought in nor broken
    uint16_t Bait = 0, Multiplier = 1;
    uint32_t Fish = 0; // on the hook
    float Bonus = 0;   // that the gear adds to its size: part of the way to the largest
    Vec2 Hook, Velocity;
    float CastFrom = 0;     // where along the sea
    bool HasCalled = false; // fish that like its bait, when it got wet
    double HeardAt = 0, TeasedUntil = 0;
    int Bites = 0;                          // since the player came in
    double BittenAt = Clock::Seconds() - 4; // the last time; who has just come waits less
    float Way = 0;                          // world units from the boat to where the fish bit

    bool IsFree() const { return IsOut && !Fish && Hook.Y < 0; }
};

// A player in a room: what the others see of him.
struct Client : Player {
    using Player::Player;

    uint64_t Id = 0;
    std::function<void(std::vector<uint8_t> frame)> Send;
    std::function<void(DisconnectReason)> End; // closes its connection, after what was sent

    uint32_t Boat = 0, Hook = 0;
    FishingLine Line;
    double LandedAt = 0; // when its reel can have brought in the last catch at the soonest
    uint16_t FrameId = 0;
    PlayerOccupation Occupation = PlayerOccupation::None;
    bool Struggles = false; // reels: the one pose that lasts
    int Power = 0;          // of its bite, as everybody was last told
    float CameraX = 0;
    uint8_t ViewWidth = 0; // world units
    double LastHeard = 0;
    double SpokenUntil = Clock::Seconds() + 7; // heard only after 3 seconds, in which others can mute him
    std::vector<uint8_t> Word;                 // the last that he has said, until the others hear it
    bool Greets = false;                       // until the company has noticed
    std::optional<uint16_t> Ping;              // to be answered after all that came of what he said before
};

class Room {
public:
    Room(std::string id, const GameStageConfig& stage, const ServerData& data);

    void Join(std::unique_ptr<Client> joining);
    void Receive(uint64_t clientId, std::span<const uint8_t> frame);   // never throws; a damaged frame ends early
    void Leave(uint64_t clientId);                                     // and tells the others
    void Tick();                                                       // ten times a second
    void Introduce(const Client& client);                              // to the others, who learn what is new
    std::function<void(const std::string& uid)> OnMail = [](auto&) {}; // to a player who may be in any room

    const std::string& Id() const { return _id; }
    const GameStageConfig& Stage() const { return _stage; }
    const GameModeConfig& Mode() const { return _mode; }
    const std::map<uint64_t, std::unique_ptr<Client>>& Clients() const { return _clients; }
    std::map<uint32_t, Entity>& Entities() { return _entities; }
    const Entity* Find(uint32_t entity) const;
    Vec2 PlaceOf(const Client& client) const; // of its boat
    bool IsForgotten() const;                 // nobody has come or gone for a while, and nobody can win any more
    int People() const;                       // without simulated ones
    bool IsFull() const { return int(_clients.size()) >= _stage.MaxPlayerCount; }

    // Boats lie so many world units apart, and no further from the middle than this.
    static constexpr float BOAT_ROOM = 5;
    float EndForBoats() const { return float(_stage.WorldWidth) / 2 - 8; }

    // What the fish do
    void SpawnFish(const Fish& fish);
    void Despawn(uint32_t entity);
    void Bite(Client& client, Entity& fish);
    const FishConfig* WantedSpecies() const;  // by the activity, from its announcement on
    int AttackOf(const Client& client) const; // of one bite
    void TellStates(const std::vector<wire::SyncEntityState>& states, Client* to = nullptr); // else to everybody

private:
    template<class Create> void TellAll(Create create, const Client* except = nullptr) {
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
    void Welcome(Client& client); // tells it everything, and the others of it
    void HandleAll(uint64_t clientId, std::span<const uint8_t> frame);
    void Handle(Client& client, NetworkMessageType type, ByteReader& reader); // room_handlers.cpp: who answers what

    // What is here
    Entity& Spawn(const Client& owner, EntityKind kind, uint16_t type, Vec2 position);
    void Move(Client& client, const wire::MessageSyncEntities& message);
    void TellMoves();
    void TellInfo(Client& to, const Client& about);
    void TellPowers(); // that have changed, by whatever
    void TellSpawn(Client& to, const Entity& entity);
    void TellDecorator(Client& to, uint32_t id);
    void TellTornHook(Client& to, const Entity& entity);
    void TellWeather(Client& to);

    // room_fishing.cpp
    bool IsInReach(const Client& client, Vec2 hook) const;
    bool CanHaveLanded(Client& client);
    void CastLine(Client& client);
    void BreakLine(Client& client);
    void TakeBackCast(Client& client);
    void CollectHook(Client& client, uint32_t fish);
    void SetFree(Client& client); // the fish on the hook
    void RenewHook(Client& client);
    Deed DeedWith(const FishingLine& line) const; // with its bait

    // room_gear.cpp
    void TellPossessions(Client& client); // all, to who has just come in
    void EquipBait(Client& client, uint16_t bait);
    void SetBaitMultiplier(Client& client, uint16_t multiplier);
    void UsePowerUp(Client& client, uint16_t id);
    void TellLoadout(Client& to, const Client& about);
    void Wear(Client& client, const wire::KitLoadoutData* wanted);

    // room_activities.cpp
    void TickActivity();
    void TellActivity(Client& client, bool hasPrize = true); // that can be won, or at its end was
    GoodsItem NextPrize(const std::string& uid) const;
    GoodsItem TakePrize(const std::string& uid);
    void PayActivity();
    void GivePrize(Client& winner);
    void CountForActivity(const Client& client, const FishConfig& fish, float scale, int coins); // a catch

    // room_talk.cpp
    bool TakeWord(Client& client); // false when the others have heard enough
    void TellWord(Client& client);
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
    std::vector<std::pair<uint64_t, wire::SyncEntityState>> _moves; // since the last tick, with whose they are
    double _spokenUntil = 0;
    uint32_t _lastEntity = 0;
    double _lastChange = 0; // of who is here
    std::optional<Activity> _activity;
    int _activities = 0;  // so far
    int64_t _weather = 0; // the spell that was last told of
    FishSchool _school{*this, _data};
};

}
