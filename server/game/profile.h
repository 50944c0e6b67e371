// One player's possessions and progress. Loaded when the player joins; every change is stored at once.
#pragma once

#include "model/goods_inventory.h"
#include "model/wire_records.h"
#include "server/game/server_data.h"

#include <map>

namespace tidewake::server {

class Profile {
public:
    Profile(const ServerData& data, std::string uid); // a new player begins with the starter goods

    // Makes several changes in one transaction.
    template<class Action> auto InTransaction(Action action) { return _data.Store.InTransaction(action); }

    const GoodsInventory& Goods() const { return _goods; }
    int Amount(GoodsType type, uint16_t id) const { return _goods.Get(type, id).Amount; }

    // The only way to change goods. The room then sends the new amounts to the client, even if this was refused.
    bool Exchange(const GoodsInventory& cost, const GoodsInventory& reward = {}); // false if the player can't pay
    void Correct(const GoodsInventory& goods); // sends the amounts of these goods, which the client may have wrong
    GoodsInventory TakeNews();                 // returns the amounts to send, and marks them as sent

    // Clients add up their experience from the catches they are told of, so experience that is earned otherwise is
    // added to the next catch.
    int Xp() const { return _xp; }
    void OweXp(int xp);
    // Adds the experience of a catch and what OweXp has saved up. Returns the total added.
    int AddXp(int xp, const std::string& gameMode);
    bool IsVIP(const std::string& gameMode) const { return GameModeDatabase::IsVIP(gameMode, _goods); }

    uint16_t Bait() const { return _bait; }
    void SetBait(uint16_t hashedId);
    uint16_t BaitMultiplier() const { return _baitMultiplier; }
    void SetBaitMultiplier(uint16_t multiplier);

    // Gear
    const std::map<uint64_t, NetworkKitData>& Kits() const { return _kits; }
    const NetworkKitData* Kit(uint64_t id) const; // null if it isn't this player's
    // Returns the player's characters. Each is a kit, and every player has all of them.
    std::vector<const NetworkKitData*> Characters() const;
    const GearConfig* GearOf(const NetworkKitData& kit) const;
    size_t GearCount() const { return _kits.size() - Characters().size(); }
    const NetworkKitLoadoutData& Loadout() const { return _loadout; }
    bool Owns(const GearConfig& gear) const;
    bool Wears(uint64_t kit) const;
    bool Wear(const NetworkKitLoadoutData& loadout); // false unless the player owns each kit and it fits its slot
    void ChangeKit(const NetworkKitData& kit);
    void RemoveKit(uint64_t id);
    uint64_t AddKit(NetworkKitData kit); // returns its new id
    bool TakeKit(uint64_t id);           // takes over a kit that has no owner; false if the kit has an owner
    static uint64_t StoreKit(class Store& store, const std::string& uid, const NetworkKitData& kit);
    // Reads a kit from four columns: id, gear, effects and attributes. `column` is the index of the first.
    NetworkKitData ReadKit(const Row& row, size_t column) const;
    float Attribute(FishingAttribute attribute) const; // the total of all gear worn
    bool OwnsGearWith(FishingAttribute attribute) const;
    // True once after the effects of the player's characters have changed, see StrengthenCharacters.
    bool TakeNewStrength() { return std::exchange(_hasNewStrength, false); }
    // How strong the player's best kit of this type is, in upgrade steps. Each rarity counts as four steps above the
    // one below it.
    int GearStep(GoodsType type) const;
    // For comparing types of gear: the smallest value belongs to the type that the player needs most. That is the
    // weakest type and, among equally weak ones, the rod, because a weak rod loses hooks.
    std::pair<int, bool> GearNeed(GoodsType type) const { return {GearStep(type), type != GoodsType::Rod}; }
    static int FirstStep(Rarity rarity) { return 4 * (int(rarity) - 1) + 1; }

    // The fish book
    const std::map<uint16_t, FishBookEntryProfile>& Fishes() const { return _fishes; }
    FishBookEntryProfile Fish(uint16_t species) const;
    int FisherScore() const;
    void ChangeFish(const FishBookEntryProfile& entry);

    void SetScore(const std::string& board, int score);

    // Returns the next grade for which a collection pays a reward. Collections are numbered by rarity from 1, and by
    // element from 17.
    int NextRating(const std::string& stage, int collection) const;
    void SetNextRating(const std::string& stage, int collection, int rating);

private:
    void Begin(); // sets up a new player
    void FillSlots();
    void PutOn(GoodsType slot, uint64_t kit);
    void ReplaceLostEffects(NetworkKitData& kit, const GearConfig& gear) const;
    std::vector<NetworkEffectData> MainEffects(GoodsType type, Rarity rarity = Rarity::Common) const;
    std::pair<int, int> StrengthOf(const NetworkKitData& kit, GoodsType type) const;
    void SaveKit(const NetworkKitData& kit);
    void StrengthenCharacters();
    void SaveBait();

    ServerData _data;
    std::string _uid;
    int _xp = 0, _owedXp = 0;
    uint16_t _bait = 0, _baitMultiplier = 1;
    GoodsInventory _goods, _news;
    std::map<uint64_t, NetworkKitData> _kits;
    NetworkKitLoadoutData _loadout;
    bool _hasNewStrength = false;
    std::map<uint16_t, FishBookEntryProfile> _fishes;
    std::map<std::pair<std::string, int>, int> _nextRatings;
};

}
