// Lets players with a good connect token into their rooms, and keeps the rooms running.
#pragma once

#include "server/game/room.h"
#include "server/game/simulated_player.h"
#include "server/rest/routes.h"

namespace tidewake::server {

class GameServer : public RoomDirectory {
public:
    GameServer(ServerLoop& loop, const ServerData& data, int simulatedPlayers);

    void Accept(std::shared_ptr<ServerSocket> socket);

    Place RoomOfStage(const std::string& stageId, const std::string& uid) override;
    std::optional<Place> FindRoom(const std::string& room, const std::string& uid) override;
    bool IsTooBusyFor(const std::string& uid) override;
    std::optional<Place> PlaceOf(const std::string& uid) override;
    std::vector<std::pair<std::string, int>> PlayersByStage() override;

private:
    struct Session { // from the socket's opening on
        std::string Token;
        uint64_t ClientId = 0; // once it is registered
        std::string Room;
    };

    void OnFrame(const std::shared_ptr<ServerSocket>& socket, Session& session, std::span<const uint8_t> frame);
    DisconnectReason Register(const std::shared_ptr<ServerSocket>& socket, Session& session,
                              std::span<const uint8_t> frame, std::unique_ptr<Client>& client);
    void Post(const std::shared_ptr<ServerSocket>& socket, std::vector<uint8_t> frame);
    void Deliver();
    void Refuse(std::shared_ptr<ServerSocket> socket, DisconnectReason reason);
    void SendAway(const std::string& uid); // who comes in again elsewhere
    Room& Open(const std::string& id, const GameStageConfig& stage);
    std::map<std::string, int> TakenPlaces(const std::string& stageId, const std::string& exceptUid); // by room
    void Tick();
    void WatchLoad();

    ServerLoop& _loop;
    ServerData _data;
    int _simulatedPlayers;
    std::map<std::string, std::unique_ptr<Room>> _rooms;
    std::map<std::string, std::vector<std::unique_ptr<SimulatedPlayer>>> _simulated;     // by room
    std::vector<std::pair<std::shared_ptr<ServerSocket>, std::vector<uint8_t>>> _posted; // frames that leave at once
    double _nextTick = 0, _lateTicks = 0;              // when it is due; the share of late ones in the last seconds
    std::unordered_map<std::string, double> _lastHere; // when each player was, for some minutes
};

}
