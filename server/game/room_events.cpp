// What goes on beside the fishing: activities, the chests they pay, missions and the inbox.
#include "common/localization.h"
#include "engine/json.h"
#include "gamedata/fish_util.h"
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
        client.Missions->Measure();
        TellMissions(client, client.Missions->Open());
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
        _data.Store.Change("INSERT INTO tutorials (uid, states) VALUES (?, ?) "
                           "ON CONFLICT DO UPDATE SET states = excluded.states",
                           {client.Uid, client.TutorialStates});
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
    if (_mode.DisableActivities || (_activity && (!_activity->IsFinalized || now < _activity->End + _activity->Rest)))
        return;
    bool isQuick = _activities < _data.Rules.QuickActivities;
    if (auto next = Activity::Announce(_data, _stage, int(_clients.size()), isQuick)) {
        ++_activities;
        _activity = std::move(next);
        for (auto& [id, client] : _clients) TellActivity(*client);
    }
}

const FishConfig* Room::WantedSpecies() const {
    return _activity && !_activity->IsFinalized ? _activity->Target : nullptr;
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
    const BaitConfig* bait = _data.Tables.BaitDB().GetConfigByHashedId(client.Line.Bait);
    Deed deed{.Rarity = fish.Rarity,
              .Rating = FishUtil::ComputeRatingFromFactor(scale),
              .Element = fish.Element,
              .IsPremium = bait && bait->IsPremium,
              .Multiplier = client.Line.Multiplier};
    for (auto [objective, amount] : {std::pair{MissionObjective::CatchFish, 1}, {MissionObjective::SellFish, coins}}) {
        deed.Objective = objective;
        deed.Amount = amount;
        Count(client, deed);
    }
    TellMissions(client, client.Missions->Measure());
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
    auto pay = [&](float hours) { // nothing for what is ready
        GoodsItem cash = LootItem{LootID::Cash, _data.Tables.KeyValueDB().GetChestOpenCost(hours)};
        return client.Profile->Exchange(cash);
    };
    if (slot < 0 || slot >= ChestSlots::COUNT) return;
    if (action == SlotAction::Unlock) chests.Unlock(slot, false);
    if (action == SlotAction::Queue && client.Profile->IsVIP(_stage.GameModeID)) chests.Unlock(slot, true);
    if (action == SlotAction::DiscardOverflow) chests.TakeOverflow();
    if (action == SlotAction::Open || action == SlotAction::OpenOverflow)
        client.Profile->Correct(
            GoodsItem(LootItem{LootID::Cash, 0})); // who has to pay has booked it, whatever comes of it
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
    client.Profile->Exchange({}, goods);
    uint64_t kit = client.Profile->AddKit(KitLottery::Draw(_data, *client.Profile, *chest));
    ReceiveKit(client, kit);
    Tell(client, Type::ChestOpenReply,
         [&](auto& b) { return wire::CreateMessageChestOpenReply(b, id, b.CreateVectorOfStructs(ToNet(goods)), kit); });
    Count(client, {.Objective = MissionObjective::OpenChest, .Chest = id});
}

// ---- Missions

void Room::Count(Client& client, const Deed& deed) { TellMissions(client, client.Missions->Count(deed)); }

void Room::TellMissions(Client& client, const MissionBook::Missions& missions) {
    if (missions.empty()) return;
    std::vector<wire::MissionStateData> states;
    for (const MissionConfig* mission : missions) {
        MissionBook::State state = client.Missions->Of(*mission);
        states.emplace_back(mission->HashedID(), uint8_t(state.Redeemed), uint32_t(state.Progress));
    }
    Tell(client, Type::MissionStateUpdate,
         [&](auto& b) { return wire::CreateMessageMissionStateUpdate(b, b.CreateVectorOfStructs(states)); });
}

void Room::RedeemMission(Client& client, uint16_t id) {
    const MissionConfig* mission = _data.Tables.MissionDB().GetConfigByHashedId(id);
    if (!mission) return;
    std::optional<int> cash = client.Missions->Redeem(*mission);
    GoodsItem reward = LootItem{LootID::Cash, cash.value_or(0)};
    if (cash)
        client.Profile->Exchange({}, reward);
    else
        client.Profile->Correct(reward);
    TellMissions(client, {mission});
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
    if (!_data.Store.Change("DELETE FROM inbox WHERE id = ? AND uid = ?", {id, client.Uid}))
        return Tell(client, Type::InboxRefresh, [](auto& b) { return wire::CreateMessageInboxRefresh(b); });
    client.Profile->Exchange({}, reward);
    Tell(client, Type::InboxOpenReply,
         [&](auto& b) { return wire::CreateMessageInboxOpenReply(b, b.CreateVectorOfStructs(ToNet(reward))); });
}

}
