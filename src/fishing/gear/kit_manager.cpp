#include "fishing/gear/kit_manager.h"

#include "app/session/client_context.h"
#include "common/enum_util.h"
#include "common/text_format.h"
#include "gamedata/game_databases.h"
#include "protocol/kit_messages.h"

namespace tidewake {

std::optional<KitLoadout::Slot> KitLoadout::SlotOf(GoodsType gearType) {
    switch (gearType) {
    case GoodsType::Boat: return BOAT;
    case GoodsType::Fisher: return FISHER;
    case GoodsType::Gloves: return GLOVES;
    case GoodsType::Hat: return HAT;
    case GoodsType::Reel: return REEL;
    case GoodsType::Rod: return ROD;
    default: return {};
    }
}

bool KitLoadout::Update(const NetworkKitLoadoutData& data) {
    const uint64_t ids[SLOTS] = {data.BoatID, data.FisherID, data.GlovesID, data.HatID, data.ReelID, data.RodID};
    bool changed = false;
    for (size_t i = 0; i < SLOTS; ++i) {
        if (_kits[i] && _kits[i]->ID() == ids[i]) continue;
        Kit* kit = _manager.Get(ids[i]);
        if (!kit) LogError("The loadout names an unknown kit: " + std::to_string(ids[i]));
        changed |= kit != _kits[i];
        _kits[i] = kit;
    }
    return changed;
}

Kit* KitLoadout::GetKit(GoodsType gearType) const {
    if (auto slot = SlotOf(gearType)) return _kits[*slot];
    LogWarning(FormatText("KitLoadout.GetKit() can't find gear type {0}", {EnumUtil::Name(gearType)}));
    return nullptr;
}

void KitLoadout::ChangeKit(Kit& kit) {
    auto slot = SlotOf(kit.GearConfig().Type);
    if (!slot)
        return LogError(FormatText("KitLoadout.ChangeKit() failed due to unhandled gear type {0}",
                                   {EnumUtil::Name(kit.GearConfig().Type)}));
    if (_kits[*slot] == &kit) return;
    _kits[*slot] = &kit;
    _manager.ReportKitLoadoutChanged(*this);
}

std::map<GoodsType, const Effect*> KitLoadout::GetCosmeticEffects() const {
    std::map<GoodsType, const Effect*> found;
    for (Kit* kit : _kits)
        if (const Effect* effect = kit ? kit->GetCosmeticEffect() : nullptr) found[kit->GearConfig().Type] = effect;
    return found;
}

float KitLoadout::GetAttributeValue(FishingAttribute attribute) const {
    float value = 0;
    for (Kit* kit : _kits)
        if (kit)
            for (const Effect& effect : kit->Effects())
                if (effect.Config->Attribute == attribute) value += effect.ComputeValue();
    return value;
}

LoadoutConfigs KitLoadout::Configs() const {
    auto gear = [this](Slot slot) { return _kits[slot] ? &_kits[slot]->GearConfig() : nullptr; };
    return {gear(BOAT), gear(FISHER), gear(GLOVES), gear(HAT), gear(REEL), gear(ROD)};
}

NetworkKitLoadoutData KitLoadout::ToNetwork() const {
    auto id = [this](Slot slot) { return _kits[slot] ? _kits[slot]->ID() : 0; };
    return {id(BOAT), id(FISHER), id(GLOVES), id(HAT), id(REEL), id(ROD)};
}

KitManager::KitManager(uint64_t me, ClientContext& client, const GameDatabases& databases)
    : _me(me)
    , _client(client)
    , _databases(databases) {}

template<class Map> static auto Find(const Map& map, uint64_t id) {
    auto found = map.find(id);
    return found == map.end() ? nullptr : found->second.get();
}
Kit* KitManager::Get(uint64_t kitID) const { return Find(_kitDatabase, kitID); }
KitLoadout* KitManager::GetLoadout(uint64_t clientID) const { return Find(_loadouts, clientID); }

float KitManager::AttributeOf(uint64_t clientID, FishingAttribute attribute) const {
    KitLoadout* loadout = GetLoadout(clientID);
    return loadout ? loadout->GetAttributeValue(attribute) : 0;
}

int KitManager::GetNewKitCount(GoodsType gearTypeFilter) const {
    return int(std::count_if(_kitInventory.begin(), _kitInventory.end(), [&](auto& entry) {
        return entry.second->IsNew() &&
               (gearTypeFilter == GoodsType::None || entry.second->GearConfig().Type == gearTypeFilter);
    }));
}

bool KitManager::IsInventoryFull() const {
    return _ownedCount >= _databases.KeyValueDB().Get(KeyValue::KitInventoryLimit, 50);
}

void KitManager::Process(KitAction action, Kit& kit) {
    _client.SendKitActionRequest(action, kit.ID());
    _events.KitUpdatedEvent.Raise(kit);
}

bool KitManager::ProcessSell(Kit& kit) {
    if (!IsMine(kit)) return false;
    _client.SendKitActionRequest(KitAction::Sell, kit.ID());
    Delete(kit);
    return true;
}

void KitManager::Delete(Kit& kit) {
    if (_kitInventory.erase(kit.ID())) --_ownedCount;
    _events.KitDeletedEvent.Raise(kit);
}

void KitManager::AddToInventory(Kit& kit) {
    if (IsMine(kit)) return LogWarning(FormatText("Kit ({0}) is already in inventory", {kit.ID()}));
    Register({&kit});
}

void KitManager::ReportKitLoadoutChanged(const KitLoadout& loadout) {
    if (loadout.ClientID() != _me)
        return LogWarning("Ignoring ReportKitLoadoutChanged on a loadout that isn't mine. That's weird, it should not "
                          "happen.");
    auto& kits = loadout.Kits();
    if (std::find(kits.begin(), kits.end(), nullptr) == kits.end()) _client.SendKitLoadoutUpdate(loadout.ToNetwork());
    _events.KitLoadoutUpdatedEvent.Raise(loadout);
}

void KitManager::OnKitActionRequest(const NetworkMessageKitActionRequest& m) {
    Kit* kit = Get(m.KitID);
    if (m.Action == KitAction::Delete && kit) return Delete(*kit);
    LogError(FormatText("Invalid action '{0}' on kit '{1}' (kit: {2}",
                        {EnumUtil::Name(m.Action), m.KitID, kit ? kit->GearConfig().Id : "unknown"}));
}

void KitManager::OnKitDataUpdate(const NetworkMessageKitDataUpdate& m) {
    for (const NetworkKitData& data : m.Kits) {
        if (Kit* known = Get(data.ID)) {
            if (known->Update(data)) _events.KitUpdatedEvent.Raise(*known);
            continue;
        }
        const GearConfig* gear = _databases.GearDB().GetConfigByHashedId(data.GearHashedID);
        if (!gear) {
            LogError(FormatText("Refusing kit {0}: no gear has the hashed id {1}", {data.ID, data.GearHashedID}));
            continue;
        }
        auto& kit = _kitDatabase[data.ID];
        kit = std::make_unique<Kit>(*this, data, *gear, _databases.EffectDB(), _databases.KeyValueDB());
        _events.KitReceivedEvent.Raise(*kit);
    }
}

void KitManager::OnKitInventoryUpdate(const NetworkMessageKitInventoryUpdate& m) {
    _ownedCount = m.OwnedCount;
    std::vector<Kit*> kits;
    for (uint64_t id : m.KitsID)
        if (Kit* kit = Get(id))
            kits.push_back(kit);
        else
            LogError(FormatText("Trying to update client inventory for an unknown kit ID: {0}", {id}));
    Register(kits);
}

void KitManager::Register(const std::vector<Kit*>& kits) {
    std::vector<Kit*> fresh;
    for (Kit* kit : kits)
        if (kit && _kitInventory.emplace(kit->ID(), kit).second) fresh.push_back(kit);
    if (!fresh.empty()) _events.KitInventoryReceivedEvent.Raise(fresh);
}

void KitManager::OnKitLoadoutUpdate(const NetworkMessageKitLoadoutUpdate& m) {
    auto& loadout = _loadouts[m.ClientID];
    bool isFirst = !loadout;
    if (isFirst) loadout = std::make_unique<KitLoadout>(*this, m.ClientID);
    bool changed = loadout->Update(m.Loadout);
    if (isFirst)
        _events.KitLoadoutReceivedEvent.Raise(*loadout);
    else if (changed)
        _events.KitLoadoutUpdatedEvent.Raise(*loadout);
    if (m.ClientID == _me) Register({loadout->Kits().begin(), loadout->Kits().end()}); // what is equipped is owned
}

}
