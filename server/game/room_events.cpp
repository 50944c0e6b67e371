// What goes on beside the fishing: activities, the chests they pay, missions and the inbox.
#include "common/localization.h"
#include "engine/json.h"
#include "server/game/kit_lottery.h"
#include "server/game/room.h"

namespace tidewake::server {

using Type = NetworkMessageType;

bool Room::HandleEvents(Client& client, Type type, ByteReader& reader) {
    switch (type) {
    case Type::ActivityRequest:
        reader.ReadBody();
        if (_activity && !_activity->IsFinalized) TellActivity(client); // only who was here is paid
        return true;
    case Type::ChestSlotsStatusRequest:
        reader.ReadBody();
        TellChestSlots(client);
        return true;
    case Type::ChestSlotActionRequest: {
        auto& message = ReadTable<wire::MessageChestSlotActionRequest>(reader);
        ActOnChestSlot(client, message.slot_index(), SlotAction(message.action()));
        return true;
    }
    case Type::AdRewardOpenSlotRequest: {
        auto& message = ReadTable<wire::MessageAdRewardOpenSlotRequest>(reader);
        const GameDatabases& tables = _data.Tables;
        const ChestConfig* paid =
            tables.ChestDB().GetConfig(tables.KeyValueDB().Get(KeyValue::WatchAdSkipTimerChestId, ""));
        int slot = message.slot_index();
        if (paid && slot < ChestSlots::COUNT &&
            client.Chests->Slots()[size_t(slot)].ChestHashedID == paid->HashedID() &&
            message.ad_placement_hashed_id() == CRC::CRC16(AdPlacementDatabase::AdPlacementSkipChestTimer) &&
            CountAdView(client, message.ad_placement_hashed_id()))
            client.Chests->MakeReady(slot);
        TellChestSlots(client);
        return true;
    }
    case Type::MissionStateRequest:
        reader.ReadBody();
        TellMissions(client);
        return true;
    case Type::MissionActionRequest: {
        auto& message = ReadTable<wire::MessageMissionActionRequest>(reader);
        if (MissionAction(message.action()) == MissionAction::Redeem) RedeemMission(client, message.mission_id());
        return true;
    }
    case Type::TutorialCompleted: {
        int id = ReadTable<wire::MessageTutorialCompleted>(reader).tutorial_id();
        if (id < 1 || id > 31) return true;
        client.TutorialStates |= 1u << id;
        _data.Store.Change("INSERT OR REPLACE INTO tutorials VALUES (?, ?)", {client.Uid, client.TutorialStates});
        Tell(client, Type::TutorialUpdate,
             [&](auto& b) { return wire::CreateMessageTutorialUpdate(b, client.TutorialStates); });
        return true;
    }
    case Type::InboxOpenRequest: {
        auto* id = ReadTable<wire::MessageInboxOpenRequest>(reader).message_id();
        if (id) OpenMail(client, id->str());
        return true;
    }
    default: return false;
    }
}

// ---- Activities

void Room::TickActivity() {
    int64_t now = DateTime::UtcNow().UnixSeconds();
    if (_activity && !_activity->IsFinalized &&
        (now >= _activity->End || (_activity->Config->EndsOnGoal && _activity->IsWon()))) {
        _activity->IsFinalized = true;
        _activity->End = std::min(_activity->End, now);
        for (auto& [id, client] : _clients) {
            TellActivity(*client);
            if (!_activity->Pays(client->Uid)) continue;
            _data.Store.Together([&] {
                client->Chests->Add(client->Chests->NextReward());
                client->Chests->CountReward();
            });
            TellChestSlots(*client);
        }
    }
    if (_mode.DisableActivities ||
        (_activity && (!_activity->IsFinalized || now < _activity->End + _data.Rules.ActivityRestSeconds)))
        return;
    if (auto next = Activity::Announce(_data, _stage, int(_clients.size()))) {
        _activity = std::move(next);
        for (auto& [id, client] : _clients) TellActivity(*client);
    }
}

void Room::TellActivity(Client& client) {
    Tell(client, Type::ActivityUpdate, [&](auto& b) {
        const Activity& now = *_activity;
        std::vector<flatbuffers::Offset<wire::ActivityEntry>> ranking;
        for (const ActivityEntry& entry : now.Ranking)
            ranking.push_back(wire::CreateActivityEntry(b, b.CreateString(entry.UID), entry.Score));
        GoodsInventory reward;
        if (!now.IsFinalized || now.Pays(client.Uid))
            reward = GoodsItem(GoodsType::Chest, client.Chests->NextReward(), 1);
        return wire::CreateMessageActivityUpdate(
            b, now.Config->HashedID(), uint32_t(now.Start % 86400), uint32_t(now.End % 86400),
            now.Target ? now.Target->HashedId() : uint16_t(0), uint8_t(now.TargetAmount), uint8_t(now.Progress),
            now.IsFinalized, b.CreateVector(ranking), b.CreateVectorOfStructs(ToNet(reward)));
    });
}

void Room::OnCatch(Client& client, const FishConfig& fish, float scale, int coins) {
    if (_activity && _activity->Count(client.Uid, fish, scale, coins))
        for (auto& [id, other] : _clients) TellActivity(*other);
    auto counts = [&](const MissionConfig& mission) {
        return fish.Rarity >= mission.Rarity && (!mission.AnyElement || fish.SpecialFish()) &&
               (mission.Element == Element::None || fish.Element == mission.Element);
    };
    CountForMissions(client, MissionObjective::CatchFish, 1, counts);
    CountForMissions(client, MissionObjective::SellFish, coins, counts);
}

// ---- Chests

void Room::TellChestSlots(Client& client) {
    std::vector<wire::SlotState> states;
    for (const SlotState& slot : client.Chests->Slots())
        states.emplace_back(slot.UnlockTimeSecs, uint8_t(slot.Status), slot.ChestHashedID);
    Tell(client, Type::ChestSlotsStatusReply, [&](auto& b) {
        return wire::CreateMessageChestSlotsStatusReply(b, b.CreateVectorOfStructs(states), client.Chests->Overflow());
    });
}

void Room::ActOnChestSlot(Client& client, int slot, SlotAction action) {
    ChestSlots& chests = *client.Chests;
    bool isVIP = client.Profile->Amount(GoodsType::License, uint16_t(LicenseID::AdventureVIP)) > 0;
    auto pay = [&](float hours) { // nothing for what is ready
        int cash = _data.Tables.KeyValueDB().GetChestOpenCost(hours);
        bool isPaid = !cash || client.Profile->Exchange(GoodsItem(LootItem{LootID::Cash, cash}), {});
        if (cash) TellChangedGoods(client, GoodsType::Loot);
        return isPaid;
    };
    if (slot < 0 || slot >= ChestSlots::COUNT) return;
    if (action == SlotAction::Unlock) chests.Unlock(slot, false);
    if (action == SlotAction::Queue && isVIP) chests.Unlock(slot, true);
    if (action == SlotAction::DiscardOverflow) chests.TakeOverflow();
    if (action == SlotAction::Open && chests.Slots()[size_t(slot)].Status != SlotStatus::Empty &&
        pay(chests.HoursLeft(slot)))
        GiveChest(client, chests.Take(slot));
    if (action == SlotAction::OpenOverflow && chests.Overflow()) {
        const ChestConfig* chest = _data.Tables.ChestDB().GetConfigByHashedId(chests.Overflow());
        if (chest && pay(chest->UnlockDurationHours)) GiveChest(client, chests.TakeOverflow());
    }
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
    uint64_t kit = client.Profile->Together([&] {
        client.Profile->Exchange({}, goods);
        return client.Profile->AddKit(KitLottery::Draw(_data, *chest));
    });
    for (const GoodsItem& item : goods) Grant(client, item.GoodsType);
    std::vector<const NetworkKitData*> kits{client.Profile->Kit(kit)};
    TellKits(client, kits);
    TellKitInventory(client, kits);
    Tell(client, Type::ChestOpenReply,
         [&](auto& b) { return wire::CreateMessageChestOpenReply(b, id, b.CreateVectorOfStructs(ToNet(goods)), kit); });
    CountForMissions(client, MissionObjective::OpenChest, 1);
}

// ---- Missions

static int64_t DayOf(const MissionConfig& mission) {
    return mission.Kind == MissionKind::Daily ? DateTime::UtcNow().UnixSeconds() / 86400 : 0;
}

Room::MissionState Room::StateOf(const Client& client, const MissionConfig& mission) const {
    for (auto& row :
         _data.Store.Select("SELECT redeemed, progress FROM missions WHERE uid = ? AND mission = ? AND day = ?",
                            {client.Uid, mission.HashedID(), DayOf(mission)}))
        return {int(row.Number(0)), int(row.Number(1))};
    return {};
}

void Room::SetState(const Client& client, const MissionConfig& mission, MissionState state) {
    _data.Store.Change("INSERT OR REPLACE INTO missions VALUES (?, ?, ?, ?, ?)",
                       {client.Uid, mission.HashedID(), DayOf(mission), state.Redeemed, state.Progress});
}

void Room::CountForMissions(Client& client, MissionObjective objective, int amount,
                            const std::function<bool(const MissionConfig&)>& counts) {
    std::vector<const MissionConfig*> changed;
    for (const MissionConfig& mission : _data.Tables.MissionDB().GetConfigs()) {
        if (mission.GameModeID != _stage.GameModeID || mission.Objective != objective) continue;
        if (counts && !counts(mission)) continue;
        MissionState state = StateOf(client, mission);
        bool wasReached =
            state.Redeemed < int(mission.Tiers.size()) && state.Progress >= mission.Tiers[size_t(state.Redeemed)];
        state.Progress += amount;
        SetState(client, mission, state);
        bool isReached =
            state.Redeemed < int(mission.Tiers.size()) && state.Progress >= mission.Tiers[size_t(state.Redeemed)];
        if (isReached && !wasReached) changed.push_back(&mission);
    }
    if (!changed.empty()) TellMissions(client, changed); // the others when the client asks
}

void Room::TellMissions(Client& client, std::vector<const MissionConfig*> missions) {
    if (missions.empty())
        for (const MissionConfig& mission : _data.Tables.MissionDB().GetConfigs())
            if (mission.GameModeID == _stage.GameModeID) missions.push_back(&mission);
    std::vector<wire::MissionStateData> states;
    for (const MissionConfig* mission : missions) {
        MissionState state = StateOf(client, *mission);
        states.emplace_back(mission->HashedID(), uint8_t(state.Redeemed), uint32_t(state.Progress));
    }
    Tell(client, Type::MissionStateUpdate,
         [&](auto& b) { return wire::CreateMessageMissionStateUpdate(b, b.CreateVectorOfStructs(states)); });
}

void Room::RedeemMission(Client& client, uint16_t id) {
    const MissionConfig* mission = _data.Tables.MissionDB().GetConfigByHashedId(id);
    if (!mission) return;
    MissionState state = StateOf(client, *mission);
    auto tier = size_t(state.Redeemed);
    if (tier < mission->Tiers.size() && state.Progress >= mission->Tiers[tier]) {
        ++state.Redeemed;
        client.Profile->Together([&] {
            SetState(client, *mission, state);
            if (tier < mission->CashReward.size())
                client.Profile->Exchange({}, GoodsItem(LootItem{LootID::Cash, mission->CashReward[tier]}));
        });
    }
    TellMissions(client, {mission});
    TellChangedGoods(client, GoodsType::Loot);
}

// ---- Inbox

namespace {
struct Attachment {
    std::vector<GoodsItem> Goods;
    template<class Visitor> void Fields(Visitor& field) { field("Goods", Goods); }
};
}

void Room::SendWelcomeMail(const Client& client) {
    Attachment gift{{GoodsItem(GoodsType::Bait, CRC::CRC16("baitGlow"), 3)}};
    _data.Store.Change("INSERT INTO inbox (id, uid, sender, title, body, body_args, data, creation) "
                       "VALUES (?, ?, '', 'Tidewake', 'txt_mailWelcome', '', ?, ?)",
                       {"welcome-" + client.Uid, client.Uid, ToJson(gift), TimeUtil::Format(DateTime::UtcNow())});
}

// A message pays once, and is gone.
void Room::OpenMail(Client& client, const std::string& id) {
    GoodsInventory reward;
    for (auto& row : _data.Store.Select("SELECT data FROM inbox WHERE id = ? AND uid = ?", {id, client.Uid}))
        if (Attachment gift; FromJson(row.Text(0), gift))
            for (const GoodsItem& item : gift.Goods) reward.Add(item);
    bool isOpened = client.Profile->Together([&] {
        if (!_data.Store.Change("DELETE FROM inbox WHERE id = ? AND uid = ?", {id, client.Uid})) return false;
        client.Profile->Exchange({}, reward);
        return true;
    });
    if (!isOpened) return Tell(client, Type::InboxRefresh, [](auto& b) { return wire::CreateMessageInboxRefresh(b); });
    for (const GoodsItem& item : reward) Grant(client, item.GoodsType);
    Tell(client, Type::InboxOpenReply,
         [&](auto& b) { return wire::CreateMessageInboxOpenReply(b, b.CreateVectorOfStructs(ToNet(reward))); });
}

}
