#include "economy/shop/player_shop_manager.h"

#include "app/session/client_context.h"
#include "app/session/game_context.h"
#include "common/game_date_time.h"
#include "common/localization.h"
#include "engine/device/files.h"
#include "fishing/gear/kit_manager.h"
#include "gamedata/game_databases.h"
#include "protocol/goods_messages.h"

namespace tidewake {

static constexpr const char *FREE_CHEST_DATE = "FreeChestDate", *SEEN_OFFER_DATE = "ShopNewOfferDate";

static DateTime ReadDate(const char* key) { return TimeUtil::Parse(Preferences::GetString(key), DateTime::Min()); }
static void WriteDate(const char* key, DateTime date) {
    Preferences::SetString(key, TimeUtil::Format(date));
    Preferences::Commit();
}

PlayerShopManager& PlayerShopManager::Setup(GameContext& gameContext) {
    _gameContext = &gameContext;
    _nextFreeChestTime = ReadDate(FREE_CHEST_DATE);
    // A kit is deleted when the player sells it, or when the server refuses its purchase. In both cases, the kit is no
    // longer on offer.
    gameContext.KitManager().Events().KitDeletedEvent.Join(*this, [this](Kit& kit) {
        auto isIt = [&kit](const KitOffer& offer) { return offer.KitID == kit.ID(); };
        if (_gearOffer && std::erase_if(_gearOffer->Offers, isIt)) _events.GearOfferUpdatedEvent.Raise();
    });
    Start(FreeChestCooldownCR());
    Start(RefreshOfferCR());
    return *this;
}

void PlayerShopManager::OnKitOffersUpdate(const NetworkMessageProductKitOffersReply& message) {
    _gearOffer = ShopGearOffer{{}, message.Expiration};
    for (const NetworkKitOffer& offer : message.Offers)
        if (auto* product = _gameContext->Databases().ProductDB().GetConfigByHashedID(offer.ProductHashedID))
            _gearOffer->Offers.push_back({product, offer.KitID});
    if (!Preferences::HasKey(SEEN_OFFER_DATE)) SetOfferAsSeen(); // a new player's first offers don't count as new
    _events.GearOfferUpdatedEvent.Raise();
}

const ShopGearOffer* PlayerShopManager::GetGearOffer() const {
    return _gearOffer && _gameContext->Time().UtcNow() <= _gearOffer->Expiration ? &*_gearOffer : nullptr;
}

bool PlayerShopManager::HasNewOffer() const {
    return _gearOffer && _gearOffer->Expiration != ReadDate(SEEN_OFFER_DATE);
}

void PlayerShopManager::SetOfferAsSeen() {
    if (!_gearOffer) return;
    WriteDate(SEEN_OFFER_DATE, _gearOffer->Expiration);
    _events.GearOfferSeenEvent.Raise();
}

// Requests the offers, at growing intervals until they arrive. When they expire, requests new ones.
Task PlayerShopManager::RefreshOfferCR() {
    for (float retryDelay = 1;;) {
        if (GetGearOffer()) {
            retryDelay = 1;
            // Check every second instead of waiting once, because game time may run slower than the server's clock.
            while (GetGearOffer()) co_await Seconds(1);
            _events.GearOfferUpdatedEvent.Raise();
        } else {
            _gameContext->ClientContext().SendProductKitOffersRequest();
            co_await Seconds(retryDelay);
            retryDelay = std::min(retryDelay * 2, 60.f);
        }
    }
}

double PlayerShopManager::FreeChestCooldown() const {
    return double(_gameContext->Databases().KeyValueDB().Get(KeyValue::FreeChestCooldownHour, -1.f)) * 3600;
}

bool PlayerShopManager::IsFreeChestCooldownActive() const {
    return _gameContext->Time().IsResting(_nextFreeChestTime, FreeChestCooldown());
}

void PlayerShopManager::OnFreeChestAdWatched() {
    _nextFreeChestTime = _gameContext->Time().UtcNow().AddSeconds(FreeChestCooldown());
    WriteDate(FREE_CHEST_DATE, _nextFreeChestTime);
    _events.FreeChestCooldownUpdatedEvent.Raise();
    Start(FreeChestCooldownCR());
}

Task PlayerShopManager::FreeChestCooldownCR() {
    while (IsFreeChestCooldownActive()) co_await Seconds(1);
    _events.FreeChestCooldownUpdatedEvent.Raise();
}

}
