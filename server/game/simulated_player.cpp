#include "server/game/simulated_player.h"

#include "common/localization.h"
#include "engine/clock.h"
#include "model/fixed_point.h"

namespace tidewake::server {

namespace {

// The same few people in every room, with accounts like everybody's.
std::string Account(Store& store, const GameDatabases& tables, int number) {
    std::string uid = "mate000" + std::to_string(number), now = TimeUtil::Format(DateTime::UtcNow());
    if (store.Change("INSERT OR IGNORE INTO users (uid, first_login, last_login) VALUES (?, ?, ?)", {uid, now, now}))
        store.Change("UPDATE users SET name = ? WHERE uid = ?", {tables.PlayerNameDB().GenerateRandomName(), uid});
    return uid;
}

}

SimulatedPlayer::SimulatedPlayer(Room& room, Store& store, const GameDatabases& tables, int number)
    : _room(room)
    , _clientId(0x5EA0000000000000u + uint64_t(number))
    , _random(uint64_t(number) + 1) {
    auto client = std::make_unique<Client>();
    client->Id = _clientId;
    client->Uid = Account(store, tables, number);
    client->Send = [](std::vector<uint8_t>) {}; // it looks at the room itself
    client->End = [](DisconnectReason) {};
    uint32_t boat = (room.Join(std::move(client)), room.Clients().at(_clientId)->Boat);
    _x = _goal = NetworkMessageUtil::NetToPos(room.Find(boat)->Last.position().x());
}

// Rests for a while, then rows to another place nearby.
void SimulatedPlayer::Act() {
    auto self = _room.Clients().find(_clientId);
    if (self == _room.Clients().end()) return;
    double now = Clock::Seconds();
    if (std::abs(_goal - _x) < 0.05f && now > _restsUntil) {
        _restsUntil = now + _random.Float(4, 12);
        float edge = float(_room.Stage().WorldWidth) / 2 - 8;
        _goal = std::clamp(_x + _random.Float(-12, 12), -edge, edge);
    }
    _x += std::clamp(_goal - _x, -0.25f, 0.25f);

    ++_sequence;
    auto at = [](float x, float y) {
        return wire::Vec2(NetworkMessageUtil::PosToNet(x), NetworkMessageUtil::PosToNet(y));
    };
    wire::SyncEntityState states[] = {{self->second->Boat, _sequence, at(_x, 0), 0},
                                      {self->second->Hook, _sequence, at(_x + 1.5f, 1), 0}};
    ByteWriter frame;
    WriteTable(frame, NetworkMessageType::SyncEntities,
               [&](auto& b) { return wire::CreateMessageSyncEntities(b, b.CreateVectorOfStructs(states, 2)); });
    Say(frame);
}

void SimulatedPlayer::Say(ByteWriter& frame) {
    frame.WriteByte(255);
    _room.Receive(_clientId, frame.Take());
}

}
