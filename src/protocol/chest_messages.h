// Chests, the slots in which they unlock, and the daily check-in.
#pragma once

#include "model/goods_inventory.h"
#include "model/wire_records.h"
#include "protocol/network_message.h"

namespace tidewake {

struct NetworkMessageChestOpenRequest : MessageOf<NetworkMessageType::ChestOpenRequest> {
    uint16_t ChestHashedID = 0;

    void Slots(auto& slots) { slots(ChestHashedID); }
};

struct NetworkMessageChestOpenReply : MessageOf<NetworkMessageType::ChestOpenReply> {
    uint16_t ChestHashedID = 0;
    GoodsInventory Reward;
    uint64_t RewardKitID = 0; // 0: none

    void Slots(auto& slots) { slots(ChestHashedID, Reward, RewardKitID); }
};

struct NetworkMessageChestSlotsStatusRequest : MessageOf<NetworkMessageType::ChestSlotsStatusRequest> {};

struct NetworkMessageChestSlotsStatusReply : MessageOf<NetworkMessageType::ChestSlotsStatusReply> {
    std::vector<SlotState> States;
    uint16_t OverflowChestHashedID = 0; // a chest that found no free slot; 0: none

    void Slots(auto& slots) { slots(States, OverflowChestHashedID); }
};

struct NetworkMessageChestSlotActionRequest : MessageOf<NetworkMessageType::ChestSlotActionRequest> {
    int SlotIndex = 0;
    SlotAction Action = SlotAction::None;

    void Slots(auto& slots) { slots(SlotIndex, Action); }
};

struct NetworkMessageCheckInUpdate : MessageOf<NetworkMessageType::CheckInUpdate> {
    int StreakCount = 0, DailyCount = 0;
    GoodsInventory StreakReward, DailyReward;

    void Slots(auto& slots) { slots(StreakCount, DailyCount, StreakReward, DailyReward); }
};

}
