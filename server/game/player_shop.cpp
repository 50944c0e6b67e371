// What players can buy, and what they are offered.
#include "common/collections.h"
#include "engine/random.h"
#include "server/game/kit_lottery.h"
#include "server/game/player.h"

namespace tidewake::server {

// Only the client knows whether an ad was watched, and each device counts only its own ads. So the server pays for
// twice the daily limit: enough for a player with two devices, and the most that a cheater can get.
bool Player::CountAdView(uint16_t placement) {
    const AdPlacementConfig* ad = _data.Tables.AdPlacementDB().GetConfigByHashedID(placement);
    if (!ad || ad->DailyLimit < 1) return false;
    return _data.Store.Change("INSERT INTO ad_views (uid, placement, day, views) VALUES (?, ?, ?, 1) ON CONFLICT "
                              "DO UPDATE SET views = views + 1 WHERE views < ?",
                              {Uid, placement, Today(), 2 * ad->DailyLimit}) > 0;
}

void Player::RewardAdView(uint16_t placement, uint16_t id) {
    const ProductConfig* product = _data.Tables.ProductDB().GetConfigByHashedID(id);
    if (!product || !product->IsCostAnAdPlacement() || product->Cost.ID != placement || !CountAdView(placement)) return;
    Profile.Exchange({}, product->Reward);
    SendMessage(
        [&](auto& b) { return wire::CreateMessageAdRewardReply(b, b.CreateVectorOfStructs(ToNet(product->Reward))); });
}

// The client has already applied the purchase. If it is refused, the amounts that the server sends undo that.
void Player::BuyProduct(uint16_t id) {
    const ProductConfig* product = _data.Tables.ProductDB().GetConfigByHashedID(id);
    if (!product || product->IsCostAnAdPlacement()) return;
    if (product->GroupID == ProductGroupID::KitOffer) return BuyOfferedKit(*product);
    if (Profile.Exchange(product->Cost, product->Reward)) SendPurchase(id, product->Reward);
}

void Player::BuyOfferedKit(const ProductConfig& product) {
    uint64_t kit = 0;
    bool isForSale = false; // offered today, and not sold yet
    for (auto& row : _data.Store.Select("SELECT kit, day = ? AND EXISTS "
                                        "(SELECT 1 FROM kits WHERE id = kit AND uid = '') "
                                        "FROM kit_offers WHERE uid = ? AND product = ?",
                                        {Today(), Uid, product.HashedID()})) {
        kit = uint64_t(row.Number(0));
        isForSale = row.Number(1);
    }
    if (!isForSale || !Profile.Exchange(product.Cost)) {
        RefuseKit(kit, product.Cost);
        AsksForKitOffers = true; // sends the offers again: a kit that was only too expensive is still for sale
        return;
    }
    Profile.TakeKit(kit);
    ReceiveKit(kit);
    SendPurchase(product.HashedID(), {}, kit);
}

void Player::SendPurchase(uint16_t product, const GoodsInventory& reward, uint64_t kit) {
    SendMessage([&](auto& b) {
        return wire::CreateMessageProductBuyReply(b, product, b.CreateVectorOfStructs(ToNet(reward)), kit);
    });
}

// Chooses random offers at the first request of each day, and sends the same offers for the rest of the day. The
// offered kits have no owner until the player buys them.
void Player::SendKitOffers() {
    auto offers = [&] {
        return _data.Store.Select("SELECT product, kits.id, gear, effects, attributes FROM kit_offers "
                                  "JOIN kits ON kits.id = kit WHERE kit_offers.uid = ? AND day = ? "
                                  "AND kits.uid IN ('', ?)",
                                  {Uid, Today(), Uid});
    };
    if (_data.Store.Select("SELECT kit FROM kit_offers WHERE uid = ? AND day = ?", {Uid, Today()}).empty())
        Profile.InTransaction([&] { DrawKitOffers(); });
    std::vector<wire::ProductKitOfferData> told;
    std::vector<NetworkKitData> kits;
    for (auto& row : offers()) {
        kits.push_back(Profile.ReadKit(row, 1));
        told.emplace_back(uint16_t(row.Number(0)), kits.back().ID);
    }
    std::vector<const NetworkKitData*> known;
    for (auto& kit : kits) known.push_back(&kit);
    SendKits(known);
    SendMessage([&](auto& b) {
        return wire::CreateMessageProductKitOffersReply(b, b.CreateVectorOfStructs(told),
                                                        uint32_t((Today() + 1) * 86400));
    });
}

void Player::DrawKitOffers() {
    ProductDatabase::Products offers = _data.Tables.ProductDB().GetConfigByGroupID(ProductGroupID::KitOffer);
    _data.Store.Change("DELETE FROM kits WHERE uid = '' AND id IN (SELECT kit FROM kit_offers WHERE uid = ?)", {Uid});
    _data.Store.Change("DELETE FROM kit_offers WHERE uid = ?", {Uid});
    std::vector<GoodsType> types(GEAR_SLOTS.begin(), GEAR_SLOTS.end());
    ListExtension::Shuffle(types);
    // The type of gear that the player needs most is always on offer, in a rarity that counts at least as much as what
    // the player has, so that a good rod doesn't depend on luck. New gloves can still be slightly weaker than old ones.
    auto need = [&](GoodsType type) { return Profile.GearNeed(type); };
    auto weakest = std::ranges::min_element(types, {}, need);
    size_t helps = 0;
    while (helps + 1 < offers.size() && Profile::FirstStep(offers[helps]->Rarity) < need(*weakest).first) ++helps;
    std::swap(types[helps], *weakest);
    for (size_t i = 0; i < offers.size(); ++i) {
        uint64_t kit = Profile::StoreKit(_data.Store, "", KitLottery::Draw(_data, types[i], offers[i]->Rarity));
        _data.Store.Change("INSERT INTO kit_offers (uid, product, kit, day) VALUES (?, ?, ?, ?)",
                           {Uid, offers[i]->HashedID(), kit, Today()});
    }
}

}
