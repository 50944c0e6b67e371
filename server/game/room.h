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
#include "server/game/chest_slots.h"
#include "server/game/fish_school.h"
#include "server/game/mission_book.h"

namespace tidewake::server {

inline wire::Vec2 ToNet(Vec2 position) {
    return {NetworkMessageUtil::PosToNet(position.X), NetworkMessageUtil::PosToNet(position.Y)};
}
inline Vec2 FromNet(const wire::Vec2& position) {
    return {NetworkMessageUtil::NetToPos(position.x()), NetworkMessageUtil::NetToPos(position.y())};
}
inline std::vector<wire::SyncGoodsItem> ToNet(const GoodsInventory& goods) {
    std::vector<wire::SyncGoodsItem> items;
    for (const GoodsItem& item : goods) items.emplace_back(uint8_t(item.GoodsType), item.ID, item.Amount);
    return items;
}

constexpr uint16_t HELLO = CRC::CRC16("txt_emoteHello");
constexpr int GOODS_TYPES = int(EnumUtil::Values<GoodsType>().size()) - 1; // without None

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
    bool IsOut = false; // cast, and neither brought in nor broken
    uint16_t Bait = 0, Multiplier = 1;
    uint32_t Fish = 0; // on the hook
    float Bonus = 0;   // that the gear adds to its size: part of the way to the largest
    Vec2 Hook, Velocity;
    float CastFrom = 0;     // where along the sea
    bool HasCalled = false; // fish that like its bait, when it got wet
    double HeardAt = 0, TeasedUntil = 0;
    int Bites = 0; // since the player came in
    double BittenAt = 0;
    float Way = 0; // world units from the boat to where the fish bit

    bool IsFree() const { return IsOut && !Fish && Hook.Y < 0; }
};

struct Client {
    static constexpr uint32_t ALL_TUTORIALS = [] {
        uint32_t all = 0;
        for (TutorialID id : EnumUtil::Values<TutorialID>())
            if (id != TutorialID::None) all |= 1u << int(id);
        return all;
    }();

    uint64_t Id = 0;
    std::string Uid;
    bool IsSimulated = false;
    bool IsVisitor = false; // at a friend's, where his own place is not
    std::function<void(std::vector<uint8_t> frame)> Send;
    std::function<void(DisconnectReason)> End; // closes its connection, after what was sent

    std::unique_ptr<server::Profile> Profile;
    std::unique_ptr<ChestSlots> Chests;
    std::unique_ptr<MissionBook> Missions;

    uint32_t Boat = 0, Hook = 0;
    FishingLine Line;
    uint16_t Prize = 0;  // the last chest won, while it waits for a slot and the player may be asked about it
    double LandedAt = 0; // when its reel can have brought in the last catch at the soonest
    std::optional<double> TellScoreAt; // again, because a client that has just asked does not ask anew
    uint16_t FrameId = 0;
    uint32_t TutorialStates = 0; // bit n: the tutorial with number n is completed
    PlayerOccupation Occupation = PlayerOccupation::None;
    int Power = 0; // of its bite, as everybody was last told
    float CameraX = 0;
    uint8_t ViewWidth = 0; // world units
    double LastHeard = 0, SpokenUntil = 0;
    bool Greets = false; // until the company has noticed
    ByteWriter Out;      // waits for the end of what is being handled

    bool HasCompleted(TutorialID id) const { return TutorialStates >> int(id) & 1; }
};

class Room {
public:
    Room(std::string id, const GameStageConfig& stage, const ServerData& data);

    void Join(std::unique_ptr<Client> joining);
    void Receive(uint64_t clientId, std::span<const uint8_t> frame); // never throws; a damaged frame ends early
    void Leave(uint64_t clientId);                                   // and tells the others
    void Tick();                                                     // ten times a second

    const std::string& Id() const { return _id; }
    const GameStageConfig& Stage() const { return _stage; }
    const GameModeConfig& Mode() const { return _mode; }
    const std::map<uint64_t, std::unique_ptr<Client>>& Clients() const { return _clients; }
    std::map<uint32_t, Entity>& Entities() { return _entities; }
    const Entity* Find(uint32_t entity) const;
    bool IsForgotten() const; // nobody has come or gone for a while, and nobody can win any more
    int People() const;       // without simulated ones
    bool IsFull() const { return int(_clients.size()) >= _stage.MaxPlayerCount; }

    static uint32_t LessonsOf(const ServerData& data, const std::string& uid); // those completed, as bits

