// Goods and gear: what the client is told of them, and how the player changes them.
#include "gamedata/kit_prices.h"
#include "server/game/player.h"

namespace tidewake::server {

static int LevelOf(const NetworkKitData& kit) {
    int level = 0;
    for (auto& effect : kit.Effects) level += effect.Level;
    return level;
}

void Player::SendGoods(GoodsType type, const GoodsInventory& goods) {
    std::vector<wire::SyncGoodsState> states;
    for (const GoodsItem& item : goods) states.emplace_back(item.ID, item.Amount);
    SendMessage([&](auto& b) {
        return wire::CreateMessageGoodsInventoryUpdate(b, uint8_t(type), b.CreateVectorOfStructs(states));
    });
}

void Player::SendGear(GoodsType type) {
    Kits kits;
    for (auto& [id, kit] : Profile.Kits()) {
        const GearConfig* gear = Profile.GearOf(kit);
        if (gear && gear->Type == type) kits.push_back(&kit);
    }
    SendKits(kits);
    SendKitInventory(kits);
}

Player::Kits Player::OwnKits() const {
    Kits kits;
    for (auto& [id, kit] : Profile.Kits()) kits.push_back(&kit);
    return kits;
}

Player::Kits Player::WornKits() const {
    Kits kits;
    for (uint64_t id : Profile.Loadout())
        if (const NetworkKitData* kit = Profile.Kit(id)) kits.push_back(kit);
    return kits;
}

void Player::SendKits(const Kits& kits) {
    constexpr size_t MOST = 500; // maximum number of kits per message; a message can have 64 KB
    if (kits.size() > MOST) {
        SendKits({kits.begin(), kits.begin() + MOST});
        return SendKits({kits.begin() + MOST, kits.end()});
    }
    SendMessage([&](auto& b) {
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

void Player::SendKitInventory(const Kits& kits) {
    std::vector<uint64_t> ids;
    for (const NetworkKitData* kit : kits) ids.push_back(kit->ID);
    SendMessage([&](auto& b) {
        return wire::CreateMessageKitInventoryUpdate(b, b.CreateVector(ids), uint16_t(Profile.GearCount()));
    });
}

void Player::ReceiveKit(uint64_t id) {
    Kits kits{Profile.Kit(id)};
    SendKits(kits);
    SendKitInventory(kits);
    SendMissions(Missions.Open()); // new gear can make more missions available
}

void Player::RefuseKit(uint64_t id, const GoodsItem& price) {
    Profile.Correct(price);
    Profile.Kit(id) ? ReceiveKit(id) : SendKitRemoval(id);
}

void Player::SendKitRemoval(uint64_t id) {
    SendMessage([&](auto& b) { return wire::CreateMessageKitActionRequest(b, uint8_t(KitAction::Delete), id); });
    SendKitInventory({}); // sends only the new number of kits
}

bool Player::IsDueForRodLesson() const {
    constexpr int FIRST_LEVEL = 5; // before this level, players have other lessons
    if (!_mode.AttackAndHP || HasCompleted(TutorialID::LineBreakFishTooStrong) ||
        HasCompleted(TutorialID::AttackUpgrade) ||
        _data.Tables.PlayerLevelDB().GetLevel(_stage.GameModeID, Profile.Xp()) < FIRST_LEVEL)
        return false;
    const NetworkKitData* rod = Profile.Kit(Profile.Loadout()[GoodsType::Rod]);
    const GearConfig* gear = rod ? Profile.GearOf(*rod) : nullptr;
    return gear && Profile.Amount(GoodsType::Loot, uint16_t(LootID::Coin)) >=
                       KitPrices::GetUpgradeCostAtLevel(_data.Tables.KeyValueDB(), gear->Rarity, LevelOf(*rod));
}

void Player::ActOnKit(KitAction action, uint64_t id) {
    const NetworkKitData* owned = Profile.Kit(id);
    if (!owned) return RefuseKit(id, LootItem{LootID::Coin, 0});
    const GearConfig* gear = Profile.GearOf(*owned);
    if (!gear) return;
    if (gear->IsCharacter() && (action == KitAction::Sell || action == KitAction::Upgrade))
        return RefuseKit(id, LootItem{LootID::Coin, 0});
    NetworkKitData kit = *owned;
    const KeyValueDatabase& values = _data.Tables.KeyValueDB();
    auto toggle = [&](KitAttributeFlag flag) { kit.Attributes = KitAttributeFlag(int(kit.Attributes) ^ int(flag)); };
    switch (action) {
    case KitAction::Sell: {
        GoodsItem coins = LootItem{LootID::Coin, KitPrices::GetSellRewardAtLevel(values, gear->Rarity, LevelOf(kit))};
        if (Profile.Wears(id)) return RefuseKit(id, coins);
        Profile.RemoveKit(id);
        Profile.Exchange({}, coins);
        // The client has already removed the kit, but a gear list that was sent before the sale may add it again.
        SendKitRemoval(id);
        return Count({.Objective = MissionObjective::SellGear, .Rarity = gear->Rarity});
    }
    case KitAction::Upgrade: {
        GoodsItem price = LootItem{LootID::Coin, KitPrices::GetUpgradeCostAtLevel(values, gear->Rarity, LevelOf(kit))};
        auto effect = std::ranges::find_if(kit.Effects, [&](auto& data) {
            const EffectConfig* config = _data.Tables.EffectDB().GetConfigByHashedID(data.HashedID);
            return config && data.Level < config->MaxLevel;
        });
        if (effect == kit.Effects.end()) {
            Profile.Correct(price);
        } else if (Profile.Exchange(price)) {
            ++effect->Level;
            Profile.ChangeKit(kit);
            Count({.Objective = MissionObjective::UpgradeGear, .Rarity = gear->Rarity});
            Count({.Objective = MissionObjective::SpendUpgradeGear, .Amount = price.Amount, .Rarity = gear->Rarity});
        }
        break;
    }
    case KitAction::Acknowledge:
        if (int(kit.Attributes) & int(KitAttributeFlag::New)) toggle(KitAttributeFlag::New);
        Profile.ChangeKit(kit);
        break;
    case KitAction::ToggleFavorite:
        toggle(KitAttributeFlag::Favorite);
        Profile.ChangeKit(kit);
        break;
    default: return;
    }
    SendKits({Profile.Kit(id)});
}

}
