#include "server/game/kit_lottery.h"

#include "common/collections.h"

namespace tidewake::server {

NetworkKitData KitLottery::Draw(const ServerData& data, const Profile& profile, const ChestConfig& chest) {
    WeightedList<Rarity> rarities;
    int rarity = int(Rarity::Common);
    for (int weight : chest.RewardWeights) rarities.Add(Rarity(rarity++), weight);
    Rarity drawn = rarities.Pick();
    // Of three random types, take the one that the player needs most. Otherwise some players would get no good rod for
    // hours.
    std::vector<GoodsType> kinds = ListExtension::PickMultiple(chest.GoodsTypes, 3);
    GoodsType type = *std::ranges::min_element(kinds, {}, [&](GoodsType kind) { return profile.GearNeed(kind); });
    return Draw(data, type, drawn);
}

// Every kit has a main effect. Kits of at least BonusEffectRarity also have a second one, and those of at least
// CosmeticEffectRarity a cosmetic one.
NetworkKitData KitLottery::Draw(const ServerData& data, GoodsType type, Rarity rarity) {
    const GearConfig* plainest = data.Tables.GearDB().GetDefaultConfig(type); // what every player begins with
    std::vector<const GearConfig*> gear;
    for (const GearConfig* config : data.Tables.GearDB().GetConfigs(type))
        if (config->Rarity == rarity && config != plainest) gear.push_back(config);
    const GearConfig* drawn = gear.empty() ? plainest : ListExtension::PickOne(gear);
    NetworkKitData kit{.GearHashedID = drawn->HashedId(), .Attributes = KitAttributeFlag::New};
    for (int rank = 1; rank <= 3; ++rank) {
        if (rank == 2 && int(drawn->Rarity) < data.Rules.BonusEffectRarity) break;
        if (rank == 3 && int(drawn->Rarity) < data.Rules.CosmeticEffectRarity) break;
        std::vector<const EffectConfig*> effects;
        for (const EffectConfig& effect : data.Tables.EffectDB().GetConfigs())
            if (effect.Rank == rank && !effect.NoDrop &&
                (rank == 1 ? effect.Rarity == drawn->Rarity : effect.Rarity <= drawn->Rarity) &&
                std::ranges::find(effect.GearTypes, type) != effect.GearTypes.end())
                effects.push_back(&effect);
        const EffectConfig* chosen = ListExtension::PickOne(effects);
        // Only critical hits stun, so a kit with CritStun also gets CriticalHit.
        for (const EffectConfig* effect : effects)
            if (effect == chosen ||
                (chosen->Attribute == FishingAttribute::CritStun && effect->Attribute == FishingAttribute::CriticalHit))
                kit.Effects.push_back({effect->HashedID(), 1});
    }
    return kit;
}

}
