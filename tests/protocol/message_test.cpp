// Tests every message against the tables that the server uses.

#include "engine/log.h"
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
#include "protocol/wire_table.h"

#include <gtest/gtest.h>
#include <numeric>

namespace tidewake {
namespace {

// Plain unwraps a field, so that it can be compared.
template<class Field> const Field& Plain(const Field& field) { return field; }
float Plain(const Coordinate& field) { return field.Value; }
float Plain(const Hundredths& field) { return field.Value; }
auto Plain(const CollectionRatings& field) { return std::pair(field.ByRarity, field.ByElement); }
auto Plain(const GoodsInventory& field) { return field.AsList(); }
int Plain(const Unused&) { return 0; }

template<class Value> void ExpectEqual(const Value& value, const auto& expected) { EXPECT_EQ(value, Value(expected)); }

// Compares the fields of a message, in the order of wire.fbs.
void ExpectFields(auto&& message, const auto&... expected) {
    SCOPED_TRACE(message.TypeName());
    auto compare = [&](const auto&... fields) { (ExpectEqual(Plain(fields), expected), ...); };
    message.Slots(compare);
}

// Writes a message as the server does, and returns what the client reads.
template<class Message> Message Received(auto create) {
    ByteWriter frame;
    WriteTable(frame, create);
    auto bytes = frame.Take();
    ByteReader reader(bytes);
    auto message = NetworkMessage::ReadMessage(reader);
    EXPECT_TRUE(message && message->template As<Message>());
    return *message->template As<Message>();
}
#define RECEIVED(NAME, ...) \
    Received<NetworkMessage##NAME>([&](auto& b) { return wire::CreateMessage##NAME(b, ##__VA_ARGS__); })

TEST(MessageTest, TheClientReadsAllFieldsOfMessagesFromTheServer) {
    ExpectFields(RECEIVED(ClientQuit, 1ull << 60), 1ull << 60);
    ExpectFields(RECEIVED(Pong, 1), 1);
    ExpectFields(RECEIVED(EntityDespawn, 1), 1);
    ExpectFields(RECEIVED(EntityUpdate, 1, 2), 1, 2);
    // The server becomes the owner again. Its id is 0.
    ExpectFields(RECEIVED(EntityUpdate, 1), 1, 0);
    ExpectFields(RECEIVED(DecoratorSpawn, 1, 2, 1, 4), 1, 2, DecoratorKind::Hook, 4);
    ExpectFields(RECEIVED(DecoratorDespawn, 1), 1);
    ExpectFields(RECEIVED(FishHooked, 1, 2, -3, 25, true), 1, 2, -3, 0.25f, true);
    ExpectFields(RECEIVED(FishCollected, 1, 2, 1.5f, 65535, 4, 255, 6, 7), 1, 2, 1.5f, 65535, 4, 255, 6, 7);
    ExpectFields(RECEIVED(FishStatusUpdate, 1, -5), 1, -5);
    ExpectFields(RECEIVED(SpecialFishAppeared, 1), 1);
    ExpectFields(RECEIVED(MeteoStatusUpdate, 1, 2, 1'700'000'000, 4, 5), MeteoStatus::Day, MeteoStatus::Dusk,
                 1'700'000'000, MeteoStatus::Rain, 5);
    ExpectFields(RECEIVED(TutorialUpdate, 6), 6);
    ExpectFields(RECEIVED(PowerUpActivated, 1, 2), 1, 2);
    ExpectFields(RECEIVED(LeaderboardRefreshed, b.CreateString("coins")), "coins");
    ExpectFields(RECEIVED(InboxRefresh));

    wire::Vec2 position(-819, 2560);
    Vec2 place{-3.19921875f, 10};
    ExpectFields(RECEIVED(EntitySpawn, 1, 2, 3, 4, &position), 1, 2, EntityKind::Boat, 4, place);
    ExpectFields(RECEIVED(FishSpawn, 1, 2, 3, 1.5f, &position, -7), 1, 2, 3, 1.5f, place, -7);
    ExpectFields(RECEIVED(DebugDrawLine, &position, &position, b.CreateString("red"), 2), place, place, "red", 2);
    EXPECT_EQ(RECEIVED(FishSpawn, 1, 2, 3, 1.5f, &position, -7).Kind, EntityKind::Fish);

    auto config = [](auto& b) { return wire::CreatePlayerConfigDirect(b, "anna", 2, 3, 4, 5, 2, 7, 8); };
    ExpectFields(RECEIVED(ClientInfoUpdate, 1, config(b)), 1,
                 PlayerConfig{"anna", 2, 3, 4, 5, PlayerOccupation::WatchingAd, 7, 8});
    ExpectFields(RECEIVED(ClientInfoUpdate, 1), 1, PlayerConfig());
}

TEST(MessageTest, AmountsOfTheSameItemInARewardAreAddedUp) {
    using Goods = std::vector<GoodsItem>;
    std::vector<wire::SyncGoodsItem> coins{{1, 1, 50}, {0, 9, 1}, {1, 1, INT32_MAX}};
    Goods sum{{GoodsType::Loot, 1, INT32_MAX}, {GoodsType::Bait, 9, 1}}, none;
    auto list = [&](auto& b) { return b.CreateVectorOfStructs(coins); };
    ExpectFields(RECEIVED(ProductBuyReply, 1, list(b), 3), 1, sum, 3);
    ExpectFields(RECEIVED(BecomeVIP, list(b)), sum);
    ExpectFields(RECEIVED(AdRewardReply, list(b)), sum);
    ExpectFields(RECEIVED(ChestOpenReply, 1, 0, 3), 1, none, 3);
    ExpectFields(RECEIVED(CheckInUpdate, 1, 2, 0, list(b)), 1, 2, none, sum);
    ExpectFields(RECEIVED(InboxOpenReply, list(b)), sum);

    std::vector<wire::SyncGoodsState> held{{1, 50}, {1, 25}};
    ExpectFields(RECEIVED(GoodsInventoryUpdate, 9, b.CreateVectorOfStructs(held)), GoodsType::PowerUp,
                 Goods{{GoodsType::PowerUp, 1, 50}, {GoodsType::PowerUp, 1, 25}});

    std::vector<flatbuffers::Offset<wire::ActivityEntry>> lines;
    auto activity = RECEIVED(
        ActivityUpdate, 1, 79200, 7200, 4, 5, 6, true,
        [&] {
            lines = {wire::CreateActivityEntryDirect(b, "anna", -3), wire::CreateActivityEntryDirect(b, "ben", 2)};
            return b.CreateVector(lines);
        }(),
        list(b));
    ExpectFields(activity, 1, 79200, 7200, 4, 5, 6, true, std::vector<ActivityEntry>{{"anna", -3}, {"ben", 2}}, sum);
}

// The game doesn't check the numbers in messages, so impossible ones must be refused when a message is read.
TEST(MessageTest, RejectsMessagesWithSizesOrAmountsThatAreOutOfRange) {
    wire::Vec2 position(0, 0);
    for (float size : {float(NAN), -INFINITY, 1e30f, 257.f}) {
        EXPECT_THROW(RECEIVED(FishSpawn, 1, 2, 3, size, &position), ReadError)
            << "A fish of this size was accepted: " << size;
        std::vector<wire::FishBookEntry> fishes{{1, 2, size}};
        EXPECT_THROW(RECEIVED(FishBookUpdate, b.CreateVectorOfStructs(fishes)), ReadError)
            << "A fish of this size was accepted: " << size;
    }
    for (auto [width, height] : {std::pair(0, 1), {1, 0}})
        EXPECT_THROW(RECEIVED(GameInit, 0, 0, float(width), float(height)), ReadError);
    std::vector<wire::SyncGoodsItem> loss{{1, 1, INT32_MIN}};
    EXPECT_THROW(RECEIVED(ProductBuyReply, 1, b.CreateVectorOfStructs(loss)), ReadError);
    EXPECT_THROW(RECEIVED(CheckInUpdate, 1, 2, 0, b.CreateVectorOfStructs(loss)), ReadError);
}

TEST(MessageTest, ListsFromTheServerKeepTheirOrder) {
    std::vector<wire::SyncEntityState> states{{1, 65535, {256, -128}, 192}, {2, 3, {}, 255}};
    ExpectFields(RECEIVED(SyncEntities, b.CreateVectorOfStructs(states)),
                 std::vector<EntityState>{{1, 65535, {1, -0.5f}, 270}, {2, 3, {}, 358.59375f}});
    ExpectFields(RECEIVED(SyncEntities), std::vector<EntityState>());

    std::vector<wire::FishBookEntry> fishes{{7, 0x0123, 1.5f}, {8, 0xFFFF, 0}};
    ExpectFields(RECEIVED(FishBookUpdate, b.CreateVectorOfStructs(fishes)),
                 std::vector<FishBookEntryProfile>{{7, 1.5f, 18, 3}, {8, 0, 4095, 15}});

    std::vector<wire::ProductKitOfferData> offers{{1, 2}, {3, 4}};
    ExpectFields(RECEIVED(ProductKitOffersReply, b.CreateVectorOfStructs(offers), 86400),
                 std::vector<NetworkKitOffer>{{1, 2}, {3, 4}}, DateTime::FromDate(1970, 1, 2));

    ExpectFields(RECEIVED(KitInventoryUpdate, b.CreateVector(std::vector<uint64_t>{1, 1ull << 63}), 65535),
                 std::vector<uint64_t>{1, 1ull << 63}, 65535);
    std::vector<wire::EffectData> effects{{1, 1}, {2, 3}};
    auto kits = RECEIVED(KitDataUpdate, [&] {
        return b.CreateVector(std::vector{wire::CreateKitDataDirect(b, 1, 2, &effects, 3), wire::CreateKitData(b, 5)});
    }());
    ExpectFields(kits, std::vector<NetworkKitData>{{1, 2, {{1, 1}, {2, 3}}, KitAttributeFlag(3)}, {5}});

    std::vector<wire::SlotState> slots{{0, 1, 3}, {4, 3, 0}};
    ExpectFields(RECEIVED(ChestSlotsStatusReply, b.CreateVectorOfStructs(slots), 9),
                 std::vector<SlotState>{{0, SlotStatus::Locked, 3}, {4, SlotStatus::Unlocking, 0}}, 9);

    std::vector<wire::MissionStateData> missions{{1, 255, UINT32_MAX}};
    ExpectFields(RECEIVED(MissionStateUpdate, b.CreateVectorOfStructs(missions)),
                 std::vector<NetworkMissionStateData>{{1, 255, -1}});
}

TEST(MessageTest, TheClientReadsTheNextRewardOfEachFishCollection) {
    std::vector<int8_t> byRarity{-1, 0, 4}, byElement{2, 1, -1};
    auto ratings = [&](auto& b) { return wire::CreateRedeemedRatingDirect(b, &byRarity, &byElement); };
    std::pair expected(std::map<Rarity, Rating>{{Rarity::None, Rating::None},
                                                {Rarity::Common, Rating::D},
                                                {Rarity::Uncommon, Rating::S}},
                       std::map<Element, Rating>{{Element::Dark, Rating::C}, {Element::Electric, Rating::None}});
    ExpectFields(RECEIVED(CollectionStateReply, ratings(b)), expected);
    ExpectFields(RECEIVED(CollectionRedeemReply, 0, ratings(b)), std::vector<GoodsItem>(), expected);
    EXPECT_TRUE(RECEIVED(CollectionStateReply).RarityRating.empty());
}

TEST(MessageTest, GameInitTellsHowFarTheServersClockIsAhead) {
    int64_t now = (Clock::UtcTicks() - TICKS_AT_1970) * 100;
    auto init = RECEIVED(GameInit, b.CreateString("gameStageTutorial"), now + 2'500'000'000, 1, 2, 3, 4, -5);
    EXPECT_NEAR(double(init.ServerOffset), 25'000'000, 10'000'000);
    EXPECT_EQ(init.GameStageId, "gameStageTutorial");
    EXPECT_EQ(std::vector({init.WorldWidth, init.WorldHeight, init.GroundDepth, init.GroundCurveRandomValue}),
              std::vector({1.f, 2.f, 3.f, 4.f}));
    EXPECT_EQ(init.DecorationRandomSeed, -5);
}

// Writes a message as the client does, and reads it again.
template<class Message> Message Again(Message message) {
    ByteWriter frame;
    EXPECT_EQ(message.Write(frame), message.Size());
    auto bytes = frame.Take();
    EXPECT_EQ(bytes[0], uint8_t(Message::TYPE));
    ByteReader reader(std::span(bytes).subspan(1));
    Message again;
    again.Read(reader);
    return again;
}

// Checks that the server finds these values in the message's table, and that the message is still the same after it has
// been written and read again.
template<class Table, class Message> void ExpectSent(Message message, auto... expected) {
    SCOPED_TRACE(message.TypeName());
    [[maybe_unused]] auto& table = *flatbuffers::GetRoot<Table>(message.GetBytes().data());
    if constexpr (sizeof...(expected) > 0)
        [&]<size_t... SLOT>(std::index_sequence<SLOT...>) {
            (ExpectEqual(table.template get_field<SLOT>(), expected), ...);
        }(std::index_sequence_for<decltype(expected)...>());
    auto compare = [&](const auto&... fields) { ExpectFields(Again(message), Plain(fields)...); };
    message.Slots(compare);
}

TEST(MessageTest, TheServerFindsAllFieldsThatTheClientSends) {
    ExpectSent<wire::MessageClientRegister>(NetworkMessageClientRegister{.ClientId = 1ull << 63}, 1ull << 63);
    ExpectSent<wire::MessageClientDisconnect>(NetworkMessageClientDisconnect{.Reason = DisconnectReason::ByRequest}, 9);
    ExpectSent<wire::MessageClientInfoRequest>(NetworkMessageClientInfoRequest{.ClientID = 1}, 1);
    ExpectSent<wire::MessageClientCameraInfo>(NetworkMessageClientCameraInfo{.ViewWidth = 36, .CameraX = -0.5f}, 36,
                                              -128);
    ExpectSent<wire::MessageClientInput>(
        NetworkMessageClientInput{.ClientId = 1, .MouseButtonMask = 2, .Position = {1.5f, -2}}, 1, 2);
    ExpectSent<wire::MessagePing>(NetworkMessagePing{.PingSequence = 1}, 1);
    ExpectSent<wire::MessageEntityRequest>(NetworkMessageEntityRequest{.EntityId = 1}, 1);
    ExpectSent<wire::MessageSyncEntities>(NetworkMessageSyncEntities{.States = {{1, 2, {1.5f, -2}, 90}}});
    ExpectSent<wire::MessageDecoratorRequest>(NetworkMessageDecoratorRequest{.DecoratorId = 1}, 1);
    ExpectSent<wire::MessageSyncFisherAnimation>(
        NetworkMessageSyncFisherAnimation{.EntityID = 1, .State = FisherAnimationState::dash}, 1, 7);
    ExpectSent<wire::MessagePlayerOccupationSync>(
        NetworkMessagePlayerOccupationSync{.CurrentOccupation = PlayerOccupation::Chat}, 3);
    ExpectSent<wire::MessageLineCast>(NetworkMessageLineCast{.SenderEntityID = 1, .BaitMultiplier = 2}, 1, 2);
    ExpectSent<wire::MessageLineBroken>(NetworkMessageLineBroken{.HookEntityID = 1}, 1);
    ExpectSent<wire::MessageHookCollected>(NetworkMessageHookCollected{.HookEntityID = 1, .HookedEntityID = 2}, 1, 2);
    ExpectSent<wire::MessageMeteoStatusRequest>(NetworkMessageMeteoStatusRequest{});
    ExpectSent<wire::MessageFishUpgrade>(NetworkMessageFishUpgrade{.FishHashedId = 1}, 1);
    ExpectSent<wire::MessageFishBookRequest>(NetworkMessageFishBookRequest{});
    ExpectSent<wire::MessageCollectionStateRequest>(NetworkMessageCollectionStateRequest{});
    ExpectSent<wire::MessageCollectionRedeemRequest>(
        NetworkMessageCollectionRedeemRequest{.Element = Element::Light, .Rarity = Rarity::Epic}, 6, 4);
    ExpectSent<wire::MessageEmote>(
        NetworkMessageEmoteMessage{.EmoteHashedID = 1, .SenderClientID = 2, .SenderEntityID = 3}, 1, 2, 3);
    ExpectSent<wire::MessageTutorialCompleted>(NetworkMessageTutorialCompleted{.TutorialID = TutorialID::KeepFishing},
                                               14);
    ExpectSent<wire::MessageGoodsInventoryRequest>(NetworkMessageGoodsInventoryRequest{.Type = GoodsType::Chest}, 14,
                                                   0);
    ExpectSent<wire::MessageProductBuyRequest>(NetworkMessageProductBuyRequest{.HashedProductID = 1}, 1);
    ExpectSent<wire::MessageProductKitOffersRequest>(NetworkMessageProductKitOffersRequest{});
    ExpectSent<wire::MessageBaitEquip>(NetworkMessageBaitEquip{.HashedBaitID = 1}, 1);
    ExpectSent<wire::MessageBaitMultiplierRequest>(NetworkMessageBaitMultiplierRequest{.Multiplier = 500}, 500);
    ExpectSent<wire::MessagePowerUpUse>(NetworkMessagePowerUpUse{.HashedPowerUpID = 1}, 1);
    ExpectSent<wire::MessageAdRewardRequest>(
        NetworkMessageAdRewardRequest{.AdPlacementHashedID = 1, .RewardProductHashedID = 2}, 1, 2);
    ExpectSent<wire::MessageAdRewardOpenSlotRequest>(
        NetworkMessageAdRewardOpenSlotRequest{.AdPlacementHashedID = 1, .ChestSlotIndex = 2}, 1, 2);
    ExpectSent<wire::MessageKitActionRequest>(NetworkMessageKitActionRequest{.Action = KitAction::Sell, .KitID = 5}, 1,
                                              5);
    ExpectSent<wire::MessageKitInventoryRequest>(NetworkMessageKitInventoryRequest{.GearType = GoodsType::Rod}, 4);
    NetworkMessageKitLoadoutUpdate worn{.ClientID = 1};
    std::iota(worn.Loadout.begin(), worn.Loadout.end(), 1);
    ExpectSent<wire::MessageKitLoadoutUpdate>(worn, 1);
    ExpectSent<wire::MessageChestOpenRequest>(NetworkMessageChestOpenRequest{.ChestHashedID = 1}, 1);
    ExpectSent<wire::MessageChestSlotsStatusRequest>(NetworkMessageChestSlotsStatusRequest{});
    ExpectSent<wire::MessageChestSlotActionRequest>(
        NetworkMessageChestSlotActionRequest{.SlotIndex = 2, .Action = SlotAction::Queue}, 2, 3);
    ExpectSent<wire::MessageActivityRequest>(NetworkMessageActivityRequest{});
    ExpectSent<wire::MessageMissionStateRequest>(NetworkMessageMissionStateRequest{.MissionsID = {7}});
    ExpectSent<wire::MessageMissionActionRequest>(
        NetworkMessageMissionActionRequest{.MissionID = 1, .Action = MissionAction::Redeem}, 1, 1);
    ExpectSent<wire::MessageChat>(NetworkMessageChatMessage{.Message = "Grüße", .SenderClientID = 1});
    ExpectSent<wire::MessageInboxOpenRequest>(NetworkMessageInboxOpenRequest{.MessageID = "abc"});
}

TEST(MessageTest, NumbersThatAreTooLargeKeepTheirLowBits) {
    ExpectFields(Again(NetworkMessageBaitMultiplierRequest{.Multiplier = 70000}), 4464);
    ExpectFields(Again(NetworkMessageChestSlotActionRequest{.SlotIndex = 256, .Action = SlotAction::Open}), 0,
                 SlotAction::Open);
}
}
}
