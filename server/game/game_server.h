// Lets players with a valid connect token into their rooms, and keeps the rooms running.
#pragma once

#include "server/disk_sync.h"
#include "server/game/simulated_players.h"
#include "server/rest/routes.h"

namespace tidewake::server {

class GameServer : public RoomDirectory {
public:
    GameServer(ServerLoop& loop, DiskSync& diskSync, const ServerData& data, int simulatedPlayers);

    void Accept(std::shared_ptr<AcceptedSocket> socket);
    // Closes all rooms, after a database error or if the server's date was wrong. Clients rejoin by themselves.
    void CloseAllRooms();

    Place AssignRoom(const std::string& uid, const std::string& wish) override;
    bool IsTooBusyFor(const std::string& uid) override;
    bool IsAvailableTo(const std::string& uid, const GameStageConfig& stage) override;
    bool IsUnlockedFor(const std::string& uid, const GameStageConfig& stage) override;
    bool IsAround(const std::string& uid) override { return _lastSeen.contains(uid); }
    std::optional<Place> PlaceOf(const std::string& uid) override;
    std::optional<double> SecondsAway(const std::string& uid) override;
    std::vector<std::pair<std::string, int>> PlayersByStage() override;
    void BroadcastPlayerInfo(const std::string& uid) override;
    void Kick(const std::string& uid, DisconnectReason reason) override;

private:
    struct Session { // one for each connection, even before the client joins a room
        std::string Token;
        uint64_t ClientId = 0; // 0 until the client has registered
        std::string Room;
    };
    struct Presence {
        double Time = 0;
        Place Where;
    };

    void OnFrame(const std::shared_ptr<AcceptedSocket>& socket, Session& session, std::span<const uint8_t> frame);
    DisconnectReason Register(const std::shared_ptr<AcceptedSocket>& socket, Session& session,
                              std::span<const uint8_t> frame, std::unique_ptr<Client>& client);
    void Refuse(std::shared_ptr<AcceptedSocket> socket, DisconnectReason reason);
    Room& Open(const std::string& id, const GameStageConfig& stage, const std::string& uid);
    void Tick();
    void TickRooms();
    void LookAround();

    // matchmaking.cpp
    Place ChooseRoom(const std::string& uid, const std::string& wish);
    std::optional<Place> RoomOfFriends(const std::string& uid, const std::string& wish);
    Place RoomOfStage(const GameStageConfig& stage, const std::string& uid);
    std::map<std::string, int> PeopleByRoom(const GameStageConfig& stage, const std::string& exceptUid);
    const GameStageConfig& OwnStage(const std::string& uid);
    std::string LastStage(const std::string& uid);
    bool IsVisitor(const std::string& uid, const GameStageConfig& stage);

    ServerLoop& _loop;
    DiskSync& _diskSync;
    ServerData _data;
    int _simulatedPlayers; // number per room
    std::map<std::string, std::unique_ptr<Room>> _rooms;
    SimulatedPlayers::ByRoom _simulatedByRoom;
    double _lastTick = 0, _lateTicks = 0;                // time of the last tick; share of recent ticks that were late
    std::unordered_map<std::string, Presence> _lastSeen; // when and where recent players were last in a room
    std::unordered_map<std::string, Presence> _underWay; // players changing rooms: since when, and where to
    // When each player was last in a room. Unlike _lastSeen, this keeps players until the server ends.
    std::unordered_map<std::string, double> _lastHere;
};

}
