#include "server/game/game_server.h"

#include "common/enum_util.h"
#include "common/hashing.h"
#include "engine/log.h"
#include "server/admission.h"

namespace tidewake::server {

namespace {
constexpr double TICK = 0.1;             // seconds
constexpr double TIME_TO_ENTER = 10;     // seconds from the socket's opening to the register message
constexpr size_t MOST_WAITING = 4 << 20; // bytes for a client that does not read
}

GameServer::GameServer(ServerLoop& loop, const ServerData& data, int simulatedPlayers)
    : _loop(loop)
    , _data(data)
    , _simulatedPlayers(simulatedPlayers) {
    Tick();
}

void GameServer::Tick() {
    _loop.After(TICK, [this] { Tick(); });
    for (auto room = _rooms.begin(); room != _rooms.end();) {
        for (auto& player : _simulated[room->first]) player->Act();
        room->second->Tick();
        // A room that only simulated players are left in closes.
        if (room->second->Clients().size() <= _simulated[room->first].size() && room->second->IsForgotten()) {
            _simulated.erase(room->first);
            room = _rooms.erase(room);
        } else {
            ++room;
        }
    }
}

// ---- The way in

void GameServer::Accept(std::shared_ptr<ServerSocket> socket) {
    auto session = std::make_shared<Session>();
    std::weak_ptr<ServerSocket> weak = socket; // its own handlers must not keep it
    socket->OnText = [=, this](std::string_view text) {
        if (auto socket = weak.lock()) OnToken(socket, *session, text);
    };
    socket->OnBinary = [=, this](std::span<const uint8_t> frame) {
        if (auto socket = weak.lock()) OnFrame(socket, *session, frame);
    };
    socket->OnEnd = [=, this] {
        if (auto room = _rooms.find(session->Room); session->Registered && room != _rooms.end())
            room->second->Leave(session->ClientId);
    };
    _loop.After(TIME_TO_ENTER, [=, this] {
        if (auto socket = weak.lock(); socket && !session->Registered)
            Refuse(socket, DisconnectReason::ConnectingTimedOut);
    });
}

void GameServer::OnToken(const std::shared_ptr<ServerSocket>& socket, Session& session, std::string_view text) {
    if (session.ClientId) return;
    Admission admission = UseToken(_data.Store, text);
    if (admission.Refused != DisconnectReason::None) return Refuse(socket, admission.Refused);
    const GameStageConfig* stage = _data.Tables.GameStageDB().Find(admission.Stage);
    if (!stage) return Refuse(socket, DisconnectReason::RoomClosed);
    session.ClientId = admission.ClientId;
    session.Uid = admission.Uid;
    session.Room = Open(admission.Room, *stage).Id();
}

void GameServer::OnFrame(const std::shared_ptr<ServerSocket>& socket, Session& session,
                         std::span<const uint8_t> frame) {
    if (!session.ClientId) return Refuse(socket, DisconnectReason::InvalidToken);
    if (!session.Registered) {
        try {
            ByteReader reader(frame);
            if (NetworkMessageType(reader.ReadByte()) != NetworkMessageType::ClientRegister ||
                ReadTable<wire::MessageClientRegister>(reader).client_id() != session.ClientId)
                return Refuse(socket, DisconnectReason::ConnectionDenied);
        } catch (const ReadError&) {
            return Refuse(socket, DisconnectReason::ConnectionDenied);
        }
        Register(socket, session);
    }
    if (auto room = _rooms.find(session.Room); room != _rooms.end()) room->second->Receive(session.ClientId, frame);
}

void GameServer::Register(const std::shared_ptr<ServerSocket>& socket, Session& session) {
    SendAway(session.Uid);
    auto found = _rooms.find(session.Room);
    if (found == _rooms.end() || found->second->IsFull()) return Refuse(socket, DisconnectReason::RoomClosed);
    Room& room = *found->second;
    session.Registered = true;
    auto client = std::make_unique<Client>();
    client->Id = session.ClientId;
    client->Uid = session.Uid;
    if (!_data.HasTutorials) client->TutorialStates = Client::ALL_TUTORIALS;
    for (auto& row : _data.Store.Select("SELECT states FROM tutorials WHERE uid = ?", {session.Uid}))
        client->TutorialStates |= uint32_t(row.Number(0));
    client->Profile = std::make_unique<Profile>(_data, session.Uid);
    client->Send = [socket](std::vector<uint8_t> frame) {
        if (socket->Waiting() > MOST_WAITING)
            socket->Close(1008, "too slow");
        else
            socket->SendBinary(std::move(frame));
    };
    client->End = [this, weak = std::weak_ptr(socket)](DisconnectReason reason) {
        auto socket = weak.lock();
        if (!socket) return;
        if (reason == DisconnectReason::None)
            socket->Close();
        else
            Refuse(socket, reason);
    };
    _data.Store.Change("UPDATE users SET last_stage = ? WHERE uid = ?", {room.Stage().Id, session.Uid});
    room.Join(std::move(client));
}

// The reason first, the end a second later: a client that sees both at once reads only the end.
void GameServer::Refuse(std::shared_ptr<ServerSocket> socket, DisconnectReason reason) {
    LogInformation("A client is sent away: " + std::string(EnumUtil::Name(reason)));
    ByteWriter frame;
    WriteTable(frame, NetworkMessageType::ClientDisconnect,
               [&](auto& b) { return wire::CreateMessageClientDisconnect(b, uint8_t(reason)); });
    frame.WriteByte(255);
    socket->OnText = nullptr;
    socket->OnBinary = nullptr;
    socket->SendBinary(frame.Take());
    _loop.After(1, [socket] { socket->Close(); });
}

void GameServer::SendAway(const std::string& uid) {
    for (auto& [id, room] : _rooms)
        for (auto& [clientId, client] : room->Clients())
            if (client->Uid == uid) {
                auto end = client->End;
                uint64_t gone = clientId;
                room->Leave(gone);
                return end(DisconnectReason::OtherDevice);
            }
}

// ---- Rooms

Room& GameServer::Open(const std::string& id, const GameStageConfig& stage) {
    auto& room = _rooms[id];
    if (room) return *room;
    room = std::make_unique<Room>(id, stage, _data);
    for (int i = 0; i < _simulatedPlayers; ++i)
        _simulated[id].push_back(std::make_unique<SimulatedPlayer>(*room, _data, i));
    return *room;
}

RoomDirectory::Place GameServer::RoomOfStage(const std::string& stageId) {
    for (auto& [id, room] : _rooms)
        if (room->Stage().Id == stageId && !room->IsFull()) return {id, stageId};
    return {ToLower(Hashing::RandomText(10)), stageId}; // opened by the first who comes
}

std::optional<RoomDirectory::Place> GameServer::FindRoom(const std::string& id) {
    auto room = _rooms.find(id);
    if (room == _rooms.end() || room->second->IsFull()) return {};
    return Place{id, room->second->Stage().Id};
}

std::optional<RoomDirectory::Place> GameServer::PlaceOf(const std::string& uid) {
    for (auto& [id, room] : _rooms)
        for (auto& [clientId, client] : room->Clients())
            if (client->Uid == uid) return Place{id, room->Stage().Id};
    return {};
}

std::vector<std::pair<std::string, int>> GameServer::PlayersByStage() {
    std::map<std::string, int> counts;
    for (auto& [id, room] : _rooms) counts[room->Stage().Id] += int(room->Clients().size());
    return {counts.begin(), counts.end()};
}

}
