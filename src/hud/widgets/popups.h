// The plain messages of the game: one button, two buttons, just a text to close, and a wait that covers everything.
// Whoever makes one pushes it on its canvas and closes it there.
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

// The button is the only way out.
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
    // Either button closes it first. Its cross, when it is to have one, does what the caller says.
    static ConfirmationPopup& Show(OrvelCanvas& canvas, std::string title, std::string message,
                                   std::string buttonNegativeLabel, std::function<void()> negativeAction,
                                   std::string buttonPositiveLabel, std::function<void()> positiveAction);
};

// Closed by its button, the back key or a touch beside it.
class MessagePopup : public PopupView {
public:
    static MessagePopup& Create(OrvelCanvas& canvas, std::string title, std::string message,
                                std::function<void()> onDismiss = {});
    static void Show(OrvelCanvas& canvas, std::string title, std::string message, std::vector<TextArg> args = {});
};

class BlockingView : public OrvelView {
public:
    static BlockingView& Create(OrvelCanvas& canvas, std::string message);
    bool HandleFinger(const FingerRef&) override { return true; } // nothing behind it may be touched
};

}
