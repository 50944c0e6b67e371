// Small parts of menus: a titled box, a tab's button, a checkbox, a slider with icons, a wheel that turns while one
// waits, and a container that fades in.
#pragma once

#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_badge.h"
#include "ui/orvel_button.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_slider.h"

namespace tidewake {

class WidgetTitledBox : public OrvelWidget {
public:
    static WidgetTitledBox& Create();
    OrvelSpacer* TitleLayout = nullptr;
    OrvelLabel* TitleLabel = nullptr;
    OrvelLayout* ContentLayout = nullptr; // what is added to the box lies here, side by side

protected:
    void AddChild(OrvelWidget& child) override;
};

OrvelWidget& CreateSelector(); // a frame to lie over what is selected

struct WidgetTabButton { // badge and icon may be none
    static OrvelButton& Create(WidgetBadge* badge, std::string caption, const std::string& iconPath,
                               StyleRef style = MenuStyles::ShopTab());
};

class WidgetCheckbox : public OrvelButton {
public:
    static WidgetCheckbox& Create(std::string labelText);
    void SetChecked(bool isChecked);
    void Toggle() { SetChecked(!_isChecked); }
    Event<bool> ToggleEvent;

private:
    OrvelIcon* _checkedIcon = nullptr;
    bool _isChecked = false;
};

class WidgetSliderOption : public OrvelWidget {
public:
    static WidgetSliderOption& Create(const std::string& iconOnId, const std::string& iconOffId, float value);
    OrvelSlider* Slider = nullptr;

private:
    void RefreshIcons(float value);

    OrvelIcon *_iconOn = nullptr, *_iconOff = nullptr;
};

class WidgetLoading : public OrvelWidget {
public:
    static WidgetLoading& Create(float fixedSize = 0, Color color = BLACK); // 0: as large as its place

protected:
    void OnUpdate() override;

private:
    OrvelIcon* _icon = nullptr;
    float _elapsedTime = 0, _rotation = 0;
};

class WidgetFader : public OrvelWidget {
public:
    static WidgetFader& Create();
    void SetFadeDuration(float seconds) { _fadeDuration = seconds; } // all before its first layout
    void SetFadeDelay(float seconds) { _fadeDelay = seconds; }
    void SetOnFadeInCompletion(std::function<void()> action) { _onFadeInCompletion = std::move(action); }

protected:
    void LayoutChildsImpl() override;

private:
    Task FadeInCR();

    float _fadeDuration = 0.15f, _fadeDelay = 0;
    std::function<void()> _onFadeInCompletion;
    bool _firstLayout = true;
};

}
