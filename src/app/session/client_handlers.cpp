// The handlers for most messages from the server. Messages are handled at once, unless DeferredUpdates holds them back
// for a moment. If a handler calls several managers, the order matters: data is updated before anything that reads it.
#include "app/session/client_context.h"
#include "app/session/clients_manager.h"
#include "app/session/entities/decorator_manager.h"
#include "app/session/entities/entity_manager.h"
#include "app/session/game_context.h"
#include "app/session/gameplay_manager.h"
#include "app/session/player_context.h"
#include "app/shell/backend_context.h"
#include "backend/mailbox_manager.h"
#include "economy/activities/activity_manager.h"
#include "economy/chests/player_chest_slots_manager.h"
#include "economy/goods/player_goods_manager.h"
#include "economy/leaderboards/leaderboard_manager.h"
#include "economy/missions/mission_manager.h"
#include "economy/reward_queue/reward_manager.h"
#include "economy/shop/player_shop_manager.h"
#include "fishing/fish_book/player_micro_collection.h"
#include "fishing/gear/kit_manager.h"
#include "fishing/world/environment_manager.h"
#include "fishing/world/world.h"
#include "hud/chat/chat_manager.h"
#include "protocol/activity_messages.h"
#include "protocol/bait_messages.h"
#include "protocol/chat_messages.h"
#include "protocol/chest_messages.h"
#include "protocol/fish_book_messages.h"
#include "protocol/goods_messages.h"
#include "protocol/kit_messages.h"
#include "protocol/session_messages.h"
#include "tutorial/player_tutorial_manager.h"

