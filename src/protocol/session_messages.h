// These messages open, describe and end a session in a room.
#pragma once

#include "model/wire_records.h"
#include "protocol/network_message.h"

namespace tidewake {

// The first message of a session.
struct NetworkMessageClientRegister : MessageOf<NetworkMessageType::ClientRegister> {
    uint64_t ClientId = 0; // from the connect token

    void Slots(auto& slots) { slots(ClientId); }
};

// The server's reply to ClientRegister, which describes the room.
struct NetworkMessageGameInit : MessageOf<NetworkMessageType::GameInit> {
    std::string GameStageId;
    // How far the server's clock is ahead of this device's, in steps of 100 ns. The message contains the server's time,
    // and the client calculates the difference on arrival.
    int64_t ServerOffset = 0;
    float WorldWidth = 0, WorldHeight = 0;
    float GroundDepth = 0;
    float GroundCurveRandomValue = 0;
    int32_t DecorationRandomSeed = 0;

    void Slots(auto& slots) {
        slots(GameStageId, ServerClock{ServerOffset}, WorldWidth, WorldHeight, GroundDepth, GroundCurveRandomValue,
              DecorationRandomSeed);
    }
    void AfterReading() const {
        if (std::min(WorldWidth, WorldHeight) < 1) throw ReadError("A message has an impossible size");
    }
};

struct NetworkMessageClientDisconnect : MessageOf<NetworkMessageType::ClientDisconnect> {
    DisconnectReason Reason = DisconnectReason::None;

    void Slots(auto& slots) { slots(Reason); }
};

// A player has left the room.
struct NetworkMessageClientQuit : MessageOf<NetworkMessageType::ClientQuit> {
    uint64_t ClientId = 0;

    void Slots(auto& slots) { slots(ClientId); }
};

struct NetworkMessageClientInfoRequest : MessageOf<NetworkMessageType::ClientInfoRequest> {
    uint64_t ClientID = 0;

    void Slots(auto& slots) { slots(ClientID); }
};

struct NetworkMessageClientInfoUpdate : MessageOf<NetworkMessageType::ClientInfoUpdate> {
    uint64_t ClientID = 0;
    PlayerConfig Config;

    void Slots(auto& slots) { slots(ClientID, Config); }
};

// What the player sees. Sent ten times per second.
struct NetworkMessageClientCameraInfo : MessageOf<NetworkMessageType::ClientCameraInfo> {
    uint8_t ViewWidth = 0; // whole world units
    float CameraX = 0;

    void Slots(auto& slots) { slots(ViewWidth, Coordinate{CameraX}); }
};

// The client sends a ping with the next number after each change of the player's data. The server returns the number of
// the latest ping in a pong, after all messages that the changes have caused. DeferredUpdates explains why.
struct NetworkMessagePing : MessageOf<NetworkMessageType::Ping> {
    uint16_t PingSequence = 0;

    void Slots(auto& slots) { slots(PingSequence); }
};

struct NetworkMessagePong : MessageOf<NetworkMessageType::Pong> {
    uint16_t PingSequence = 0;

    void Slots(auto& slots) { slots(PingSequence); }
};

// The messages below are defined, but neither the client nor the server sends them.

struct NetworkMessageClientInput : MessageOf<NetworkMessageType::ClientInput> {
    uint64_t ClientId = 0;
    uint8_t MouseButtonMask = 0; // bit n: button n is down
    Vec2 Position;

    void Slots(auto& slots) { slots(ClientId, MouseButtonMask, Position); }
};

struct NetworkMessageDebugDrawLine : MessageOf<NetworkMessageType::DebugDrawLine> {
    Vec2 Start, End;
    std::string Color;
    float Duration = 0;

    void Slots(auto& slots) { slots(Start, End, Color, Duration); }
};

}
