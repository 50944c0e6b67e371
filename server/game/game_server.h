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

    Place RoomOfStage(const std::string& stageId) override;
    std::optional<Place> FindRoom(const std::string& room) override;
    std::optional<Place> PlaceOf(const std::string& uid) override;
    std::vector<std::pair<std::string, int>> PlayersByStage() override;

private:
    struct Session { // from the socket's opening on
        uint64_t ClientId = 0;
        std::string Uid, Room;
        bool Registered = false;
    };

    void OnToken(const std::shared_ptr<ServerSocket>& socket, Session& session, std::string_view text);
    void OnFrame(const std::shared_ptr<ServerSocket>& socket, Session& session, std::span<const uint8_t> frame);
    void Register(const std::shared_ptr<ServerSocket>& socket, Session& session);
    void Refuse(std::shared_ptr<ServerSocket> socket, DisconnectReason reason);
    void SendAway(const std::string& uid); // who comes in again elsewhere
    Room& Open(const std::string& id, const GameStageConfig& stage);
    void Tick();

    ServerLoop& _loop;
    ServerData _data;
    int _simulatedPlayers;
    std::map<std::string, std::unique_ptr<Room>> _rooms;
    std::map<std::string, std::vector<std::unique_ptr<SimulatedPlayer>>> _simulated; // by room
};

}
