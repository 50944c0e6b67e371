// All messages between client and game server: a one-byte code, the name, and who sends it.
//
// A new message MESSAGE(211, TideRequest, Client) needs a struct NetworkMessageTideRequest in one of the *_messages.h,
// and a table MessageTideRequest in wire.fbs for its body. Any part of the client can send it with ClientContext::Send.
// The server handles the client's messages in server/game/room_handlers.cpp, and the client handles the server's in
// app/session/client_handlers.cpp.
#pragma once

#include "engine/standard.h"

namespace tidewake {

#define NETWORK_MESSAGES(MESSAGE)                 \
    MESSAGE(1, ClientCameraInfo, Client)          \
    MESSAGE(2, ClientInput, Nobody)               \
    MESSAGE(3, Ping, Client)                      \
    MESSAGE(4, Pong, Server)                      \
    MESSAGE(5, SyncEntities, Both)                \
    MESSAGE(6, SyncFisherAnimation, Both)         \
    MESSAGE(126, DebugDrawLine, Server)           \
    MESSAGE(129, AdRewardReply, Server)           \
    MESSAGE(130, AdRewardRequest, Client)         \
    MESSAGE(131, BaitEquip, Client)               \
    MESSAGE(132, ChatMessage, Both)               \
    MESSAGE(133, ClientDisconnect, Both)          \
    MESSAGE(134, ClientQuit, Server)              \
    MESSAGE(135, ClientRegister, Client)          \
    MESSAGE(136, EntityDespawn, Server)           \
    MESSAGE(137, EntityRequest, Client)           \
    MESSAGE(138, EntitySpawn, Server)             \
    MESSAGE(139, EntityUpdate, Server)            \
    MESSAGE(140, FishBookRequest, Client)         \
    MESSAGE(141, FishBookUpdate, Server)          \
    MESSAGE(142, FishCollected, Server)           \
    MESSAGE(143, FishHooked, Server)              \
    MESSAGE(144, FishSpawn, Server)               \
    MESSAGE(145, FishUpgrade, Client)             \
    MESSAGE(149, GameInit, Server)                \
    MESSAGE(152, GoodsInventoryRequest, Nobody)   \
    MESSAGE(153, GoodsInventoryUpdate, Server)    \
    MESSAGE(154, HookCollected, Client)           \
    MESSAGE(157, InboxOpenReply, Server)          \
    MESSAGE(158, InboxOpenRequest, Client)        \
    MESSAGE(159, LeaderboardRefreshed, Server)    \
    MESSAGE(160, LineBroken, Client)              \
    MESSAGE(161, LineCast, Both)                  \
    MESSAGE(164, PlayerOccupationSync, Client)    \
    MESSAGE(165, ClientInfoRequest, Client)       \
    MESSAGE(166, ClientInfoUpdate, Server)        \
    MESSAGE(167, PowerUpUse, Client)              \
    MESSAGE(168, PowerUpActivated, Server)        \
    MESSAGE(169, ProductBuyRequest, Client)       \
    MESSAGE(170, ProductBuyReply, Server)         \
    MESSAGE(171, SpecialFishAppeared, Server)     \
    MESSAGE(174, TutorialCompleted, Client)       \
    MESSAGE(175, TutorialUpdate, Server)          \
    MESSAGE(176, MeteoStatusRequest, Client)      \
    MESSAGE(177, MeteoStatusUpdate, Server)       \
    MESSAGE(180, BecomeVIP, Server)               \
    MESSAGE(181, EmoteMessage, Both)              \
    MESSAGE(182, FishStatusUpdate, Server)        \
    MESSAGE(183, DecoratorDespawn, Server)        \
    MESSAGE(184, DecoratorRequest, Client)        \
    MESSAGE(185, DecoratorSpawn, Server)          \
    MESSAGE(186, BaitMultiplierRequest, Client)   \
    MESSAGE(187, CheckInUpdate, Server)           \
    MESSAGE(188, CollectionStateRequest, Client)  \
    MESSAGE(189, CollectionStateReply, Server)    \
    MESSAGE(190, CollectionRedeemRequest, Client) \
    MESSAGE(191, CollectionRedeemReply, Server)   \
    MESSAGE(192, ActivityRequest, Client)         \
    MESSAGE(193, ActivityUpdate, Server)          \
    MESSAGE(194, ChestSlotActionRequest, Client)  \
    MESSAGE(195, ChestSlotsStatusReply, Server)   \
    MESSAGE(196, ChestSlotsStatusRequest, Client) \
    MESSAGE(197, ChestOpenReply, Server)          \
    MESSAGE(198, KitActionRequest, Both)          \
    MESSAGE(199, KitInventoryRequest, Client)     \
    MESSAGE(200, KitInventoryUpdate, Server)      \
    MESSAGE(201, KitLoadoutUpdate, Both)          \
    MESSAGE(202, KitDataUpdate, Server)           \
    MESSAGE(203, InboxRefresh, Server)            \
    MESSAGE(204, ChestOpenRequest, Client)        \
    MESSAGE(205, AdRewardOpenSlotRequest, Client) \
    MESSAGE(206, MissionStateRequest, Client)     \
    MESSAGE(207, MissionStateUpdate, Server)      \
    MESSAGE(208, MissionActionRequest, Client)    \
    MESSAGE(209, ProductKitOffersReply, Server)   \
    MESSAGE(210, ProductKitOffersRequest, Client)

enum class NetworkMessageType : uint8_t {
    EOP = 255, // ends a packet
#define CODE(NUMBER, NAME, SENDER) NAME = NUMBER,
    NETWORK_MESSAGES(CODE)
#undef CODE
};

enum class MessageSender : uint8_t { Nobody, Client, Server, Both };
constexpr bool ClientSends(MessageSender who) { return who == MessageSender::Client || who == MessageSender::Both; }
constexpr bool ServerSends(MessageSender who) { return who == MessageSender::Server || who == MessageSender::Both; }

}