namespace tidewake {

void ClientContext::RegisterNetworkMessageHandlers() {
    class ClientsManager& clients = *_clientsManager;
    class GameContext& game = *_gameContext;
    EntityManager& entities = game.EntityManager();
    DecoratorManager& decorators = game.DecoratorManager();
    PlayerContext& player = game.Player();
    GameplayManager& gameplay = game.GameplayManager();
    KitManager& kits = game.KitManager();
    RewardManager& rewards = game.RewardManager();

    AddHandler<NetworkMessageActivityUpdate>([&](auto& message) { game.ActivityManager().OnActivityUpdate(message); });
    AddHandler<NetworkMessageAdRewardReply>(
        [&](auto& message) { rewards.OnGoodsGranted(message.Reward, "txt_rewardMenuAdsTitle"); });
    AddHandler<NetworkMessageBecomeVIP>([&](auto& message) { rewards.OnBecomeVIP(message.Reward); });
    AddHandler<NetworkMessageChatMessage>([&](auto& message) { game.ChatManager().OnChatMessage(message); });
    AddHandler<NetworkMessageCheckInUpdate>([&](auto& message) { rewards.OnCheckInUpdate(message); });
    AddHandler<NetworkMessageChestOpenReply>([&](auto& message) { rewards.OnChestOpenReply(message); });
    AddHandler<NetworkMessageChestSlotsStatusReply>(
        [&](auto& message) { player.ChestSlotsManager().UpdateStatus(message); });
    AddHandler<NetworkMessageClientInfoUpdate>([&](auto& message) {
        clients.OnReceiveClientInfoUpdate(message);
        player.OnClientInfoUpdate(message);
    });
    AddHandler<NetworkMessageClientQuit>([&](auto& message) { clients.RemoveClient(message.ClientId); });
    AddHandler<NetworkMessageCollectionRedeemReply>([&](auto& message) {
        player.MicroCollection().Set(message.RarityRating, message.SpecialRating);
        rewards.OnGoodsGranted(message.Reward, "txt_rewardMenuTitle");
    });
    AddHandler<NetworkMessageCollectionStateReply>(
        [&](auto& message) { player.MicroCollection().Set(message.RarityRating, message.SpecialRating); });
    AddHandler<NetworkMessageDecoratorDespawn>(
        [&](auto& message) { decorators.DecoratorDespawn(message.DecoratorId); });
    AddHandler<NetworkMessageDecoratorSpawn>([&](auto& message) { decorators.SpawnDecorator(message); });
    AddHandler<NetworkMessageEmoteMessage>([&](auto& message) { game.ChatManager().OnEmoteMessage(message); });
    AddHandler<NetworkMessageEntityDespawn>([&](auto& message) { entities.EntityDespawn(message.EntityId); });
    AddHandler<NetworkMessageEntitySpawn>([&](auto& message) {
        clients.RequestClientInfo(message.OwnerId);
        entities.SpawnEntity(message);
    });
    AddHandler<NetworkMessageEntityUpdate>([&](auto& message) {
        clients.RequestClientInfo(message.OwnerId);
        entities.UpdateEntity(message);
    });
    AddHandler<NetworkMessageFishBookUpdate>([&](auto& message) { player.FishBook().Sync(message.Fishes); });
    AddHandler<NetworkMessageFishCollected>([&](auto& message) { gameplay.OnFishCollected(message); });
    AddHandler<NetworkMessageFishHooked>([&](auto& message) { gameplay.OnFishHooked(message); });
    AddHandler<NetworkMessageFishSpawn>([&](auto& message) {
        clients.RequestClientInfo(message.OwnerId);
        entities.FishSpawn(message);
    });
    AddHandler<NetworkMessageFishStatusUpdate>([&](auto& message) { gameplay.OnFishStatusUpdate(message); });
    AddHandler<NetworkMessageGoodsInventoryUpdate>(
        [&](auto& message) { player.GoodsManager().OnGoodsInventoryUpdate(message); });
    AddHandler<NetworkMessageInboxOpenReply>([&](auto& message) {
        rewards.OnGoodsGranted(message.Reward, "txt_rewardMenuTitle");
        game.Backend().MailboxManager()->Refresh();
    });
    AddHandler<NetworkMessageInboxRefresh>([&](auto&) { game.Backend().MailboxManager()->Refresh(); });
    AddHandler<NetworkMessageKitActionRequest>([&](auto& message) { kits.OnKitActionRequest(message); });
    AddHandler<NetworkMessageKitDataUpdate>([&](auto& message) { kits.OnKitDataUpdate(message); });
    AddHandler<NetworkMessageKitInventoryUpdate>([&](auto& message) { kits.OnKitInventoryUpdate(message); });
    AddHandler<NetworkMessageKitLoadoutUpdate>([&](auto& message) { kits.OnKitLoadoutUpdate(message); });
    AddHandler<NetworkMessageLeaderboardRefreshed>(
        [&](auto& message) { game.LeaderboardManager().OnLeaderboardRefreshRequested(message.LeaderboardID); });
    AddHandler<NetworkMessageLineCast>([&](auto& message) { gameplay.OnLineCast(message); });
    AddHandler<NetworkMessageMeteoStatusUpdate>(
        [&](auto& message) { game.World().EnvironmentManager().UpdateMeteo(message); });
    AddHandler<NetworkMessageMissionStateUpdate>(
        [&](auto& message) { game.MissionManager().OnMissionStateUpdate(message); });
    AddHandler<NetworkMessagePowerUpActivated>([&](auto& message) { gameplay.OnPowerUpActivated(message); });
    AddHandler<NetworkMessageProductBuyReply>([&](auto& message) {
        // Only kits are handled here. If the player buys other goods, the shop adds them at once.
        if (message.RewardKitID) rewards.OnKitBought(message.RewardKitID);
    });
    AddHandler<NetworkMessageProductKitOffersReply>(
        [&](auto& message) { player.ShopManager().OnKitOffersUpdate(message); });
    AddHandler<NetworkMessageSpecialFishAppeared>([&](auto& message) { gameplay.OnSpecialFishAppeared(message); });
    AddHandler<NetworkMessageSyncEntities>([&](auto& message) { entities.SyncEntities(message); });
    AddHandler<NetworkMessageSyncFisherAnimation>([&](auto& message) { gameplay.OnSyncFisherAnimation(message); });
    AddHandler<NetworkMessageTutorialUpdate>(
        [&](auto& message) { player.TutorialManager().UpdateStates(message.TutorialStates); });
    AddHandler<NetworkMessageDebugDrawLine>([](auto&) {}); // for debugging; the server never sends it

#define CHECK(CODE, NAME, SENDER)                                                                          \
    if (ServerSends(MessageSender::SENDER) && !_networkMessageHandlers.contains(NetworkMessageType::NAME)) \
        LogError("The server sends " #NAME ", and nobody hears it");
    NETWORK_MESSAGES(CHECK)
#undef CHECK
}

}
