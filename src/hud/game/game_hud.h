// What lies around the sea: the player's level, money and bait, and a line of news. What no widget takes of a touch is
// for the boat.
#pragma once

#include "ui/orvel_view.h"

#include <deque>

namespace tidewake {

class ClientContext;
class EntityMessage;
class GameMenuContext;
class HookEntity;
class OrvelLabel;
class WidgetBaitButton;
class WidgetGoodsLootPlayer;
class WidgetPlayerInfo;
struct BaitItem;

class GameHudView : public OrvelView {
public:
    static GameHudView& Create(GameMenuContext& context);
    void Announce(std::string title, std::string text); // one after another, some seconds each

    WidgetPlayerInfo* PlayerInfo = nullptr;
    WidgetGoodsLootPlayer *CashInventory = nullptr, *CoinInventory = nullptr;
    WidgetBaitButton* BaitWidget = nullptr;

private:
    Task AnnounceCR();

    OrvelWidget* _announcement = nullptr;
    OrvelLabel *_announcementTitle = nullptr, *_announcementText = nullptr;
    std::deque<std::pair<std::string, std::string>> _news;
};

class GameHudController : public Component {
public:
    GameHudController& Setup(GameMenuContext& context, ClientContext& clientContext);
    GameHudView& View() const { return *_view; }

private:
    void OnEntityMessage(const EntityMessage& message);
    void OnHookReady(HookEntity& hook);
    void EquipNextBait();

    GameMenuContext* _context = nullptr;
    ClientContext* _clientContext = nullptr;
    GameHudView* _view = nullptr;
};

}
