#include "server/game/simulated_player.h"

#include "common/collections.h"
#include "common/localization.h"
#include "engine/clock.h"

namespace tidewake::server {

namespace {

constexpr std::array LINES{
    "Anything biting over there?",
    "Nice and calm out here",
    "The big ones are down deep today",
    "Phew, that one pulled my boat along",
    "Which bait are you using?",
    "Let the line rest when it turns red",
    "Love your hat!",
    "One more cast, then dinner. Really.",
    "Did you see that shadow down there?",
    "My reel needs some oil",
};

// The same few people in every room, with accounts like everybody's.
std::string Account(const ServerData& data, int number) {
    std::string uid = "mate000" + std::to_string(number), now = TimeUtil::Format(DateTime::UtcNow());
    if (data.Store.Change("INSERT OR IGNORE INTO users (uid, first_login, last_login) VALUES (?, ?, ?)",
                          {uid, now, now}))
        data.Store.Change("UPDATE users SET name = ? WHERE uid = ?",
                          {data.Tables.PlayerNameDB().GenerateRandomName(), uid});
    return uid;
}

// Nobody looks like the other: each has a boat, a face and a hat that anybody may find early.
void Dress(const ServerData& data, Client& client, size_t number) {
    NetworkKitLoadoutData worn = client.Profile->Loadout();
    std::vector<uint16_t> gear;
    for (GoodsType slot : {GoodsType::Fisher, GoodsType::Hat, GoodsType::Boat}) {
        std::vector<const GearConfig*> choice = data.Tables.GearDB().GetConfigs(slot);
        std::erase_if(choice, [](const GearConfig* config) { return config->Rarity > Rarity::Rare; });
        NetworkKitData kit = *client.Profile->Kit(worn[slot]);
        gear.push_back(kit.GearHashedID =
                           choice[(number + gear.size() * (number / choice.size())) % choice.size()]->HashedId());
        worn[slot] = client.Profile->AddKit(std::move(kit));
    }
    client.Profile->Wear(worn);
    data.Store.Change("UPDATE users SET avatar = ? WHERE uid = ?",
                      {std::to_string(gear[0]) + "," + std::to_string(gear[1]) + ",0", client.Uid});
}

}

SimulatedPlayer::SimulatedPlayer(Room& room, const ServerData& data, int number)
    : _room(room)
    , _data(data)
    , _clientId(0x5EA0000000000000u + uint64_t(number))
    , _random(uint64_t(number) + 1) {
    auto client = std::make_unique<Client>();
    client->Id = _clientId;
    client->Uid = Account(data, number);
    client->TutorialStates = Client::ALL_TUTORIALS;
    client->Profile = std::make_unique<Profile>(data, client->Uid);
    if (GoodsItem pass(GoodsType::License, uint16_t(LicenseID::AdventureVIP), 1);
        !client->Profile->Amount(pass.GoodsType, pass.ID))
        client->Profile->Exchange({}, pass); // it likes to chat
    if (client->Profile->Kits().size() <= GEAR_SLOTS.size())
        Dress(data, *client, size_t(number) + 1); // it has nothing yet but what it wears
    client->Send = [](std::vector<uint8_t>) {};   // it looks at the room itself
    client->End = [](DisconnectReason) {};
    uint32_t boat = (room.Join(std::move(client)), room.Clients().at(_clientId)->Boat);
    _x = _goal = FromNet(room.Find(boat)->Last.position()).X;
    Do(Doing::Rest, _random.Float(1, 8));
    _speaksAt = Clock::Seconds() + _random.Float(20, 200);
}

void SimulatedPlayer::Do(Doing next, float seconds) {
    _doing = next;
    _until = Clock::Seconds() + seconds;
}

void SimulatedPlayer::Act() {
    auto found = _room.Clients().find(_clientId);
    if (found == _room.Clients().end()) return;
    Client& self = *found->second;
    bool isOver = Clock::Seconds() > _until;
    switch (_doing) {
    case Doing::Row:
        _x += std::clamp(_goal - _x, -0.25f, 0.25f);
        if (std::abs(_goal - _x) < 0.05f) Do(Doing::Rest, _random.Float(1, 4));
        break;
    case Doing::Rest:
        if (!isOver) break;
        if (IsCrowded(_x) || _random.Float(0, 1) < 0.3f) {
            float edge = float(_room.Stage().WorldWidth) / 2 - 8;
            for (int tries = 8; tries && (_goal == _x || IsCrowded(_goal)); --tries)
                _goal = std::clamp(_x + _random.Float(-12, 12), -edge, edge);
            Do(Doing::Row, 0);
        } else {
            Animate(self, FisherAnimationState::cast);
            Say([&](auto& b) { return wire::CreateMessageLineCast(b, self.Boat); });
            _hook = {_random.Float(2, 5), -1.5f};
            Do(Doing::Sink, _random.Float(6, 14));
        }
        break;
    case Doing::Sink:
        _hook.Y = std::max(-_random.Float(6, 9), _hook.Y - 0.12f);
        if (!isOver && !self.Line.Fish) break;
        Animate(self, FisherAnimationState::struggle);
        Do(Doing::Reel, _random.Float(2, 30)); // it breaks the line when it takes too long
        break;
    case Doing::Reel: Reel(self); break;
    }
    Sync(self);
    if (Clock::Seconds() > _speaksAt) Speak(self);
}

// A word now and then, mostly one of those that need no typing
void SimulatedPlayer::Speak(const Client& self) {
    _speaksAt = Clock::Seconds() + _random.Float(100, 400);
    const auto& emotes = _data.Tables.ChatDB().GetConfigs();
    if (_random.Float(0, 1) < 0.6f && !emotes.empty()) {
        uint16_t emote = ListExtension::PickOne(emotes, _random).HashedId();
        Say([&](auto& b) { return wire::CreateMessageEmote(b, emote, self.Id, self.Boat); });
    } else {
        const char* line = LINES[size_t(_random.Int(0, int(LINES.size())))];
        Say([&](auto& b) { return wire::CreateMessageChat(b, b.CreateString(line), self.Id); });
    }
}

bool SimulatedPlayer::IsCrowded(float x) const {
    constexpr float BOAT = 4;
    return std::ranges::any_of(_room.Clients(), [&](auto& other) {
        const Entity* boat = other.first == _clientId ? nullptr : _room.Find(other.second->Boat);
        return boat && std::abs(FromNet(boat->Last.position()).X - x) < BOAT;
    });
}

void SimulatedPlayer::Reel(Client& self) {
    float speed = self.Line.Fish ? 0.12f : 0.2f;
    const Entity* fish = _room.Find(self.Line.Fish);
    bool breaks = fish && (fish->Fish->HitPoints > 0 || Clock::Seconds() > _until);
    if (_hook.Length() > speed && !breaks) {
        _hook -= _hook.Normalized() * speed;
        return;
    }
    _hook = {};
    Animate(self, self.Line.Fish && !breaks ? FisherAnimationState::happy : FisherAnimationState::normal);
    if (breaks)
        Say([&](auto& b) { return wire::CreateMessageLineBroken(b, self.Hook); });
    else
        Say([&](auto& b) { return wire::CreateMessageHookCollected(b, self.Hook, self.Line.Fish); });
    Do(Doing::Rest, _random.Float(4, 14)); // a player who hurries is among the best
}

// Where boat, hook and fish are
void SimulatedPlayer::Sync(const Client& self) {
    constexpr Vec2 ROD_TIP{1.5f, 1.5f};
    ++_sequence;
    Vec2 hook = Vec2{_x, 0} + ROD_TIP + _hook;
    std::vector<wire::SyncEntityState> states{{self.Boat, _sequence, ToNet({_x, 0}), 0},
                                              {self.Hook, _sequence, ToNet(hook), 0}};
    if (self.Line.Fish) states.emplace_back(self.Line.Fish, _sequence, ToNet(hook), 192); // head up
    Say([&](auto& b) { return wire::CreateMessageSyncEntities(b, b.CreateVectorOfStructs(states)); });
}

void SimulatedPlayer::Animate(const Client& self, FisherAnimationState state) {
    Say([&](auto& b) { return wire::CreateMessageSyncFisherAnimation(b, self.Boat, uint8_t(state)); });
}

template<class Create> void SimulatedPlayer::Say(Create create) {
    ByteWriter frame;
    WriteTable(frame, create);
    frame.WriteByte(255);
    _room.Receive(_clientId, frame.Take());
}

}
