// Messages about baits, power-ups and the rewards for watching ads.
#pragma once

#include "model/goods_inventory.h"
#include "protocol/network_message.h"

namespace tidewake {

struct NetworkMessageBaitEquip : MessageOf<NetworkMessageType::BaitEquip> {
    uint16_t HashedBaitID = 0;

    void Slots(auto& slots) { slots(HashedBaitID); }
};

struct NetworkMessageBaitMultiplierRequest : MessageOf<NetworkMessageType::BaitMultiplierRequest> {
    int Multiplier = 0;

    void Slots(auto& slots) { slots(Multiplier); }
};

struct NetworkMessagePowerUpUse : MessageOf<NetworkMessageType::PowerUpUse> {
    uint16_t HashedPowerUpID = 0;

    void Slots(auto& slots) { slots(HashedPowerUpID); }
};

// Somebody in the room has used a power-up.
struct NetworkMessagePowerUpActivated : MessageOf<NetworkMessageType::PowerUpActivated> {
    uint32_t ActivatorEntityID = 0; // the boat of the player who used the power-up
    uint16_t HashedPowerUpID = 0;

    void Slots(auto& slots) { slots(ActivatorEntityID, HashedPowerUpID); }
};

struct NetworkMessageAdRewardRequest : MessageOf<NetworkMessageType::AdRewardRequest> {
    uint16_t AdPlacementHashedID = 0;
    uint16_t RewardProductHashedID = 0;

    void Slots(auto& slots) { slots(AdPlacementHashedID, RewardProductHashedID); }
};

struct NetworkMessageAdRewardReply : MessageOf<NetworkMessageType::AdRewardReply> {
    GoodsInventory Reward;

    void Slots(auto& slots) { slots(Reward); }
};

// The player has watched an ad to open a chest slot without waiting.
struct NetworkMessageAdRewardOpenSlotRequest : MessageOf<NetworkMessageType::AdRewardOpenSlotRequest> {
    uint16_t AdPlacementHashedID = 0;
    int ChestSlotIndex = 0;

    void Slots(auto& slots) { slots(AdPlacementHashedID, ChestSlotIndex); }
};

}
