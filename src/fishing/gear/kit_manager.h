// Every kit that this session has heard of, the player's own ones, and what each player in the room has equipped.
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

// The kits a player has equipped. A slot is empty when the server named a kit that nobody knows.
class KitLoadout {
public:
    KitLoadout(KitManager& manager, uint64_t clientID) : _manager(manager), _clientID(clientID) {}
    bool Update(const NetworkKitLoadoutData& data); // true when a slot has changed

    uint64_t ClientID() const { return _clientID; }
    Kit* GetKit(GoodsType gearType) const; // none, with a warning, for what is no gear of a loadout
    const GearSet<Kit*>& Kits() const { return _kits; }
    bool HasKit(const Kit& kit) const { return std::find(_kits.begin(), _kits.end(), &kit) != _kits.end(); }
    void ChangeKit(Kit& kit); // into the slot of its kind; the server is told

    float GetAttributeValue(FishingAttribute attribute) const; // the sum over all of them
    LoadoutConfigs Configs() const;
    NetworkKitLoadoutData ToNetwork() const;

private:
    KitManager& _manager;
    uint64_t _clientID;
    GearSet<Kit*> _kits;
};

struct KitEvents {
    Event<const KitLoadout&> KitLoadoutReceivedEvent; // a client's first
    Event<const KitLoadout&> KitLoadoutUpdatedEvent;
    Event<Kit&> KitReceivedEvent, KitUpdatedEvent, KitDeletedEvent;
    Event<const std::vector<Kit*>&> KitInventoryReceivedEvent; // newly owned ones
};

class KitManager {
public:
    KitManager(uint64_t me, ClientContext& client, const GameDatabases& databases);
    KitEvents& Events() { return _events; }

    Kit* Get(uint64_t kitID) const; // anybody's; none when it is unknown
    const std::map<uint64_t, Kit*>& GetInventory() const { return _kitInventory; }
    bool IsMine(const Kit& kit) const { return _kitInventory.contains(kit.ID()); }
    int GetNewKitCount(GoodsType gearTypeFilter) const; // None: of every type
    int OwnedCount() const { return _ownedCount; }
    bool IsInventoryFull() const;
    KitLoadout* GetLoadout(uint64_t clientID) const; // none before the server has sent it
    KitLoadout* GetMyLoadout() const { return GetLoadout(_me); }

    // 0 while the loadout is unknown
    float AttributeOf(uint64_t clientID, FishingAttribute attribute) const;
    float MyAttribute(FishingAttribute attribute) const { return AttributeOf(_me, attribute); }

    // What a player does with a kit
    void Process(KitAction action, Kit& kit);
    bool ProcessSell(Kit& kit);
    void AddToInventory(Kit& kit); // bought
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
    int _ownedCount = 0;                                   // as the server counts
    std::map<uint64_t, std::unique_ptr<Kit>> _kitDatabase; // kits stay until the session ends
    std::map<uint64_t, Kit*> _kitInventory;
    std::map<uint64_t, std::unique_ptr<KitLoadout>> _loadouts; // by client
};

}
