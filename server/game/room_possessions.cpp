// Goods, gear, the fish book and collections, as clients ask for them and change them.
#include "gamedata/fish_util.h"
#include "gamedata/kit_prices.h"
#include "server/game/room.h"

namespace tidewake::server {

namespace {

constexpr int FIRST_ELEMENT = 16; // collections of special fish are numbered from here

int LevelOf(const NetworkKitData& kit) {
    int level = 0;
    for (auto& effect : kit.Effects) level += effect.Level;
    return level;
}

}

// ---- Goods

void Room::TellGoods(Client& client, GoodsType type, const GoodsInventory& goods) {
    std::vector<wire::SyncGoodsState> states;
    for (const GoodsItem& item : goods) states.emplace_back(item.ID, item.Amount);
    Tell(client, [&](auto& b) {
        return wire::CreateMessageGoodsInventoryUpdate(b, uint8_t(type), b.CreateVectorOfStructs(states));
    });
}

void Room::TellPossessions(Client& client) {
    std::vector<const NetworkKitData*> kits;
    for (auto& [id, kit] : client.Profile->Kits()) kits.push_back(&kit);
    std::vector<const NetworkKitData*> all = kits;
    for (auto& [id, other] : _clients)
        if (other.get() != &client)
            for (const NetworkKitData* kit : WornKits(*other)) all.push_back(kit);
    TellKits(client, all);
    for (auto& [id, other] : _clients) {
        TellLoadout(client, *other);
        if (other.get() == &client) continue;
        TellKits(*other, WornKits(client));
        TellLoadout(*other, client);
    }
    TellKitInventory(client, kits);
    client.Profile->TakeNews(); // is told with the rest
    for (int type = 0; type < GOODS_TYPES; ++type)
        TellGoods(client, GoodsType(type), client.Profile->Goods().Filter(GoodsType(type)));
}

// ---- Baits

void Room::EquipBait(Client& client, uint16_t bait) {
    if (!_data.Tables.BaitDB().GetConfigByHashedId(bait)) return;
    client.Profile->SetBait(bait);
    if (!client.Line.IsOut) RenewHook(client);
}

void Room::SetBaitMultiplier(Client& client, uint16_t multiplier) {
    if (_mode.BaitMultiplier && (multiplier == 1 || multiplier == 2 || multiplier == 5 || multiplier == 10))
        client.Profile->SetBaitMultiplier(multiplier);
    TellInfo(client, client);
}

// ---- Gear

void Room::TellGear(Client& client, GoodsType type) {
    std::vector<const NetworkKitData*> kits;
    for (auto& [id, kit] : client.Profile->Kits()) {
        const GearConfig* config = _data.Tables.GearDB().GetConfigByHashedId(kit.GearHashedID);
        if (config && config->Type == type) kits.push_back(&kit);
    }
    TellKits(client, kits);
    TellKitInventory(client, kits);
}

void Room::Wear(Client& client, const wire::KitLoadoutData* wanted) {
    if (!wanted || !client.Profile->Wear(FromWire(*wanted))) return TellLoadout(client, client); // as it is
    std::vector<const NetworkKitData*> kits = WornKits(client);
    for (auto& [id, other] : _clients) {
        if (other.get() != &client) TellKits(*other, kits);
        TellLoadout(*other, client);
    }
}

std::vector<const NetworkKitData*> Room::WornKits(const Client& client) const {
    std::vector<const NetworkKitData*> kits;
    for (uint64_t id : client.Profile->Loadout())
        if (const NetworkKitData* kit = client.Profile->Kit(id)) kits.push_back(kit);
    return kits;
}

void Room::TellKits(Client& to, const std::vector<const NetworkKitData*>& kits) {
    constexpr size_t MOST = 500; // a message has at most 64 KB
    if (kits.size() > MOST) {
        TellKits(to, {kits.begin(), kits.begin() + MOST});
        return TellKits(to, {kits.begin() + MOST, kits.end()});
    }
    Tell(to, [&](auto& b) {
        std::vector<flatbuffers::Offset<wire::KitData>> tables;
        for (const NetworkKitData* kit : kits) {
            std::vector<wire::EffectData> effects;
            for (auto& effect : kit->Effects) effects.emplace_back(effect.HashedID, effect.Level);
            tables.push_back(wire::CreateKitData(b, kit->ID, kit->GearHashedID, b.CreateVectorOfStructs(effects),
                                                 uint8_t(kit->Attributes)));
        }
        return wire::CreateMessageKitDataUpdate(b, b.CreateVector(tables));
    });
}

void Room::TellKitInventory(Client& client, const std::vector<const NetworkKitData*>& kits) {
    std::vector<uint64_t> ids;
    for (const NetworkKitData* kit : kits) ids.push_back(kit->ID);
    Tell(client, [&](auto& b) {
        return wire::CreateMessageKitInventoryUpdate(b, b.CreateVector(ids), uint16_t(client.Profile->Kits().size()));
    });
}

void Room::ReceiveKit(Client& client, uint64_t id) {
    std::vector<const NetworkKitData*> kits{client.Profile->Kit(id)};
    TellKits(client, kits);
    TellKitInventory(client, kits);
    TellMissions(client, client.Missions->Open()); // some need such gear
}

void Room::RefuseKit(Client& client, uint64_t id, const GoodsItem& price) {
    client.Profile->Correct(price);
    if (client.Profile->Kit(id)) return ReceiveKit(client, id);
    Tell(client, [&](auto& b) { return wire::CreateMessageKitActionRequest(b, uint8_t(KitAction::Delete), id); });
    TellKitInventory(client, {}); // how many there are
}

void Room::TellLoadout(Client& to, const Client& about) {
    wire::KitLoadoutData data = ToWire(about.Profile->Loadout());
    Tell(to, [&](auto& b) { return wire::CreateMessageKitLoadoutUpdate(b, about.Id, &data); });
}

void Room::ActOnKit(Client& client, KitAction action, uint64_t id) {
    Profile& profile = *client.Profile;
    const NetworkKitData* owned = profile.Kit(id);
    if (!owned) return RefuseKit(client, id, LootItem{LootID::Coin, 0});
    const GearConfig* gear = _data.Tables.GearDB().GetConfigByHashedId(owned->GearHashedID);
    if (!gear) return;
    NetworkKitData kit = *owned;
    const KeyValueDatabase& values = _data.Tables.KeyValueDB();
    auto toggle = [&](KitAttributeFlag flag) { kit.Attributes = KitAttributeFlag(int(kit.Attributes) ^ int(flag)); };
    switch (action) {
    case KitAction::Sell: {
        GoodsItem coins = LootItem{LootID::Coin, KitPrices::GetSellRewardAtLevel(values, gear->Rarity, LevelOf(kit))};
        if (profile.Wears(id)) return RefuseKit(client, id, coins);
        profile.RemoveKit(id);
        profile.Exchange({}, coins);
        return Count(client, {.Objective = MissionObjective::SellGear, .Rarity = gear->Rarity});
    }
    case KitAction::Upgrade: {
        GoodsItem price = LootItem{LootID::Coin, KitPrices::GetUpgradeCostAtLevel(values, gear->Rarity, LevelOf(kit))};
        auto effect = std::ranges::find_if(kit.Effects, [&](auto& data) {
            const EffectConfig* config = _data.Tables.EffectDB().GetConfigByHashedID(data.HashedID);
            return config && data.Level < config->MaxLevel;
        });
        if (effect == kit.Effects.end()) {
            profile.Correct(price);
        } else if (profile.Exchange(price)) {
            ++effect->Level;
            profile.ChangeKit(kit);
            Count(client, {.Objective = MissionObjective::UpgradeGear, .Rarity = gear->Rarity});
            Count(client,
                  {.Objective = MissionObjective::SpendUpgradeGear, .Amount = price.Amount, .Rarity = gear->Rarity});
        }
        break;
    }
    case KitAction::Acknowledge:
        if (int(kit.Attributes) & int(KitAttributeFlag::New)) toggle(KitAttributeFlag::New);
        profile.ChangeKit(kit);
        break;
    case KitAction::ToggleFavorite:
        toggle(KitAttributeFlag::Favorite);
        profile.ChangeKit(kit);
        break;
    default: return;
    }
    TellKits(client, {profile.Kit(id)});
}

void Room::UsePowerUp(Client& client, uint16_t id) {
    const PowerUpConfig* powerUp = _data.Tables.PowerUpDB().GetConfigByHashedId(id);
    if (!powerUp || _mode.DisablePowerups || !client.Profile->Exchange(GoodsItem(GoodsType::PowerUp, id, 1))) return;
    TellAll([&](auto& b) { return wire::CreateMessagePowerUpActivated(b, client.Boat, id); });
    if (powerUp->Type == PowerUpType::KillFishes) return _school.ScareOff(powerUp->RarityEffect);
    constexpr int SHOAL = 10;
    for (int i = 0; i < SHOAL; ++i) _school.Appear(powerUp->RarityEffect, &client);
}

// ---- Fish book and collections

void Room::TellFishBook(Client& client) {
    std::vector<FishBookEntryProfile> fishes;
    for (auto& [id, entry] : client.Profile->Fishes()) fishes.push_back(entry);
    TellFishBook(client, fishes);
}

void Room::TellFishBook(Client& client, const std::vector<FishBookEntryProfile>& fishes) {
    std::vector<wire::FishBookEntry> entries;
    for (auto& fish : fishes) // the count in the high 12 bits
        entries.emplace_back(fish.HashedId, uint16_t(std::min(fish.Count, 4095) << 4 | fish.Level), fish.Scale);
    Tell(client, [&](auto& b) { return wire::CreateMessageFishBookUpdate(b, b.CreateVectorOfStructs(entries)); });
}

void Room::UpgradeFish(Client& client, uint16_t species) {
    Profile& profile = *client.Profile;
    const FishConfig* fish = _data.Tables.FishDB().GetConfigByHashedId(species);
    const FishUpgradeConfig* ladder =
        fish && _mode.FishUpgrade ? _data.Tables.FishUpgradeDB().GetConfig(fish->Id, fish->Rarity) : nullptr;
    FishBookEntryProfile entry = profile.Fish(species);
    if (!ladder || !ladder->CanUpgrade(entry.Level)) return;
    if (entry.Count >= ladder->GetAmount(entry.Level) &&
        profile.Exchange(*ladder->GetCost(entry.Level), GoodsItem(LootItem{LootID::Cash, _data.Rules.FishLevelCash}))) {
        entry.Count -= ladder->GetAmount(entry.Level);
        ++entry.Level;
        profile.ChangeFish(entry);
        profile.OweXp(_data.Rules.FishLevelXP);
    }
    TellFishBook(client, {entry}); // also when it was refused: the client has changed its own book already
}

// Which grade each collection pays next
flatbuffers::Offset<wire::RedeemedRating> Room::NextRatings(const Client& client,
                                                            flatbuffers::FlatBufferBuilder& b) const {
    std::vector<int8_t> rarities, specials;
    for (int rarity = 0; rarity <= int(Rarity::Legendary); ++rarity)
        rarities.push_back(int8_t(client.Profile->NextRating(_stage.Id, rarity)));
    for (int element = 0; element <= int(Element::Light); ++element)
        specials.push_back(int8_t(client.Profile->NextRating(_stage.Id, FIRST_ELEMENT + element)));
    return wire::CreateRedeemedRating(b, b.CreateVector(rarities), b.CreateVector(specials));
}

void Room::TellCollections(Client& client) {
    Tell(client, [&](auto& b) { return wire::CreateMessageCollectionStateReply(b, NextRatings(client, b)); });
}

void Room::RedeemCollection(Client& client, Element element, Rarity rarity) {
    Profile& profile = *client.Profile;
    const FishFilterConfig* filter = _data.Tables.FishFilterDB().GetConfig(_stage.FishFilterID);
    if (!filter || _mode.IsTutorial || element > Element::Light || rarity > Rarity::Legendary) return;
    int collection = element == Element::None ? int(rarity) : FIRST_ELEMENT + int(element);
    int next = profile.NextRating(_stage.Id, collection);
    int completed = int(Rating::S), species = 0;
    for (const FishConfig* fish : _data.Tables.FishDB().GetConfigsForFishIDs(filter->FishIDs)) {
        if (fish->Element != element || fish->Rarity != rarity) continue;
        ++species;
        float scale = profile.Fish(fish->HashedId()).Scale;
        completed = std::min(completed, scale > 0 ? int(FishUtil::ComputeRatingFromFactor(scale)) : -1);
    }
    auto reward = _data.Tables.MicroCollectionRewardsDB().GetCollectionRewards(Rating(next), rarity);
    if (!species || next > int(Rating::S) || completed < next || !reward) return;
    profile.Exchange({}, *reward);
    profile.SetNextRating(_stage.Id, collection, next == int(Rating::S) ? int(Rating::None) : next + 1);
    Tell(client, [&](auto& b) {
        auto ratings = NextRatings(client, b);
        return wire::CreateMessageCollectionRedeemReply(b, b.CreateVectorOfStructs(ToNet(*reward)), ratings);
    });
}
}
