// All kits known in this session, which of them this player owns, and what each player in the room has equipped.
#pragma once

#include "engine/event.h"
#include "fishing/gear/kit.h"
#include "gamedata/gear_database.h"

#include <map>

namespace tidewake {

class ClientContext;
class GameDatabases;
struct NetworkMessageKitActionRequest;
struct NetworkMessageKitDataUpdate;
struct NetworkMessageKitInventoryUpdate;
struct NetworkMessageKitLoadoutUpdate;

// The kits that a player has equipped. A slot is null if this client doesn't know the kit that the server named.
class KitLoadout {
public:
    KitLoadout(KitManager& manager, uint64_t clientID) : _manager(manager), _clientID(clientID) {}
    bool Update(const NetworkKitLoadoutData& data); // true if a slot has changed

    uint64_t ClientID() const { return _clientID; }
    Kit* GetKit(GoodsType gearType) const; // null, with a warning, if this type can't be equipped
    const GearSet<Kit*>& Kits() const { return _kits; }
    bool HasKit(const Kit& kit) const { return std::find(_kits.begin(), _kits.end(), &kit) != _kits.end(); }
    void ChangeKit(Kit& kit); // equips the kit in the slot of its type, and tells the server

    float GetAttributeValue(FishingAttribute attribute) const; // sum over all equipped kits
    LoadoutConfigs Configs() const;
    NetworkKitLoadoutData ToNetwork() const;

private:
    KitManager& _manager;
    uint64_t _clientID;
    GearSet<Kit*> _kits;
};

struct KitEvents {
    Event<const KitLoadout&> KitLoadoutReceivedEvent; // raised only for the first loadout of each client
    Event<const KitLoadout&> KitLoadoutUpdatedEvent;
    Event<Kit&> KitReceivedEvent, KitUpdatedEvent, KitDeletedEvent;
    Event<const std::vector<Kit*>&> KitInventoryReceivedEvent; // kits that were added to this player's inventory
};

class KitManager {
public:
    KitManager(uint64_t me, ClientContext& client, const GameDatabases& databases);
    KitEvents& Events() { return _events; }

    Kit* Get(uint64_t kitID) const; // any player's kit; null if unknown
    const std::map<uint64_t, Kit*>& GetInventory() const { return _kitInventory; }
    bool IsMine(const Kit& kit) const { return _kitInventory.contains(kit.ID()); }
    int GetNewKitCount(GoodsType gearTypeFilter) const; // GoodsType::None counts all types
    int OwnedCount() const { return _ownedCount; }
    bool IsInventoryFull() const;
    KitLoadout* GetLoadout(uint64_t clientID) const; // null until the server has sent it
    KitLoadout* GetMyLoadout() const { return GetLoadout(_me); }

    // Returns 0 while the loadout is unknown.
    float AttributeOf(uint64_t clientID, FishingAttribute attribute) const;
    float MyAttribute(FishingAttribute attribute) const { return AttributeOf(_me, attribute); }

    // Actions of this player
    void Process(KitAction action, Kit& kit);
    bool ProcessSell(Kit& kit);
    void AddToInventory(Kit& kit); // call after the player has bought the kit
    void ReportKitLoadoutChanged(const KitLoadout& loadout);

    void OnKitActionRequest(const NetworkMessageKitActionRequest& m);
    void OnKitDataUpdate(const NetworkMessageKitDataUpdate& m);
    void OnKitInventoryUpdate(const NetworkMessageKitInventoryUpdate& m);
    void OnKitLoadoutUpdate(const NetworkMessageKitLoadoutUpdate& m);

private:
    void Register(const std::vector<Kit*>& kits);
    void Delete(Kit& kit);

    uint64_t _me;
    ClientContext& _client;
    const GameDatabases& _databases;
    KitEvents _events;
    int _ownedCount = 0;                                   // how many kits this player owns, according to the server
    std::map<uint64_t, std::unique_ptr<Kit>> _kitDatabase; // all kits stay here until the session ends
    std::map<uint64_t, Kit*> _kitInventory;
    std::map<uint64_t, std::unique_ptr<KitLoadout>> _loadouts; // by client id
};

}
