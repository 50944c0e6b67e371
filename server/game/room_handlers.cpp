// What each message from a client does.
#include "server/game/room.h"

namespace tidewake::server {

void Room::Handle(Client& client, NetworkMessageType type, ByteReader& reader) {
    AnswerMessage(
        type, reader,
        // Coming and going
        [&](const wire::MessageClientRegister&) {}, // GameServer::Register has read it
        [&](const wire::MessagePing& message) { client.Ping = message.sequence(); },
        [&](const wire::MessageClientDisconnect&) {
            auto end = client.End;
            Leave(client.Id);
            end(DisconnectReason::None);
        },

        // Entities, players and weather
        [&](const wire::MessageClientInfoRequest& message) {
            auto about = _clients.find(message.client_id());
            if (about != _clients.end()) SendInfo(client, *about->second);
        },
        [&](const wire::MessageEntityRequest& message) {
            if (const Entity* entity = Find(message.entity_id())) SendSpawn(client, *entity);
        },
        [&](const wire::MessageDecoratorRequest& message) { SendDecorator(client, message.decorator_id()); },
        [&](const wire::MessageMeteoStatusRequest&) { SendWeather(client); },

        // What the player does and sees
        [&](const wire::MessageSyncEntities& message) { Move(client, message); },
        [&](const wire::MessageClientCameraInfo& message) {
            client.CameraX = NetworkMessageUtil::NetToPos(message.camera_x());
            client.ViewWidth = message.view_width();
        },
        [&](const wire::MessageSyncFisherAnimation& message) {
            if (message.entity_id() != client.Boat) return;
            client.Struggles = FisherAnimationState(message.state()) == FisherAnimationState::struggle;
            SendToAll([&](auto& b) { return wire::CreateMessageSyncFisherAnimation(b, client.Boat, message.state()); },
                      &client);
        },
        [&](const wire::MessagePlayerOccupationSync& message) {
            if (message.current_occupation() > uint8_t(PlayerOccupation::Chat)) return;
            auto occupation = PlayerOccupation(message.current_occupation());
            if (std::exchange(client.Occupation, occupation) != occupation) Introduce(client);
        },
        [&](const wire::MessageChat& message) { Chat(client, message.message()); }, // ignores the message's sender id
        [&](const wire::MessageEmote& message) { ShowEmote(client, message.emote_hashed_id()); },
        [&](const wire::MessageTutorialCompleted& message) { client.CompleteTutorial(message.tutorial_id()); },

        // Fishing
        [&](const wire::MessageLineCast& message) {
            if (message.sender_entity_id() == client.Boat) CastLine(client);
        },
        [&](const wire::MessageLineBroken& message) {
            message.hook_entity_id() == client.Hook ? BreakLine(client) : TakeBackCast(client);
        },
        [&](const wire::MessageHookCollected& message) {
            message.hook_entity_id() == client.Hook ? CollectHook(client, message.hooked_entity_id())
                                                    : TakeBackCast(client);
        },
        [&](const wire::MessageBaitEquip& message) { EquipBait(client, message.id()); },
        [&](const wire::MessageBaitMultiplierRequest& message) { SetBaitMultiplier(client, message.multiplier()); },
        [&](const wire::MessagePowerUpUse& message) { UsePowerUp(client, message.power_up_hashed_id()); },

        // Gear
        [&](const wire::MessageKitInventoryRequest& message) { client.SendGear(GoodsType(message.gear_type())); },
        [&](const wire::MessageKitLoadoutUpdate& message) { Wear(client, message.loadout()); },
        [&](const wire::MessageKitActionRequest& message) {
            client.ActOnKit(KitAction(message.action()), message.kit_id());
        },

        // Fish book and collections
        [&](const wire::MessageFishBookRequest&) { client.SendFishBook(); },
        [&](const wire::MessageFishUpgrade& message) { client.UpgradeFish(message.fish_hashed_id()); },
        [&](const wire::MessageCollectionStateRequest&) { client.SendCollections(); },
        [&](const wire::MessageCollectionRedeemRequest& message) {
            client.RedeemCollection(Element(message.element()), Rarity(message.rarity()));
        },

        // Shop and rewarded ads
        [&](const wire::MessageProductBuyRequest& message) { client.BuyProduct(message.product_hashed_id()); },
        [&](const wire::MessageProductKitOffersRequest&) { client.AsksForKitOffers = true; },
        [&](const wire::MessageAdRewardRequest& message) {
            client.RewardAdView(message.ad_placement_hashed_id(), message.reward_product_hashed_id());
        },
        [&](const wire::MessageAdRewardOpenSlotRequest& message) {
            client.SkipChestTimer(message.slot_index(), message.ad_placement_hashed_id());
        },

        // Chests, missions, contests and mail
        [&](const wire::MessageChestOpenRequest& message) { client.OpenChest(message.chest_hashed_id()); },
        [&](const wire::MessageChestSlotsStatusRequest&) { client.SendChestSlots(); },
        [&](const wire::MessageChestSlotActionRequest& message) {
            client.ActOnChestSlot(message.slot_index(), SlotAction(message.action()));
        },
        [&](const wire::MessageMissionStateRequest&) { client.SendMissions(); },
        [&](const wire::MessageMissionActionRequest& message) {
            if (MissionAction(message.action()) == MissionAction::Redeem) client.RedeemMission(message.mission_id());
        },
        [&](const wire::MessageActivityRequest&) {
            // After the activity has ended, there is no reply. Winners who missed the end get a mail.
            if (_activity && !_activity->IsFinalized) SendActivity(client);
        },
        [&](const wire::MessageInboxOpenRequest& message) {
            if (message.message_id()) client.OpenMail(message.message_id()->str());
        });
}

}
