// The panel that slides in from the right with a way to every menu.
#pragma once

#include "ui/orvel_button.h"
#include "ui/orvel_layout.h"

namespace tidewake {

class GameMenuContext;
class WidgetBadgeNews;

enum class HudMenuButtonId : uint8_t { Shop, ChooseGameStage, UserAccount, Support, Discord, Settings, Mission };

struct HudMenuButton {
    HudMenuButtonId Id = HudMenuButtonId::Shop;
    int Priority = 0; // lower ones stand higher
    const char *Label = "", *Icon = "";
    std::function<void()> OnButtonClicked;
    std::function<std::string()> News = {}; // empty while nothing waits there
};

class WidgetHudMenu : public OrvelWidget {
public:
    static WidgetHudMenu& Create(GameMenuContext& context, std::vector<HudMenuButton> buttons);

    void Show();
    void Hide();
    bool IsMenuVisible() const { return IsVisible(); }
    std::string GetNews() const; // "!" while something waits behind any button
    void UpdateBadges();
    OrvelButton* GetButton(HudMenuButtonId id) const;

protected:
    void LayoutChildsImpl() override;
    void ApplyVisibility(bool visible) override;

private:
    OrvelWidget& CreatePanel();
    void AddButton(const HudMenuButton& menuItem);
    Task ShowCR();

    GameMenuContext* _context = nullptr;
    std::vector<HudMenuButton> _menuItems;
    std::vector<std::pair<HudMenuButtonId, OrvelButton*>> _buttons;
    std::vector<WidgetBadgeNews*> _badges;
    OrvelWidget *_backgroundOverlay = nullptr, *_mainLayout = nullptr, *_buttonsLayout = nullptr;
    OrvelButton* _outsideButton = nullptr;
    float _home = 0; // where the panel stands when it is in
    bool _isShown = false;
};

}
