// The menu that slides in from the right. Most of its buttons open another menu.
#pragma once

#include "ui/orvel_button.h"
#include "ui/orvel_layout.h"

namespace tidewake {

class GameMenuContext;
class WidgetBadgeNews;

enum class HudMenuButtonId : uint8_t { Shop, ChooseGameStage, UserAccount, Support, Discord, Settings, Mission };

struct HudMenuButton {
    HudMenuButtonId Id = HudMenuButtonId::Shop;
    int Priority = 0; // the button with the lowest value is at the top
    const char *Label = "", *Icon = "";
    std::function<void()> OnButtonClicked;
    std::function<std::string()> News = {}; // text for the button's badge; empty if there is no news
};

class WidgetHudMenu : public OrvelWidget {
public:
    static WidgetHudMenu& Create(GameMenuContext& context, std::vector<HudMenuButton> buttons);

    void Show();
    void Hide();
    bool IsMenuVisible() const { return IsVisible(); }
    std::string GetNews() const; // "!" if any button has news, else empty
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
    float _home = 0; // X of the panel when it is open
    bool _isShown = false;
};

}
