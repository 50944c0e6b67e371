// One piece of gear that a player owns or can buy, with its effects and their levels.
#pragma once

#include "gamedata/effect_database.h"
#include "gamedata/gear_database.h"
#include "gamedata/key_value_database.h"
#include "model/goods_item.h"
#include "model/wire_records.h"

namespace tidewake {

class KitManager;
class LocalizationManager;

struct Effect {
    const EffectConfig* Config = nullptr;
    int Level = 0;

    bool operator==(const Effect&) const = default;
    bool IsMaxed() const { return Level >= Config->MaxLevel; }
    float ComputeValue() const { return Config->ComputeValue(Level); }
    std::string ToStringNoValue(const LocalizationManager& localization) const;
    std::string ToStringValue(const LocalizationManager& localization) const;
    std::string ToString(const LocalizationManager& localization) const {
        return ToStringNoValue(localization) + ToStringValue(localization);
    }
};

class Kit {
public:
    Kit(KitManager& kitManager, const NetworkKitData& kitData, const GearConfig& gearConfig,
        const EffectDatabase& effectDB, const KeyValueDatabase& keyValueDB);

    uint64_t ID() const { return _id; }
    const struct GearConfig& GearConfig() const { return _gearConfig; }
    const std::vector<Effect>& Effects() const { return _effects; }
    bool Update(const NetworkKitData& kitData); // returns true if something has changed

    bool HasAttribute(KitAttributeFlag flag) const { return (int(_attributes) & int(flag)) == int(flag); }
    bool IsNew() const { return HasAttribute(KitAttributeFlag::New); }

    // Each of these changes the kit at once and tells the server.
    void Acknowledge();
    void ToggleFavorite();
    bool Sell(); // returns false if this player doesn't own the kit
    void Upgrade();

    int GetLevel() const; // sum of the levels of all effects
    int GetMaxLevel() const;
    bool IsMaxed() const;
    int GetUpgradeCostAtLevel(int level) const; // coins
    int GetSellRewardAtLevel(int level) const;
    GoodsItem GetUpgradeCost() const { return LootItem{LootID::Coin, GetUpgradeCostAtLevel(GetLevel())}; }
    GoodsItem GetSellReward() const { return LootItem{LootID::Coin, GetSellRewardAtLevel(GetLevel())}; }

    const Effect* GetCosmeticEffect() const; // null if there is none
    std::vector<const Effect*> GetAttributesEffects() const;
    std::vector<std::string> GetEffectsDescriptions(const LocalizationManager& localization) const;
    std::string GetPrimaryAttributeCompactDescription(const LocalizationManager& localization) const;

private:
    std::vector<Effect> Known(const std::vector<NetworkEffectData>& data) const;
    void Toggle(KitAttributeFlag flag) { _attributes = KitAttributeFlag(int(_attributes) ^ int(flag)); }

    KitManager& _kitManager;
    const EffectDatabase& _effectDB;
    const KeyValueDatabase& _keyValueDB;
    uint64_t _id;
    const struct GearConfig& _gearConfig;
    std::vector<Effect> _effects;
    KitAttributeFlag _attributes;
};

struct FishingAttributesHelper { // texts for the menus
    static std::string ToStringCompact(FishingAttribute attribute, const LocalizationManager& localization, float value,
                                       bool includeUnits);
    static std::string ToStringNoValue(FishingAttribute attribute, const LocalizationManager& localization);
    static std::string ToStringValue(FishingAttribute attribute, const LocalizationManager& localization, float value);
};

}
