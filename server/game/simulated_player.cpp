#include "server/game/simulated_player.h"

#include "common/collections.h"
#include "common/localization.h"
#include "common/text_format.h"
#include "engine/clock.h"
#include "server/game/kit_lottery.h"

namespace tidewake::server {

namespace {

// Each place has a few people of its own, with accounts like everybody's: the number begins with their first level.
std::string Account(const ServerData& data, const GameStageConfig& stage, int number) {
    std::string uid = "mate" + TextArg(100 * (stage.LevelRequired - 1) + number).Format("0000");
    std::string now = TimeUtil::Format(DateTime::UtcNow());
    int xp = data.Tables.PlayerLevelDB().GetLevelXPNeeded(stage.GameModeID, stage.LevelRequired + number);
    if (data.Store.Change("INSERT OR IGNORE INTO users (uid, first_login, last_login, xp) VALUES (?, ?, ?, ?)",
                          {uid, now, now, xp}))
        data.Store.Change("UPDATE users SET name = ? WHERE uid = ?",
                          {data.Tables.PlayerNameDB().GenerateRandomName(), uid});
    return uid;
}

// A rod that lands what swims where this level begins; face, hat and boat are partly better, and nobody looks like the
// other.
void Dress(const ServerData& data, Client& client, int number, int level) {
    constexpr int LEVELS = 12; // from one rarity to the next
    int suitable = 1 + level / LEVELS, plainest = std::max(1, suitable - 1);
    NetworkKitLoadoutData worn = client.Profile.Loadout();
    auto wear = [&](GoodsType slot, int rarity) {
        NetworkKitData kit = KitLottery::Draw(data, slot, Rarity(rarity));
        uint16_t gear = kit.GearHashedID;
        worn[slot] = client.Profile.AddKit(std::move(kit));
        return std::to_string(gear);
    };
    wear(GoodsType::Rod, suitable);
    wear(GoodsType::Boat, plainest + number % 3);
    std::string face = wear(GoodsType::Fisher, plainest + (number + 1) % 3);
    std::string hat = wear(GoodsType::Hat, plainest + (number + 2 + number / 3) % 3);
    client.Profile.Wear(worn);
    data.Store.Change("UPDATE users SET avatar = ? WHERE uid = ?", {face + "," + hat + ",0", client.Uid});
}

}

SimulatedPlayer::SimulatedPlayer(Room& room, const ServerData& data, int number)
    : _room(room)
    , _data(data)
    , _clientId(0x5EA0000000000000u + uint64_t(number))
    , _random(uint64_t(number) + 1)
    , _line(size_t(number)) {
    auto client = std::make_unique<Client>(data, room.Stage(), Account(data, room.Stage(), number));
    client->Id = _clientId;
    client->IsSimulated = true;
    client->TutorialStates = Client::ALL_TUTORIALS;
    if (GoodsItem pass(GoodsType::License, uint16_t(LicenseID::AdventureVIP), 1);
        !client->Profile.Amount(pass.GoodsType, pass.ID))
        client->Profile.Exchange({}, pass); // it likes to chat
    if (client->Profile.Kits().size() <= GEAR_SLOTS.size())
        Dress(data, *client, number, room.Stage().LevelRequired); // it has nothing yet but what it wears
    client->Send = [](std::vector<uint8_t>) {};                   // it looks at the room itself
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
            float near = _x;
            for (auto& [id, client] : _room.Clients()) // people like to see somebody
                if (!client->IsSimulated && _random.Float(0, 1) < 0.5f)
                    near = FromNet(_room.Find(client->Boat)->Last.position()).X;
            for (int tries = 8; tries && (_goal == _x || IsCrowded(_goal)); --tries)
                _goal = std::clamp(near + _random.Float(-12, 12), -edge, edge);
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
    _pause = _random.Float(1, 20); // who hurries wins more contests than not, and who doesn't wins some
    if (std::exchange(_greets, false)) return Show(self, HELLO);
    const auto& emotes = _data.Tables.ChatDB().GetConfigs();
    if (_random.Float(0, 1) < 0.6f && !emotes.empty()) {
        Show(self, ListExtension::PickOne(emotes, _random).HashedId());
    } else if (const auto& lines = _data.Rules.ChatLines; !lines.empty()) {
        constexpr size_t STEP = 3; // on from the last one; its neighbours begin at others
        const std::string& line = lines[std::exchange(_line, _line + STEP) % lines.size()].Text;
        Say([&](auto& b) { return wire::CreateMessageChat(b, b.CreateString(line), self.Id); });
    }
}

void SimulatedPlayer::Show(const Client& self, uint16_t emote) {
    Say([&](auto& b) { return wire::CreateMessageEmote(b, emote, self.Id, self.Boat); });
}

void SimulatedPlayer::GreetBack() {
    _greets = true;
    _speaksAt = Clock::Seconds() + _random.Float(1, 3);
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
    Do(Doing::Rest, _pause * _random.Float(0.5f, 1.5f));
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
