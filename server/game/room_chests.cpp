// Chests: those that unlock in a slot, and those that have no lock.
#include "server/game/kit_lottery.h"
#include "server/game/room.h"

namespace tidewake::server {

// Whoever asks for them or empties one: what waits takes the free ones first.
void Room::TellChestSlots(Client& client) {
    Profile& profile = *client.Profile;
    _data.Store.Together([&] {
        for (const GoodsItem& waiting : profile.Goods().Filter(GoodsType::Chest)) {
            const ChestConfig* chest = _data.Tables.ChestDB().GetConfigByHashedId(waiting.ID);
            if (!chest || !chest->NeedsUnlock()) continue;
            GoodsItem one(GoodsType::Chest, waiting.ID, 1);
            while (profile.Goods().HasItem(one) && client.Chests->Add(one.ID)) profile.Exchange(one);
        }
    });
    if (!profile.Amount(GoodsType::Chest, client.Prize)) client.Prize = 0;
    std::vector<wire::SlotState> states;
    for (const SlotState& slot : client.Chests->Slots())
        states.emplace_back(slot.UnlockTimeSecs, uint8_t(slot.Status), slot.ChestHashedID);
    Tell(client, [&](auto& b) {
        return wire::CreateMessageChestSlotsStatusReply(b, b.CreateVectorOfStructs(states), client.Prize);
    });
}

void Room::ActOnChestSlot(Client& client, int slot, SlotAction action) {
    ChestSlots& chests = *client.Chests;
    auto price = [&](float hours) { // nothing for what is ready
        return GoodsItem(LootItem{LootID::Cash, _data.Tables.KeyValueDB().GetChestOpenCost(hours)});
    };
    GoodsItem prize(GoodsType::Chest, client.Prize, 1);
    if (slot < 0 || slot >= ChestSlots::COUNT) return;
    if (action == SlotAction::Unlock) chests.Unlock(slot, false);
    if (action == SlotAction::Queue && client.Profile->IsVIP(_stage.GameModeID)) chests.Unlock(slot, true);
    if (action == SlotAction::DiscardOverflow && client.Prize) client.Profile->Exchange(prize);
    if (action == SlotAction::Open || action == SlotAction::OpenOverflow)
        client.Profile->Correct(
            GoodsItem(LootItem{LootID::Cash, 0})); // who has to pay has booked it, whatever comes of it
    if (action == SlotAction::Open && chests.Slots()[size_t(slot)].Status != SlotStatus::Empty &&
        client.Profile->Exchange(price(chests.HoursLeft(slot))))
        GiveChest(client, chests.Take(slot));
    if (action == SlotAction::OpenOverflow && client.Prize) {
        const ChestConfig* chest = _data.Tables.ChestDB().GetConfigByHashedId(client.Prize);
        if (chest && client.Profile->Exchange({{price(chest->UnlockDurationHours), prize}}))
            GiveChest(client, chest->HashedID());
    }
    if (action == SlotAction::OpenOverflow || action == SlotAction::DiscardOverflow) client.Prize = 0; // answered
    TellChestSlots(client);
}

// For a film that was watched
void Room::SkipChestTimer(Client& client, int slot, uint16_t placement) {
    const GameDatabases& tables = _data.Tables;
    const ChestConfig* paid =
        tables.ChestDB().GetConfig(tables.KeyValueDB().Get(KeyValue::WatchAdSkipTimerChestId, ""));
    if (paid && slot < ChestSlots::COUNT && client.Chests->Slots()[size_t(slot)].ChestHashedID == paid->HashedID() &&
        placement == CRC::CRC16(AdPlacementDatabase::AdPlacementSkipChestTimer) && CountAdView(client, placement))
        client.Chests->MakeReady(slot);
    TellChestSlots(client);
}

void Room::GiveChest(Client& client, uint16_t id) {
    const ChestConfig* chest = _data.Tables.ChestDB().GetConfigByHashedId(id);
    if (!chest) return;
    GoodsInventory goods;
    for (const ServerRules::Chest& content : _data.Rules.Chests) {
        if (content.ChestID != chest->ID) continue;
        if (content.Coins) goods.Add(LootItem{LootID::Coin, int(float(content.Coins) * _stage.FishValueMult)});
        if (content.Shrimp) goods.Add(GoodsItem(GoodsType::Bait, CRC::CRC16("baitShrimp"), content.Shrimp));
    }
    client.Profile->Exchange({}, goods);
    uint64_t kit = client.Profile->AddKit(KitLottery::Draw(_data, *client.Profile, *chest));
    ReceiveKit(client, kit);
    Tell(client,
         [&](auto& b) { return wire::CreateMessageChestOpenReply(b, id, b.CreateVectorOfStructs(ToNet(goods)), kit); });
    Count(client, {.Objective = MissionObjective::OpenChest, .Chest = id});
}

// The client asks once too often now and then.
void Room::OpenChest(Client& client, uint16_t id) {
    const ChestConfig* chest = _data.Tables.ChestDB().GetConfigByHashedId(id);
    if (chest && !chest->NeedsUnlock() && client.Profile->Exchange(GoodsItem(GoodsType::Chest, id, 1)))
        GiveChest(client, id);
}

}
