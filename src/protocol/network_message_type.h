// The one-byte codes of the messages between client and game server. Comments name who sends them.
#pragma once

#include "engine/standard.h"

namespace tidewake {

enum class NetworkMessageType : uint8_t {
    ClientCameraInfo = 1,    // client
    ClientInput = 2,         // nobody
    Ping = 3,                // nobody
    Pong = 4,                // nobody
    SyncEntities = 5,        // both
    SyncFisherAnimation = 6, // both
    DebugDrawLine = 126,     // server

    AdRewardReply = 129,           // server
    AdRewardRequest = 130,         // client
    BaitEquip = 131,               // client
    ChatMessage = 132,             // both
    ClientDisconnect = 133,        // both
    ClientQuit = 134,              // server
    ClientRegister = 135,          // client
    EntityDespawn = 136,           // server
    EntityRequest = 137,           // client
    EntitySpawn = 138,             // server
    EntityUpdate = 139,            // server
    FishBookRequest = 140,         // client
    FishBookUpdate = 141,          // server
    FishCollected = 142,           // server
    FishHooked = 143,              // server
    FishSpawn = 144,               // server
    FishUpgrade = 145,             // client
    GameInit = 149,                // server
    GoodsInventoryRequest = 152,   // nobody
    GoodsInventoryUpdate = 153,    // server
    HookCollected = 154,           // client
    InboxOpenReply = 157,          // server
    InboxOpenRequest = 158,        // client
    LeaderboardRefreshed = 159,    // server
    LineBroken = 160,              // client
    LineCast = 161,                // both
    PlayerOccupationSync = 164,    // client
    ClientInfoRequest = 165,       // client
    ClientInfoUpdate = 166,        // server
    PowerUpUse = 167,              // client
    PowerUpActivated = 168,        // server
    ProductBuyRequest = 169,       // client
    ProductBuyReply = 170,         // server
    SpecialFishAppeared = 171,     // server
    TutorialCompleted = 174,       // client
    TutorialUpdate = 175,          // server
    MeteoStatusRequest = 176,      // client
    MeteoStatusUpdate = 177,       // server
    BecomeVIP = 180,               // server
    EmoteMessage = 181,            // both
    FishStatusUpdate = 182,        // server
    DecoratorDespawn = 183,        // server
    DecoratorRequest = 184,        // client
    DecoratorSpawn = 185,          // server
    BaitMultiplierRequest = 186,   // client
    CheckInUpdate = 187,           // server
    CollectionStateRequest = 188,  // client
    CollectionStateReply = 189,    // server
    CollectionRedeemRequest = 190, // client
    CollectionRedeemReply = 191,   // server
    ActivityRequest = 192,         // client
    ActivityUpdate = 193,          // server
    ChestSlotActionRequest = 194,  // client
    ChestSlotsStatusReply = 195,   // server
    ChestSlotsStatusRequest = 196, // client
    ChestOpenReply = 197,          // server
    KitActionRequest = 198,        // both
    KitInventoryRequest = 199,     // client
    KitInventoryUpdate = 200,      // server
    KitLoadoutUpdate = 201,        // both
    KitDataUpdate = 202,           // server
    InboxRefresh = 203,            // server
    ChestOpenRequest = 204,        // client
    AdRewardOpenSlotRequest = 205, // client
    MissionStateRequest = 206,     // client
    MissionStateUpdate = 207,      // server
    MissionActionRequest = 208,    // client
    ProductKitOffersReply = 209,   // server
    ProductKitOffersRequest = 210, // client

    EOP = 255, // ends a packet
};

}
