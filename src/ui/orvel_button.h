// Clicks when a touch that began on it ends without having left it.
#pragma once

#include "engine/motion/tween.h"
#include "ui/orvel_label.h"
#include "ui/orvel_settings.h"

namespace tidewake {

class OrvelButton : public OrvelWidget, public IKeyListener {
public:
    static OrvelButton& Create(StyleRef style = OrvelSettings::ButtonStyle());
    static OrvelButton& Create(std::string label, std::vector<TextArg> args = {});
    static OrvelButton& Create(StyleRef style, std::string label, std::vector<TextArg> args = {});

    // The callback lives as long as the button.
    OrvelButton& AddCallback(std::function<void()> callback);
    Event<> OnButtonClicked;
    OrvelButton& SetText(std::string text, std::vector<TextArg> args = {});
    OrvelLabel* Label() const { return _label.Live(); }
    std::string ShownText() const; // of its label
    OrvelButton& SetAnimated(bool animated);
    OrvelButton& SetClickSFX(std::string clip);
    const std::string& ClickSFX() const { return _clickSFX; } // empty: the menus' usual click
    OrvelButton& SetClickTriggerKey(KeyCode key);
    OrvelButton& SetClickTriggerOnEscape() { return SetClickTriggerKey(KeyCode::Escape); }
    OrvelButton& RemoveClickTrigger() { return SetClickTriggerKey(KeyCode::None); }
    OrvelButton& Rest(float seconds = 0.5f); // for what costs something and comes unasked: nobody has read it yet
    OrvelButton& TakeEveryTouch(); // also one that repeats another button's click: for what only gives

    void Click();
    void OnKey() { Click(); }
    void Trigger() { OnButtonClicked.Raise(); } // without sound, animation or checks
    void Berp(float from, float to, float time);
    bool CanBerp = true;

    bool HandleFinger(const FingerRef& finger) override;
    void CancelFinger() override;
    bool HandleKey(const KeystrokeRef& keystroke) override;
    int GetKeyListenerPriority() override { return 10; }
    void RegisterInput() override;
    void UnregisterInput() override;
    void OnParentCanvasChanged(class OrvelCanvas* canvas) override;

protected:
    std::shared_ptr<OrvelStyleData> GetStyleData() override;
    void ApplyStyleImpl() override;
    virtual void PlayClickFX();
    virtual void PlayDisabledClickFX() {}

private:
    Task FollowFingerCR(FingerRef finger);

    std::string _clickSFX;
    Weak<OrvelLabel> _label;
    bool _animated = true, _takesEveryTouch = false;
    double _restsUntil = 0; // seconds that were seen
    KeyCode _clickTriggerKey = KeyCode::None;
    TaskHandle _followFinger;
    Weak<class OrvelCanvas> _registeredCanvas; // whose input handler knows the key
    Tween _berp;
};

}
