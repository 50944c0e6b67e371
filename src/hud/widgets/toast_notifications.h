// Short notices that slide in from the upper edge of the screen, one at a time, without interrupting play. They wait
// while a menu is open.
#pragma once

#include "ui/orvel_button.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_pivot.h"

#include <deque>

namespace tidewake {

class GameMenuContext;

// A notice on a strip at the top of the screen, in front of the HUD. The widget gets each touch before the HUD does,
// but handles only touches on the strip.
class ToastNotificationWidget : public OrvelWidget, public ITouchListener {
public:
    static ToastNotificationWidget& Create(std::string title, std::string description, const std::string& iconName);
    static float ToastHeight();    // layout units
    OrvelPivot* Pivot = nullptr;   // moves the strip
    OrvelButton* Button = nullptr; // covers the whole strip

    void ListenTo(GameMenuContext& context);
    void SlideTo(float shown); // 0: hidden above the screen, 1: fully visible
    bool HandleFinger(const FingerRef& finger) override;
    bool HandleScroll(const FingerRef&) override { return false; }
    int GetTouchListenerPriority() override { return 11; } // higher than that of screens, which is 10

protected:
    void LayoutChildsImpl() override;
    void OnDestroy() override;

private:
    GameMenuContext* _context = nullptr;
    Weak<InputHandler> _input;
    float _shown = 0;
};

class ToastNotificationController : public Component {
public:
    ToastNotificationController& Setup(GameMenuContext& context, OrvelWidget& toastParent);
    void MaybeShowToast(ToastNotificationWidget& widget); // shows the toast after all earlier ones
    void Clear();                                         // removes the visible toast and all waiting toasts

protected:
    void OnDestroy() override;

private:
    void HideToast(); // removes the toast that was touched; the next one follows
    Task ShowToastCR();

    GameMenuContext* _context = nullptr;
    OrvelWidget* _toastParent = nullptr;
    std::deque<Weak<ToastNotificationWidget>> _toastWidgets; // in the order in which they are shown
    TaskHandle _showing;
};

}
