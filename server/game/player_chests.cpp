// Chests: those that unlock in a slot, and those that have no lock.
#include "server/game/kit_lottery.h"
#include "server/game/player.h"

namespace tidewake::server {

// Sends the state of all slots. Chests that wait for a slot first move into free ones.
void Player::SendChestSlots() {
    _data.Store.InTransaction([&] {
        for (const GoodsItem& waiting : Profile.Goods().Filter(GoodsType::Chest)) {
            const ChestConfig* chest = _data.Tables.ChestDB().GetConfigByHashedId(waiting.ID);
            if (!chest || !chest->NeedsUnlock()) continue;
            GoodsItem one(GoodsType::Chest, waiting.ID, 1);
            while (Profile.Goods().HasItem(one) && Chests.Add(one.ID)) Profile.Exchange(one);
        }
    });
    if (!Profile.Amount(GoodsType::Chest, Prize)) Prize = 0;
    std::vector<wire::SlotState> states;
    for (const SlotState& slot : Chests.Slots())
        states.emplace_back(slot.UnlockTimeSecs, uint8_t(slot.Status), slot.ChestHashedID);
    SendMessage(
        [&](auto& b) { return wire::CreateMessageChestSlotsStatusReply(b, b.CreateVectorOfStructs(states), Prize); });
}

void Player::ActOnChestSlot(int slot, SlotAction action) {
    auto price = [&](float hours) { // for opening a chest this many hours early
        return GoodsItem(LootItem{LootID::Cash, _data.Tables.KeyValueDB().GetChestOpenCost(hours)});
    };
    GoodsItem prize(GoodsType::Chest, Prize, 1);
    if (slot < 0 || slot >= ChestSlots::COUNT) return;
    if (action == SlotAction::Unlock) Chests.Unlock(slot, false);
    if (action == SlotAction::Queue && Profile.IsVIP(_stage.GameModeID)) Chests.Unlock(slot, true);
    if (action == SlotAction::DiscardOverflow && Prize) Profile.Exchange(prize);
    if (action == SlotAction::Open || action == SlotAction::OpenOverflow)
        // The client has already subtracted the price from its cash. Even if this is refused, send the correct amount.
        Profile.Correct(GoodsItem(LootItem{LootID::Cash, 0}));
    if (action == SlotAction::Open && Chests.Slots()[size_t(slot)].Status != SlotStatus::Empty &&
        Profile.Exchange(price(Chests.HoursLeft(slot))))
        GiveChestContents(Chests.Take(slot));
    if (action == SlotAction::OpenOverflow && Prize) {
        const ChestConfig* chest = _data.Tables.ChestDB().GetConfigByHashedId(Prize);
        if (chest && Profile.Exchange({{price(chest->UnlockDurationHours), prize}}))
            GiveChestContents(chest->HashedID());
    }
    // The player has opened or discarded the prize, or cannot pay. Don't offer it again.
    if (action == SlotAction::OpenOverflow || action == SlotAction::DiscardOverflow) Prize = 0;
    SendChestSlots();
}

// Makes a chest ready, as the reward for watching an ad.
void Player::SkipChestTimer(int slot, uint16_t placement) {
    const GameDatabases& tables = _data.Tables;
    const ChestConfig* paid =
        tables.ChestDB().GetConfig(tables.KeyValueDB().Get(KeyValue::WatchAdSkipTimerChestId, ""));
    if (paid && slot < ChestSlots::COUNT && Chests.Slots()[size_t(slot)].ChestHashedID == paid->HashedID() &&
        placement == CRC::CRC16(AdPlacementDatabase::AdPlacementSkipChestTimer) && CountAdView(placement))
        Chests.MakeReady(slot);
    SendChestSlots();
}

void Player::GiveChestContents(uint16_t id) {
    const ChestConfig* chest = _data.Tables.ChestDB().GetConfigByHashedId(id);
    if (!chest) return;
    GoodsInventory goods;
    for (const ServerRules::Chest& content : _data.Rules.Chests) {
        if (content.ChestID != chest->ID) continue;
        if (content.Coins) goods.Add(LootItem{LootID::Coin, int(float(content.Coins) * _stage.FishValueMult)});
        if (content.Baits) goods.Add(GoodsItem(GoodsType::Bait, CRC::CRC16(content.BaitID), content.Baits));
    }
    Profile.Exchange({}, goods);
    uint64_t kit = Profile.AddKit(KitLottery::Draw(_data, Profile, *chest));
    ReceiveKit(kit);
    SendMessage(
        [&](auto& b) { return wire::CreateMessageChestOpenReply(b, id, b.CreateVectorOfStructs(ToNet(goods)), kit); });
    Count({.Objective = MissionObjective::OpenChest, .Chest = id});
}

// Clients sometimes ask once too often, so check that the player has this chest.
void Player::OpenChest(uint16_t id) {
    const ChestConfig* chest = _data.Tables.ChestDB().GetConfigByHashedId(id);
    if (chest && !chest->NeedsUnlock() && Profile.Exchange(GoodsItem(GoodsType::Chest, id, 1))) GiveChestContents(id);
}

}
