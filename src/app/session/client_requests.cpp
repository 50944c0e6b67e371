// The functions that send messages to the game server.
#include "app/session/client_context.h"
#include "app/session/deferred_updates.h"
#include "protocol/activity_messages.h"
#include "protocol/bait_messages.h"
#include "protocol/chat_messages.h"
#include "protocol/chest_messages.h"
#include "protocol/entity_messages.h"
#include "protocol/fish_book_messages.h"
#include "protocol/fishing_messages.h"
#include "protocol/goods_messages.h"
#include "protocol/kit_messages.h"
#include "protocol/session_messages.h"
#include "protocol/web_socket_client.h"

namespace tidewake {

// False for messages that only ask for data or report what the player does.
static bool CanChangePossessions(NetworkMessageType type) {
    using enum NetworkMessageType;
    auto isOneOf = [type](auto... types) { return ((type == types) || ...); };
    return !isOneOf(ActivityRequest, ChatMessage, ChestSlotsStatusRequest, ClientCameraInfo, ClientDisconnect,
                    ClientInfoRequest, ClientRegister, CollectionStateRequest, DecoratorRequest, EmoteMessage,
                    EntityRequest, FishBookRequest, KitInventoryRequest, MeteoStatusRequest, MissionStateRequest,
                    PlayerOccupationSync, Ping, ProductKitOffersRequest, SyncEntities, SyncFisherAnimation,
                    TutorialCompleted);
}

// Does nothing once the connection has ended.
void ClientContext::Send(std::shared_ptr<NetworkMessage> message) {
    if (!_network.Live()) return;
    bool isChange = _deferredUpdates && CanChangePossessions(message->GetMessageType());
    _network->Send(std::move(message));
    if (isChange) _deferredUpdates->OnChange();
}

void ClientContext::RegisterClient() { Send(NetworkMessageClientRegister{.ClientId = _clientId}); }
void ClientContext::SendDisconnectRequest() {
    Send(NetworkMessageClientDisconnect{.Reason = DisconnectReason::ByRequest});
}
void ClientContext::SendClientInfoRequest(uint64_t clientID) {
    Send(NetworkMessageClientInfoRequest{.ClientID = clientID});
}
void ClientContext::SendPlayerOccupationSync(PlayerOccupation currentOccupation) {
    Send(NetworkMessagePlayerOccupationSync{.CurrentOccupation = currentOccupation});
}
void ClientContext::SendEntityRequest(uint32_t entityId) { Send(NetworkMessageEntityRequest{.EntityId = entityId}); }
void ClientContext::SendDecoratorRequest(uint32_t decoratorId) {
    Send(NetworkMessageDecoratorRequest{.DecoratorId = decoratorId});
}
void ClientContext::SendSyncFisherAnimation(uint32_t boatEntityID, FisherAnimationState state) {
    Send(NetworkMessageSyncFisherAnimation{.EntityID = boatEntityID, .State = state});
}
void ClientContext::SendMeteoStatusRequest() { Send(NetworkMessageMeteoStatusRequest()); }
void ClientContext::SendLineCast(uint32_t senderEntityID) {
    Send(NetworkMessageLineCast{.SenderEntityID = senderEntityID});
}
void ClientContext::SendLineBroken(uint32_t hookEntityID) {
    Send(NetworkMessageLineBroken{.HookEntityID = hookEntityID});
}
void ClientContext::SendHookCollected(uint32_t hookEntityID, uint32_t hookedEntityID) {
    Send(NetworkMessageHookCollected{.HookEntityID = hookEntityID, .HookedEntityID = hookedEntityID});
}
void ClientContext::SendFishUpgrade(uint16_t hashedFishID) {
    Send(NetworkMessageFishUpgrade{.FishHashedId = hashedFishID});
}
void ClientContext::SendRequestFishBook() { Send(NetworkMessageFishBookRequest()); }
void ClientContext::SendCollectionRedeemRequest(Element element, Rarity rarity) {
    Send(NetworkMessageCollectionRedeemRequest{.Element = element, .Rarity = rarity});
}
void ClientContext::SendChatMessage(const std::string& message) {
    Send(NetworkMessageChatMessage{.Message = message, .SenderClientID = _clientId});
}
void ClientContext::SendEmoteMessage(uint16_t emoteHashedID) {
    Send(NetworkMessageEmoteMessage{.EmoteHashedID = emoteHashedID, .SenderClientID = _clientId});
}
void ClientContext::SendTutorialCompleted(TutorialID tutorialID) {
    Send(NetworkMessageTutorialCompleted{.TutorialID = tutorialID});
}
void ClientContext::SendProductBuyRequest(uint16_t hashedProductID) {
    Send(NetworkMessageProductBuyRequest{.HashedProductID = hashedProductID});
}
void ClientContext::SendProductKitOffersRequest() { Send(NetworkMessageProductKitOffersRequest()); }
void ClientContext::SendAdRewardRequest(uint16_t adPlacementHashedID, uint16_t productHashedID) {
    Send(NetworkMessageAdRewardRequest{.AdPlacementHashedID = adPlacementHashedID,
                                       .RewardProductHashedID = productHashedID});
}
void ClientContext::SendAdRewardOpenSlotRequest(uint16_t adPlacementHashedID, int chestSlotIndex) {
    Send(NetworkMessageAdRewardOpenSlotRequest{.AdPlacementHashedID = adPlacementHashedID,
                                               .ChestSlotIndex = chestSlotIndex});
}
void ClientContext::SendBaitEquip(uint16_t hashedBaitID) {
    Send(NetworkMessageBaitEquip{.HashedBaitID = hashedBaitID});
}
void ClientContext::SendPowerUpUse(uint16_t hashedPowerUpID) {
    Send(NetworkMessagePowerUpUse{.HashedPowerUpID = hashedPowerUpID});
}
void ClientContext::SendBaitMultiplierRequest(int baitMultiplier) {
    Send(NetworkMessageBaitMultiplierRequest{.Multiplier = baitMultiplier});
}
void ClientContext::SendKitActionRequest(KitAction action, uint64_t kitID) {
    if (action != KitAction::None) Send(NetworkMessageKitActionRequest{.Action = action, .KitID = kitID});
}
void ClientContext::SendKitInventoryRequest(GoodsType gearType) {
    Send(NetworkMessageKitInventoryRequest{.GearType = gearType});
}
void ClientContext::SendKitLoadoutUpdate(const NetworkKitLoadoutData& loadout) {
    Send(NetworkMessageKitLoadoutUpdate{.ClientID = _clientId, .Loadout = loadout});
}
void ClientContext::SendChestOpenRequest(uint16_t chestHashedID) {
    Send(NetworkMessageChestOpenRequest{.ChestHashedID = chestHashedID});
}
void ClientContext::SendChestSlotsStatusRequest() { Send(NetworkMessageChestSlotsStatusRequest()); }
void ClientContext::SendChestSlotOpenRequest(int slotIndex) {
    Send(NetworkMessageChestSlotActionRequest{.SlotIndex = slotIndex, .Action = SlotAction::Open});
}
void ClientContext::SendChestSlotUnlockRequest(int slotIndex) {
    Send(NetworkMessageChestSlotActionRequest{.SlotIndex = slotIndex, .Action = SlotAction::Unlock});
}
void ClientContext::SendChestSlotQueueRequest(int slotIndex) {
    Send(NetworkMessageChestSlotActionRequest{.SlotIndex = slotIndex, .Action = SlotAction::Queue});
}
void ClientContext::SendChestSlotOpenOverflowRequest() {
    Send(NetworkMessageChestSlotActionRequest{.Action = SlotAction::OpenOverflow});
}
void ClientContext::SendChestSlotDiscardOverflowRequest() {
    Send(NetworkMessageChestSlotActionRequest{.Action = SlotAction::DiscardOverflow});
}
void ClientContext::SendInboxOpenRequest(const std::string& messageID) {
    Send(NetworkMessageInboxOpenRequest{.MessageID = messageID});
}
void ClientContext::SendMissionStateRequest(const std::vector<uint16_t>& missionsID) {
    Send(NetworkMessageMissionStateRequest{.MissionsID = missionsID});
}
void ClientContext::SendMissionActionRequest(uint16_t missionID, MissionAction action) {
    Send(NetworkMessageMissionActionRequest{.MissionID = missionID, .Action = action});
}
std::function<bool()> ClientContext::AwaitsAnswer() const { return _deferredUpdates->Awaits(); }

}
