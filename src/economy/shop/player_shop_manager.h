// What the shop has for this player alone: gear that the server offers until a common date, and a free chest of gear
// now and then.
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
    Event<> GearOfferUpdatedEvent;         // also when a piece is offered no more, or all are
    Event<> FreeChestCooldownUpdatedEvent; // begins or ends
};

class PlayerShopManager : public Component {
public:
    PlayerShopManager& Setup(GameContext& gameContext);
    PlayerShopEvents& Events() { return _events; }

    void OnKitOffersUpdate(const NetworkMessageProductKitOffersReply& message);
    const ShopGearOffer* GetGearOffer() const; // none before the first, nor once it has expired
    bool HasNewOffer() const;                  // not seen yet
    void SetOfferAsSeen();

    DateTime GetNextFreeChestTime() const { return _nextFreeChestTime; }
    double FreeChestCooldown() const; // seconds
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
