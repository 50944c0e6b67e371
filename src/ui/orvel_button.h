// A button. It is clicked if a touch begins on it and ends without having left it.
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
    std::string ShownText() const; // the label's text as it is displayed
    OrvelButton& SetAnimated(bool animated);
    OrvelButton& SetClickSFX(std::string clip);
    const std::string& ClickSFX() const { return _clickSFX; } // if empty, the menus play their default sound
    OrvelButton& SetClickTriggerKey(KeyCode key);
    OrvelButton& SetClickTriggerOnEscape() { return SetClickTriggerKey(KeyCode::Escape); }
    OrvelButton& RemoveClickTrigger() { return SetClickTriggerKey(KeyCode::None); }
    // Ignores touches for this long. For buttons that appear by themselves, so that the player doesn't press them by
    // accident.
    OrvelButton& IgnoreTouches(float seconds = 0.5f);
    // Turns off the protection against double taps (OrvelClicks) for this button. For buttons that cost nothing, where
    // an accidental click does no harm.
    OrvelButton& TakeEveryTouch();

    void Click();
    void OnKey() { Click(); }
    void Trigger() { OnButtonClicked.Raise(); } // runs the callbacks without sound, animation or checks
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
    double _ignoresTouchesUntil = 0; // a time on the clock FrameTime::Seen, in seconds
    KeyCode _clickTriggerKey = KeyCode::None;
    TaskHandle _followFinger;
    Weak<class OrvelCanvas> _registeredCanvas; // the canvas where the trigger key is registered
    Tween _berp;
};

}
