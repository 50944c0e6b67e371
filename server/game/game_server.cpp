#include "server/game/game_server.h"

#include "common/enum_util.h"
#include "common/hashing.h"
#include "engine/log.h"
#include "server/connect_tokens.h"

namespace tidewake::server {

namespace {
constexpr double TICK = 0.1;         // seconds
constexpr double TIME_TO_ENTER = 10; // maximum seconds from the opening of the socket to the register message
}

GameServer::GameServer(ServerLoop& loop, DiskSync& diskSync, const ServerData& data, int simulatedPlayers)
    : _loop(loop)
    , _diskSync(diskSync)
    , _data(data)
    , _simulatedPlayers(simulatedPlayers) {
    for (const Row& row : _data.Store.Select("SELECT uid, room, stage FROM present"))
        if (_data.Tables.GameStageDB().Find(row.Text(2)))
            _lastSeen[row.Text(0)] = {Clock::Seconds(), {row.Text(1), row.Text(2)}};
    Tick();
}

void GameServer::Tick() {
    _loop.After(TICK, [this] { Tick(); });
    try {
        LookAround();
        TickRooms();
    } catch (const StoreError& error) { // the rooms' state may differ from the database
        LogError(std::string("Restarting all rooms after a database error: ") + error.what());
        CloseAllRooms();
    }
}

void GameServer::TickRooms() {
    for (auto room = _rooms.begin(); room != _rooms.end();) {
        _simulatedByRoom.at(room->first).Act();
        room->second->Tick();
        // Close each room a while after the last real player has left, see IsForgotten.
        if (!room->second->HumanCount() && room->second->IsForgotten()) {
            _simulatedByRoom.erase(room->first);
            room = _rooms.erase(room);
        } else {
            ++room;
        }
    }
}

// ---- Where the players are, and whether there are too many

void GameServer::LookAround() {
    // TICKS: number of ticks over which _lateTicks is averaged. MINUTES: how long players stay in _lastSeen after they
    // have left. LONGEST_WAY: maximum seconds for a change of rooms.
    constexpr double TICKS = 50, MINUTES = 5, LONGEST_WAY = 10;
    double now = Clock::Seconds();
    _lateTicks += (double(_lastTick && now > _lastTick + 2 * TICK) - _lateTicks) / TICKS;
    _lastTick = now;
    for (auto& [id, room] : _rooms)
        for (auto& [clientId, client] : room->Clients()) {
            _lastSeen[client->Uid] = {now, {id, room->Stage().Id}};
            _lastHere[client->Uid] = now;
        }
    std::erase_if(_underWay, [&](auto& player) { return player.second.Time < now - LONGEST_WAY; });
    std::erase_if(_lastSeen, [&](auto& player) {
        bool isGone = player.second.Time < now - MINUTES * 60;
        if (isGone) _data.Store.Change("DELETE FROM present WHERE uid = ?", {player.first});
        return isGone;
    });
}

bool GameServer::IsTooBusyFor(const std::string& uid) {
    constexpr double MOST_LATE = 0.1;
    constexpr size_t FEW = 50; // players; with fewer, it must be other programs that keep the machine busy
    return _lateTicks > MOST_LATE && _lastSeen.size() > FEW && !IsAround(uid);
}

// ---- Joining a room

void GameServer::Accept(std::shared_ptr<AcceptedSocket> socket) {
    auto session = std::make_shared<Session>();
    std::weak_ptr<AcceptedSocket> weak = socket; // the socket's own handlers must not keep it alive
    socket->OnText = [session](std::string_view text) { session->Token = text; };
    socket->OnBinary = [=, this](std::span<const uint8_t> frame) {
        if (auto socket = weak.lock()) OnFrame(socket, *session, frame);
    };
    socket->OnEnd = [=, this] {
        if (auto room = _rooms.find(session->Room); room != _rooms.end()) room->second->Leave(session->ClientId);
    };
    _loop.After(TIME_TO_ENTER, [=, this] {
        if (auto socket = weak.lock(); socket && !session->ClientId)
            Refuse(socket, DisconnectReason::ConnectingTimedOut);
    });
}

void GameServer::OnFrame(const std::shared_ptr<AcceptedSocket>& socket, Session& session,
                         std::span<const uint8_t> frame) {
    if (!session.ClientId) {
        try {
            std::unique_ptr<Client> client;
            auto refused = _data.Store.InTransaction([&] { return Register(socket, session, frame, client); });
            if (refused != DisconnectReason::None) return Refuse(socket, refused);
            _rooms.at(session.Room)->Join(std::move(client));
        } catch (const StoreError& error) {
            LogError(std::string("A player cannot join: ") + error.what());
            if (auto room = _rooms.find(session.Room); room != _rooms.end()) room->second->Leave(session.ClientId);
            return Refuse(socket, DisconnectReason::ServerError);
        }
    }
    if (auto room = _rooms.find(session.Room); room != _rooms.end()) room->second->Receive(session.ClientId, frame);
}

// The first frame must begin with a ClientRegister message, with the client id that belongs to the token sent before.
DisconnectReason GameServer::Register(const std::shared_ptr<AcceptedSocket>& socket, Session& session,
                                      std::span<const uint8_t> frame, std::unique_ptr<Client>& client) {
    Admission admission = UseToken(_data.Store, session.Token);
    if (admission.Refused != DisconnectReason::None) return admission.Refused;
    try {
        ByteReader reader(frame);
        if (NetworkMessageType(reader.ReadByte()) != NetworkMessageType::ClientRegister ||
            ReadTable<wire::MessageClientRegister>(reader).client_id() != admission.ClientId)
            return DisconnectReason::ConnectionDenied;
    } catch (const ReadError&) {
        return DisconnectReason::ConnectionDenied;
    }
    socket->SetAccount(admission.Uid);
    Kick(admission.Uid, DisconnectReason::OtherDevice);
    const GameStageConfig* stage = _data.Tables.GameStageDB().Find(admission.Stage);
    if (!stage) return DisconnectReason::RoomClosed;
    Room& room = Open(admission.Room, *stage, admission.Uid);
    if (room.IsFull()) _simulatedByRoom.at(room.Id()).RemoveOne();
    if (room.IsFull()) return DisconnectReason::RoomClosed;
    session.ClientId = admission.ClientId;
    session.Room = room.Id();
    bool isVisitor = IsVisitor(admission.Uid, *stage);
    client = std::make_unique<Client>(_data, *stage, admission.Uid, isVisitor);
    client->Id = admission.ClientId;
    // Runs an action, such as sending a network frame, only once all changes to the player's data are on disk. The
    // actions keep their order.
    auto inTurn = [this, uid = client->Uid](std::function<void()> action) {
        _diskSync.WhenSynced(_data.Store.LastChangeOf(uid), std::move(action));
    };
    client->Send = [=, waiting = std::make_shared<size_t>()](std::vector<uint8_t> frame) {
        *waiting += frame.size();
        // Frames wait until the player's changes are on disk. If too many bytes wait, the disk no longer responds.
        if (*waiting > AcceptedSocket::MOST_WAITING) return socket->Close(1011, "server error");
        inTurn([=, frame = std::move(frame)]() mutable {
            *waiting -= frame.size();
            socket->SendBinary(std::move(frame));
        });
    };
    client->IsBehind = [socket] { return socket->IsBehind(); };
    client->End = [=, this, weak = std::weak_ptr(socket)](DisconnectReason reason) {
        inTurn([=, this] {
            auto socket = weak.lock();
            if (!socket) return;
            if (reason == DisconnectReason::None)
                socket->Close();
            else
                Refuse(socket, reason);
        });
    };
    _lastSeen[client->Uid] = {Clock::Seconds(), {room.Id(), stage->Id}}; // other clients will ask where the player is
    _underWay.erase(client->Uid);
    _data.Store.Change("INSERT INTO present (uid, room, stage) VALUES (?, ?, ?) "
                       "ON CONFLICT DO UPDATE SET room = excluded.room, stage = excluded.stage",
                       {client->Uid, room.Id(), stage->Id});
    if (!isVisitor) _data.Store.Change("UPDATE users SET last_stage = ? WHERE uid = ?", {stage->Id, client->Uid});
    return DisconnectReason::None;
}

// Sends the reason first and closes a second later: a client that gets both at once notices only the close.
void GameServer::Refuse(std::shared_ptr<AcceptedSocket> socket, DisconnectReason reason) {
    LogWarning("Refused a client: " + std::string(EnumUtil::Name(reason)));
    ByteWriter frame;
    WriteTable(frame, [&](auto& b) { return wire::CreateMessageClientDisconnect(b, uint8_t(reason)); });
    frame.WriteByte(255);
    socket->OnText = nullptr;
    socket->OnBinary = nullptr;
    socket->SendBinary(frame.Take());
    _loop.After(1, [socket] { socket->Close(); });
}

void GameServer::Kick(const std::string& uid, DisconnectReason reason) {
    for (auto& [id, room] : _rooms)
        for (auto& [clientId, client] : room->Clients())
            if (client->Uid == uid) {
                auto end = client->End;
                uint64_t gone = clientId;
                room->Leave(gone);
                return end(reason);
            }
}

// ---- Rooms

void GameServer::CloseAllRooms() {
    for (auto& [id, room] : _rooms)
        for (auto& [clientId, client] : room->Clients()) client->End(DisconnectReason::None);
    _simulatedByRoom.clear();
    _rooms.clear();
}

Room& GameServer::Open(const std::string& id, const GameStageConfig& stage, const std::string& uid) {
    if (auto found = _rooms.find(id); found != _rooms.end()) return *found->second;
    auto room = std::make_unique<Room>(id, stage, _data);
    room->OnMail = [this](const std::string& uid) {
        for (auto& [id, room] : _rooms)
            for (auto& [clientId, client] : room->Clients())
                if (client->Uid == uid) client->SendMessage([](auto& b) { return wire::CreateMessageInboxRefresh(b); });
    };
    _simulatedByRoom.try_emplace(id, *room, _data, _simulatedPlayers, uid, _simulatedByRoom);
    return *(_rooms[id] = std::move(room));
}

std::optional<RoomDirectory::Place> GameServer::PlaceOf(const std::string& uid) {
    if (auto goal = _underWay.find(uid); goal != _underWay.end()) return goal->second.Where;
    auto seen = _lastSeen.find(uid);
    if (seen == _lastSeen.end()) return {};
    auto room = _rooms.find(seen->second.Where.Room);
    auto isPlayer = [&uid](auto& client) { return client.second->Uid == uid; };
    // The player may have left just now.
    if (room == _rooms.end() || std::ranges::none_of(room->second->Clients(), isPlayer)) return {};
    return seen->second.Where;
}

std::optional<double> GameServer::SecondsAway(const std::string& uid) {
    auto here = _lastHere.find(uid);
    return here == _lastHere.end() ? std::nullopt : std::optional(Clock::Seconds() - here->second);
}

std::vector<std::pair<std::string, int>> GameServer::PlayersByStage() {
    std::map<std::string, int> counts;
    for (auto& [id, room] : _rooms) counts[room->Stage().Id] += room->HumanCount();
    return {counts.begin(), counts.end()};
}

// Sends the player's PlayerConfig to the others in the room, twice. The first message may have news, such as more
// experience, that the others would otherwise get only when the player reaches a new level. The second is identical,
// which tells clients to reload the player's profile from the backend.
void GameServer::BroadcastPlayerInfo(const std::string& uid) {
    for (auto& [id, room] : _rooms)
        for (auto& [clientId, client] : room->Clients())
            if (client->Uid == uid)
                for (int i = 0; i < 2; ++i) room->Introduce(*client);
}

}
