// The simple popups of the game: one button, two buttons, just a text, and a wait screen that blocks all touches.
// Callers of Create have to push the popup on its canvas and close it; Show does both.
#pragma once

#include "hud/widgets/widget_popup.h"
#include "ui/orvel_view.h"

namespace tidewake {

class PopupView : public OrvelView {
public:
    WidgetPopup& Popup() const { return *_popup; }
    void SetMessageText(std::string text, std::vector<TextArg> args = {});

protected:
    void SetupPopup(OrvelCanvas& canvas, std::string title, std::string message);

private:
    WidgetPopup* _popup = nullptr;
    OrvelLabel* _messageLabel = nullptr;
};

// Can only be closed with its button.
class AlertPopup : public PopupView {
public:
    static AlertPopup& Create(OrvelCanvas& canvas, std::string title, std::string message, std::string buttonLabel,
                              std::function<void()> onConfirm);
    static void Show(OrvelCanvas& canvas, std::string title, std::string message, std::string buttonLabel);
};

class ConfirmationPopup : public PopupView {
public:
    static ConfirmationPopup& Create(OrvelCanvas& canvas, std::string title, std::string message,
                                     std::string buttonNegativeLabel, std::function<void()> negativeAction,
                                     std::string buttonPositiveLabel, std::function<void()> positiveAction);
    // Each button closes the popup before it runs its action. Callers can add a close button, with an action that
    // closes the popup.
    static ConfirmationPopup& Show(OrvelCanvas& canvas, std::string title, std::string message,
                                   std::string buttonNegativeLabel, std::function<void()> negativeAction,
                                   std::string buttonPositiveLabel, std::function<void()> positiveAction);
};

// Can be closed with its close button, the back key or a touch outside.
class MessagePopup : public PopupView {
public:
    static MessagePopup& Create(OrvelCanvas& canvas, std::string title, std::string message,
                                std::function<void()> onDismiss = {});
    static void Show(OrvelCanvas& canvas, std::string title, std::string message, std::vector<TextArg> args = {});
};

class BlockingView : public OrvelView {
public:
    static BlockingView& Create(OrvelCanvas& canvas, std::string message);
    bool HandleFinger(const FingerRef&) override { return true; } // blocks all touches behind it
};

}
