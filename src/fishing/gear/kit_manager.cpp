#include "fishing/gear/kit_manager.h"

#include "app/session/client_context.h"
#include "common/enum_util.h"
#include "common/text_format.h"
#include "gamedata/game_databases.h"
#include "protocol/kit_messages.h"

namespace tidewake {

bool KitLoadout::Update(const NetworkKitLoadoutData& data) {
    bool changed = false;
    for (GoodsType slot : GEAR_SLOTS) {
        Kit*& worn = _kits[slot];
        if (worn && worn->ID() == data[slot]) continue;
        Kit* kit = _manager.Get(data[slot]);
        if (!kit) LogError("The loadout names an unknown kit: " + std::to_string(data[slot]));
        changed |= kit != std::exchange(worn, kit);
    }
    return changed;
}

Kit* KitLoadout::GetKit(GoodsType gearType) const {
    if (IsGear(gearType)) return _kits[gearType];
    LogWarning(FormatText("KitLoadout.GetKit() can't find gear type {0}", {EnumUtil::Name(gearType)}));
    return nullptr;
}

void KitLoadout::ChangeKit(Kit& kit) {
    GoodsType slot = kit.GearConfig().Type;
    if (!IsGear(slot))
        return LogError(
            FormatText("KitLoadout.ChangeKit() failed due to unhandled gear type {0}", {EnumUtil::Name(slot)}));
    if (std::exchange(_kits[slot], &kit) == &kit) return;
    _manager.ReportKitLoadoutChanged(*this);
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
    LoadoutConfigs gear;
    for (GoodsType slot : GEAR_SLOTS)
        if (Kit* kit = _kits[slot]) gear[slot] = &kit->GearConfig();
    return gear;
}

NetworkKitLoadoutData KitLoadout::ToNetwork() const {
    NetworkKitLoadoutData ids;
    for (GoodsType slot : GEAR_SLOTS)
        if (Kit* kit = _kits[slot]) ids[slot] = kit->ID();
    return ids;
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
    ++_ownedCount;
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
    if (m.ClientID == _me) Register({loadout->Kits().begin(), loadout->Kits().end()}); // players own what they equip
}

}