    // What the fish do
    void SpawnFish(const Fish& fish);
    void Despawn(uint32_t entity);
    void Bite(Client& client, Entity& fish);
    const FishConfig* WantedSpecies() const;  // by the activity, from its announcement on
    int AttackOf(const Client& client) const; // of one bite
    void TellStates(const std::vector<wire::SyncEntityState>& states, Client* to = nullptr); // else to everybody

private:
    template<class Create> void Tell(Client& client, Create create) { WriteTable(client.Out, create); }
    template<class Create> void TellAll(Create create, const Client* except = nullptr) {
        ByteWriter message;
        WriteTable(message, create);
        std::vector<uint8_t> bytes = message.Take();
        for (auto& [id, client] : _clients)
            if (client.get() != except) client->Out.WriteBytes(bytes);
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
    Vec2 PlaceOf(const Client& client) const; // of its boat
    bool IsInReach(const Client& client, Vec2 hook) const;
    bool CanHaveLanded(Client& client);
    void CastLine(Client& client);
    void BreakLine(Client& client);
    void TakeBackCast(Client& client);
    void CollectHook(Client& client, uint32_t fish);
    void SetFree(Client& client); // the fish on the hook
    void RenewHook(Client& client);
    void UpdateScores(Client& client, const FishConfig& fish);
    void TellBoard(Client& client, const std::string& name); // that it has changed

    // room_possessions.cpp
    void TellPossessions(Client& client); // all, to who has just come in
    void TellGoods(Client& client, GoodsType type, const GoodsInventory& goods);
    void EquipBait(Client& client, uint16_t bait);
    void SetBaitMultiplier(Client& client, uint16_t multiplier);
    void UsePowerUp(Client& client, uint16_t id);
    void ReceiveKit(Client& client, uint64_t kit);
    // The client has booked what is refused: it hears whether the piece is its own, and what it has of the price.
    void RefuseKit(Client& client, uint64_t kit, const GoodsItem& price);
    std::vector<const NetworkKitData*> WornKits(const Client& client) const;
    void TellKits(Client& to, const std::vector<const NetworkKitData*>& kits);
    void TellKitInventory(Client& client, const std::vector<const NetworkKitData*>& kits);
    void TellGear(Client& client, GoodsType type); // what it has of that
    void TellLoadout(Client& to, const Client& about);
    void Wear(Client& client, const wire::KitLoadoutData* wanted);
    void ActOnKit(Client& client, KitAction action, uint64_t kit);
    void TellFishBook(Client& client); // all of it
    void TellFishBook(Client& client, const std::vector<FishBookEntryProfile>& fishes);
    void UpgradeFish(Client& client, uint16_t species);
    flatbuffers::Offset<wire::RedeemedRating> NextRatings(const Client& client,
                                                          flatbuffers::FlatBufferBuilder& b) const;
    void TellCollections(Client& client);
    void RedeemCollection(Client& client, Element element, Rarity rarity);

    // room_economy.cpp
    static int64_t Today(); // days since 1970
    void BuyProduct(Client& client, uint16_t product);
    void TellKitOffers(Client& client);
    void DrawKitOffers(Client& client);
    bool CountAdView(Client& client, uint16_t placement); // false when it was the last one today
    void RewardAdView(Client& client, uint16_t placement, uint16_t product);
    void MaybeGivePass(Client& client);
    void CheckIn(Client& client);

    // room_activities.cpp
    void TickActivity();
    void TellActivity(Client& client);
    GoodsItem NextPrize(const std::string& uid) const;
    void GivePrize(const std::string& uid);
    void OnCatch(Client& client, const FishConfig& fish, float scale, int coins);

    // room_chests.cpp
    void TellChestSlots(Client& client);
    void ActOnChestSlot(Client& client, int slot, SlotAction action);
    void SkipChestTimer(Client& client, int slot, uint16_t placement);
    void OpenChest(Client& client, uint16_t id); // one that has no lock
    void GiveChest(Client& client, uint16_t id); // what lies in it

    // room_missions.cpp
    void Count(Client& client, const Deed& deed);
    void TellMissions(Client& client, const MissionBook::Missions& missions);
    void RedeemMission(Client& client, uint16_t mission);

    // room_mail.cpp
    void SendMail(const std::string& uid, const std::string& text, const GoodsItem& gift);
    void OpenMail(Client& client, const std::string& id);

    // room_talk.cpp
    bool TakeWord(Client& client); // false when the others have heard enough
    bool MayChat(const Client& client) const;
    void Chat(Client& client, const flatbuffers::String* line);
    void ShowEmote(Client& client, uint16_t emote);

    // room_lessons.cpp
    void CompleteLesson(Client& client, int lesson);
    void TellLessons(Client& client);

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
