#include "server/game/simulated_player.h"

#include "common/collections.h"
#include "common/localization.h"
#include "engine/clock.h"
#include "server/game/kit_lottery.h"
#include "server/rest/routes.h"

namespace tidewake::server {

namespace {

// Returns the account of the stage's simulated player with this number. The account is created on first use, and is
// like any other.
std::string Account(const ServerData& data, const GameStageConfig& stage, int number) {
    Store& store = data.Store;
    return store.InTransaction([&] {
        auto known = store.Select("SELECT uid FROM mates WHERE place = ? AND number = ?", {stage.Index, number});
        if (!known.empty()) return known[0].Text(0);
        std::string uid = NewAccount(store), now = TimeUtil::Format(DateTime::UtcNow());
        store.Change("INSERT INTO mates (place, number, uid) VALUES (?, ?, ?)", {stage.Index, number, uid});
        store.Change("INSERT INTO users (uid, name, first_login, last_login, xp) VALUES (?, ?, ?, ?, ?)",
                     {uid, data.Tables.PlayerNameDB().GenerateRandomName(), now, now,
                      data.Tables.PlayerLevelDB().GetLevelXPNeeded(
                          stage.GameModeID, stage.LevelRequired + number % stage.MaxPlayerCount)});
        return uid;
    });
}

// Gives a new simulated player a rod that suits the stage's level; some get a better hat or boat. On each stage,
// simulated player 0 wears one of the characters that everybody has, and the others wear costumes, so that they look
// different.
void Dress(const ServerData& data, Client& client, int number, const GameStageConfig& stage) {
    constexpr int LEVELS = 12; // number of levels after which the rod's rarity rises by one
    int suitable = 1 + stage.LevelRequired / LEVELS, plainest = std::clamp(suitable - 1, 1, 3);
    NetworkKitLoadoutData worn = client.Profile.Loadout();
    auto wear = [&](GoodsType slot, int rarity) {
        worn[slot] = client.Profile.AddKit(KitLottery::Draw(data, slot, Rarity(rarity)));
    };
    wear(GoodsType::Rod, suitable);
    wear(GoodsType::Boat, plainest + number % 3);
    wear(GoodsType::Hat, plainest + (number + 2 + number / 3) % 3);
    auto characters = client.Profile.Characters();
    if (characters.size() > 1) characters.erase(characters.begin()); // skip the one that every player begins as
    if (number)
        wear(GoodsType::Fisher, plainest + (number + stage.Index) % 3);
    else
        worn[GoodsType::Fisher] = characters[size_t(stage.Index) % characters.size()]->ID;
    client.Profile.Wear(worn);
    auto gear = [&](GoodsType slot) { return std::to_string(client.Profile.Kit(worn[slot])->GearHashedID); };
    data.Store.Change("UPDATE users SET avatar = ? WHERE uid = ?",
                      {gear(GoodsType::Fisher) + "," + gear(GoodsType::Hat) + ",0", client.Uid});
}

}

SimulatedPlayer::SimulatedPlayer(Room& room, const ServerData& data, int number)
    : Number(number)
    , _room(room)
    , _data(data)
    , _clientId(0x5EA0000000000000u + uint64_t(number))
    , _random(uint64_t(number) + 1)
    , _line(size_t(number)) {
    auto client = std::make_unique<Client>(data, room.Stage(), Account(data, room.Stage(), number));
    client->Id = _clientId;
    client->IsSimulated = true;
    // Leaderboards are for real players, and for the few simulated ones that everybody has met on the first stage.
    client->IsOnBoards = room.Stage().LevelRequired == 1 && number < 3;
    client->TutorialStates = Client::ALL_TUTORIALS;
    if (GoodsItem pass(GoodsType::License, uint16_t(LicenseID::AdventureVIP), 1);
        !client->Profile.Amount(pass.GoodsType, pass.ID))
        client->Profile.Exchange({}, pass); // only players with the pass can chat
    bool isNew = client->Profile.GearCount() < GEAR_SLOTS.size();
    if (isNew) Dress(data, *client, number, room.Stage());
    client->Send = [](std::vector<uint8_t>) {}; // simulated players read the room's state directly
    client->End = [](DisconnectReason) {};
    room.Join(std::move(client));
    _x = _goal = room.BoatPosition(*room.Clients().at(_clientId)).X;
    Do(Doing::Rest, _random.Float(1, 8));
    _speaksAt = Clock::Seconds() + _random.Float(20, 200);
}

void SimulatedPlayer::Do(Doing next, float seconds) {
    _doing = next;
    _until = Clock::Seconds() + seconds;
}

void SimulatedPlayer::Act() {
    constexpr float SIGHT = 12; // world units, to both sides of its boat
    auto found = _room.Clients().find(_clientId);
    if (found == _room.Clients().end()) return;
    Client& self = *found->second;
    bool isOver = Clock::Seconds() > _until, isThere = Row();
    switch (_doing) {
    case Doing::Rest:
        if (!isThere) Do(Doing::Rest, _random.Float(1, 4));
        if (!isThere || !isOver) break;
        if (float near = ChoosePlace(); std::abs(near - _x) > SIGHT || _random.Float(0, 1) < 0.3f) {
            _goal = near + _random.Float(-SIGHT, SIGHT);
        } else {
            Animate(self, FisherAnimationState::cast);
            Say([&](auto& b) { return wire::CreateMessageLineCast(b, self.Boat); });
            _hook = {_side * _random.Float(2, 5), -1.5f};
            Do(Doing::Sink, _random.Float(6, 14));
        }
        break;
    case Doing::Sink:
        _hook.Y = std::max(-_random.Float(6, 9), _hook.Y - 0.12f);
        if (!isOver && !self.Line.Fish) break;
        Animate(self, FisherAnimationState::struggle);
        Do(Doing::Reel, _random.Float(2, 30)); // if the fish isn't landed by then, the line breaks
        break;
    case Doing::Reel: Reel(self); break;
    }
    Sync(self);
    if (Clock::Seconds() > _speaksAt) Speak(self);
}

// Returns a greeting, if there is one to return. Otherwise shows an emote or, less often, sends a chat message.
void SimulatedPlayer::Speak(const Client& self) {
    _speaksAt = Clock::Seconds() + _random.Float(100, 400);
    // Vary how fast the simulated player fishes, so that real players who hurry win most contests, but not all.
    _pause = _random.Float(1, 20);
    if (std::exchange(_greets, false)) return Show(self, HELLO);
    const auto& emotes = _data.Tables.ChatDB().GetConfigs();
    if (_random.Float(0, 1) < 0.6f && !emotes.empty()) {
        Show(self, ListExtension::PickOne(emotes, _random).HashedId());
    } else if (const auto& lines = _data.Rules.ChatLines; !lines.empty()) {
        // Simulated players 0, 1 and 2 begin with lines 0, 1 and 2. In steps of three, they rarely repeat each other.
        constexpr size_t STEP = 3;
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

// Returns the X of a random real player's boat, so that real players have company, or the current X.
float SimulatedPlayer::ChoosePlace() {
    float place = _x;
    for (auto& [id, client] : _room.Clients())
        if (!client->IsSimulated && _random.Float(0, 1) < 0.5f) place = _room.BoatPosition(*client).X;
    return place;
}

// Returns the place closest to this one, between left and right, at which no real player sees only a part of this boat.
float SimulatedPlayer::InSightOrOut(float place, float left, float right) const {
    constexpr float ROOM = Room::BOAT_ROOM;
    constexpr float OUT = 11.5f; // at this distance from the player's boat, an upright phone shows no part of this one
    for (auto& [id, client] : _room.Clients()) {
        if (client->IsSimulated) continue;
        float x = _room.BoatPosition(*client).X, away = std::abs(place - x), side = place < x ? -1.f : 1.f;
        if (away >= OUT) continue;
        float out = x + side * OUT;
        place = away > (ROOM + OUT) / 2 && out >= left && out <= right ? out : std::clamp(x + side * ROOM, left, right);
    }
    return place;
}

// Rows towards _goal, as near as the other boats allow. While fishing, it only makes way for them. It stays between the
// two boats next to it, and passes one of these only if they are too close together.
bool SimulatedPlayer::Row() {
    constexpr float STEP = 0.25f; // world units per tick
    // A little less than BOAT_ROOM, so that this boat stays if another arrives exactly BOAT_ROOM away.
    constexpr float ROOM = Room::BOAT_ROOM - STEP;
    if (_doing != Doing::Rest) _goal = _x;
    float edge = _room.EndForBoats();
    std::vector<float> boats{-edge - ROOM, edge + ROOM};
    for (auto& [id, other] : _room.Clients())
        if (id != _clientId) boats.push_back(_room.BoatPosition(*other).X);
    std::ranges::sort(boats);
    float place = _x, open = _side, shortest = std::numeric_limits<float>::max();
    for (size_t i = 1; i < boats.size(); ++i) { // find the nearest gap between two boats
        float left = boats[i - 1] + ROOM, right = boats[i] - ROOM;
        if (left > right) continue; // too narrow
        float away = std::abs(std::clamp(_x, left, right) - _x);
        if (away >= shortest) continue;
        shortest = away;
        place = std::clamp(_goal, left, right);
        if (_doing == Doing::Rest) place = InSightOrOut(place, left, right);
        open = place - left < right - place ? 1 : -1; // the side with more open water
    }
    float way = place - _x;
    // Row forwards, but cast to where no boat is close.
    if (_doing == Doing::Rest) _side = std::abs(way) <= STEP ? open : way < 0 ? -1 : 1;
    _x += std::clamp(way, -STEP, STEP);
    return std::abs(way) <= STEP;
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

// Sends the positions of boat, hook and fish.
void SimulatedPlayer::Sync(const Client& self) {
    const Vec2 rodTip{_side * 1.5f, 1.5f};
    ++_sequence;
    Vec2 hook = Vec2{_x, 0} + rodTip + _hook;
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
