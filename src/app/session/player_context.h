// The local player's data for one session, such as goods, fish book and level.
#pragma once

#include "engine/component.h"
#include "engine/event.h"

namespace tidewake {

class GameContext;
class GameDatabases;
class GameDateTime;
class PlayerBaitManager;
class PlayerChestSlotsManager;
class PlayerFishBook;
class PlayerGoodsManager;
class PlayerIDFAPermissionManager;
class PlayerLevelManager;
class PlayerLootManager;
class PlayerMicroCollection;
class PlayerNotificationsManager;
class PlayerPowerUpManager;
class PlayerShopManager;
class PlayerTutorialManager;
struct NetworkMessageClientInfoUpdate;

struct PlayerEvents {
    Event<int> FisherPowerChangedEvent;
};

class PlayerContext : public Component {
public:
    PlayerContext();
    ~PlayerContext() override;
    PlayerContext& Setup(GameContext& gameContext, const GameDatabases& databases, const GameDateTime& time);

    class PlayerEvents& PlayerEvents() { return _events; }
    PlayerGoodsManager& GoodsManager() const { return *_goodsManager; }
    PlayerBaitManager& BaitManager() const { return *_baitManager; }
    PlayerFishBook& FishBook() const { return *_fishBook; }
    PlayerLootManager& LootManager() const { return *_lootManager; }
    PlayerLevelManager& LevelManager() const { return *_levelManager; }
    PlayerMicroCollection& MicroCollection() const { return *_microCollection; }
    PlayerPowerUpManager& PowerUpManager() const { return *_powerUpManager; }
    PlayerShopManager& ShopManager() const { return *_shopManager; }
    PlayerChestSlotsManager& ChestSlotsManager() const { return *_chestSlotsManager; }
    PlayerTutorialManager& TutorialManager() const { return *_tutorialManager; }
    PlayerNotificationsManager& NotificationsManager() const { return *_notificationsManager; }
    PlayerIDFAPermissionManager& IDFAPermissionManager() const { return *_idfaPermissionManager; }

    int FisherPower() const { return _fisherPower; }
    void SetFisherPower(int fisherPower);
    bool IsVIP(std::string_view gameModeID) const;

    void OnClientInfoUpdate(const NetworkMessageClientInfoUpdate& message); // ignores records of other clients

private:
    GameContext* _gameContext = nullptr;
    class PlayerEvents _events;
    std::unique_ptr<PlayerGoodsManager> _goodsManager;
    std::unique_ptr<PlayerBaitManager> _baitManager;
    std::unique_ptr<PlayerFishBook> _fishBook;
    std::unique_ptr<PlayerLootManager> _lootManager;
    std::unique_ptr<PlayerLevelManager> _levelManager;
    std::unique_ptr<PlayerMicroCollection> _microCollection;
    std::unique_ptr<PlayerPowerUpManager> _powerUpManager;
    PlayerShopManager* _shopManager = nullptr;
    PlayerChestSlotsManager* _chestSlotsManager = nullptr;
    std::unique_ptr<PlayerTutorialManager> _tutorialManager;
    PlayerNotificationsManager* _notificationsManager = nullptr;
    std::unique_ptr<PlayerIDFAPermissionManager> _idfaPermissionManager;
    int _fisherPower = 0;
};

}
