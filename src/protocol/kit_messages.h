// Gear kits: what they are, who owns them, who wears them.
#pragma once

#include "model/wire_records.h"
#include "protocol/network_message.h"

namespace tidewake {

// The server also sends this message, to make the client delete a kit.
struct NetworkMessageKitActionRequest : MessageOf<NetworkMessageType::KitActionRequest> {
    KitAction Action = KitAction::None;
    uint64_t KitID = 0;

    void Slots(auto& slots) { slots(Action, KitID); }
};

struct NetworkMessageKitInventoryRequest : MessageOf<NetworkMessageType::KitInventoryRequest> {
    GoodsType GearType = GoodsType::Bait;

    void Slots(auto& slots) { slots(GearType); }
};

struct NetworkMessageKitInventoryUpdate : MessageOf<NetworkMessageType::KitInventoryUpdate> {
    std::vector<uint64_t> KitsID;
    int OwnedCount = 0;

    void Slots(auto& slots) { slots(KitsID, OwnedCount); }
};

struct NetworkMessageKitLoadoutUpdate : MessageOf<NetworkMessageType::KitLoadoutUpdate> {
    uint64_t ClientID = 0;
    NetworkKitLoadoutData Loadout;

    void Slots(auto& slots) { slots(ClientID, Loadout); }
};

struct NetworkMessageKitDataUpdate : MessageOf<NetworkMessageType::KitDataUpdate> {
    std::vector<NetworkKitData> Kits;

    void Slots(auto& slots) { slots(Kits); }
};

}
