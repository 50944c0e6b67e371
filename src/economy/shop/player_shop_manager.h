// What the shop offers to this player alone: a selection of gear that changes daily, and now and then a free chest of
// gear for watching an ad.
#pragma once

#include "common/date_time.h"
#include "engine/component.h"
#include "engine/event.h"
#include "gamedata/product_database.h"

namespace tidewake {

class GameContext;
struct NetworkMessageProductKitOffersReply;

struct KitOffer {
    const ProductConfig* Config = nullptr; // its cost is the kit's price
    uint64_t KitID = 0;
};

struct ShopGearOffer {
    std::vector<KitOffer> Offers;
    DateTime Expiration;
};

struct PlayerShopEvents {
    Event<const std::string&> GearOfferPurchasedEvent; // the product's id
    Event<> GearOfferSeenEvent;
    Event<> GearOfferUpdatedEvent;         // also raised when a kit or the whole offer is no longer available
    Event<> FreeChestCooldownUpdatedEvent; // the cooldown has begun or ended
};

class PlayerShopManager : public Component {
public:
    PlayerShopManager& Setup(GameContext& gameContext);
    PlayerShopEvents& Events() { return _events; }

    void OnKitOffersUpdate(const NetworkMessageProductKitOffersReply& message);
    const ShopGearOffer* GetGearOffer() const; // null until the server has sent one, and once it has expired
    bool HasNewOffer() const;                  // true if the player hasn't seen the latest offer
    void SetOfferAsSeen();

    DateTime GetNextFreeChestTime() const { return _nextFreeChestTime; }
    double FreeChestCooldown() const; // seconds from one free chest to the next
    bool IsFreeChestCooldownActive() const;
    void OnFreeChestAdWatched();

private:
    Task RefreshOfferCR();
    Task FreeChestCooldownCR();

    GameContext* _gameContext = nullptr;
    PlayerShopEvents _events;
    std::optional<ShopGearOffer> _gearOffer;
    DateTime _nextFreeChestTime;
};

}
