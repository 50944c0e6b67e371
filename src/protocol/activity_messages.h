// Messages about activities, missions, leaderboards and the inbox.
#pragma once

#include "model/goods_inventory.h"
#include "model/wire_records.h"
#include "protocol/network_message.h"

namespace tidewake {

struct NetworkMessageActivityRequest : MessageOf<NetworkMessageType::ActivityRequest> {};

struct NetworkMessageActivityUpdate : MessageOf<NetworkMessageType::ActivityUpdate> {
    uint16_t ActivityHashedID = 0;
    uint32_t StartTime = 0, EndTime = 0; // seconds after midnight UTC; an end before the start is on the next day
    uint16_t TargetFishHashedID = 0;
    int TargetAmount = 0;
    int Progress = 0;
    bool Finalized = false;
    std::vector<ActivityEntry> Leaderboard; // best first
    GoodsInventory Reward;

    void Slots(auto& slots) {
        slots(ActivityHashedID, StartTime, EndTime, TargetFishHashedID, TargetAmount, Progress, Finalized, Leaderboard,
              Reward);
    }
};

struct NetworkMessageMissionStateRequest : MessageOf<NetworkMessageType::MissionStateRequest> {
    std::vector<uint16_t> MissionsID; // empty: all missions

    void Slots(auto& slots) { slots(MissionsID); }
};

struct NetworkMessageMissionStateUpdate : MessageOf<NetworkMessageType::MissionStateUpdate> {
    std::vector<NetworkMissionStateData> MissionsState;

    void Slots(auto& slots) { slots(MissionsState); }
};

struct NetworkMessageMissionActionRequest : MessageOf<NetworkMessageType::MissionActionRequest> {
    uint16_t MissionID = 0;
    MissionAction Action = MissionAction::None;

    void Slots(auto& slots) { slots(MissionID, Action); }
};

// A leaderboard on the backend has changed.
struct NetworkMessageLeaderboardRefreshed : MessageOf<NetworkMessageType::LeaderboardRefreshed> {
    std::string LeaderboardID;

    void Slots(auto& slots) { slots(LeaderboardID); }
};

struct NetworkMessageInboxOpenRequest : MessageOf<NetworkMessageType::InboxOpenRequest> {
    std::optional<std::string> MessageID;

    void Slots(auto& slots) { slots(MessageID); }
};

struct NetworkMessageInboxOpenReply : MessageOf<NetworkMessageType::InboxOpenReply> {
    GoodsInventory Reward;

    void Slots(auto& slots) { slots(Reward); }
};

// The player's inbox on the backend has changed.
struct NetworkMessageInboxRefresh : MessageOf<NetworkMessageType::InboxRefresh> {};

}
