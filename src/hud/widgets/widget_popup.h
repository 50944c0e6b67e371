// The frame of every popup: dims what is behind it and centres a window with a title plate, content, buttons and, if
// wanted, a way to close it.
#pragma once

#include "engine/motion/tween.h"
#include "hud/widgets/widget_horizontal_spacer.h"
#include "ui/orvel_button.h"

namespace tidewake {

class OrvelView;

class WidgetPopup : public OrvelWidget {
public:
    // Heights of the window, in layout units. It never takes more than 85 % of the screen's height.
    static constexpr float POPUP_SIZE_SMALL = 24, POPUP_SIZE_MEDIUMSMALL = 30, POPUP_SIZE_MEDIUM = 36,
                           POPUP_SIZE_MEDIUMBIG = 43, POPUP_SIZE_BIG = 50;

    // If the title is empty, there is no title plate. Widgets added to the popup become part of its content, and each
    // of them fills the content's whole area.
    static WidgetPopup& Create(OrvelCanvas& canvas, std::string title, float popupSize);
    // Adds a popup to this view. Its close button, the back key and a touch outside close the view.
    static WidgetPopup& CreateClosable(OrvelView& view, std::string title, float popupSize);
    void AddToRoot(OrvelWidget& widget) { OrvelWidget::AddChild(widget); } // adds the widget outside the window

    OrvelButton& AddButton(std::string label, std::function<void()> onClick,
                           StyleRef style = OrvelSettings::ButtonStyle());
    void AddCloseButton(std::function<void()> onClick); // the Escape key clicks the button, too
    void AddOutsideAction(std::function<void()> onOutsideClick) { _onOutsideClicked = std::move(onOutsideClick); }
    void SetTitle(std::string title, std::vector<TextArg> args = {});
    void SetTitleGradientColor(OrvelGradient gradient) { _title->SetGradientColor(gradient); }
    void SetContentStyle(StyleRef style) { _paddedContent->SetStyle(std::move(style)); }
    // Moves the window up, for example away from an on-screen keyboard, or down if negative.
    void SetVerticalOffset(float verticalOffset);

    static const StyleRef& PopupContentStyle(); // only padding and margin, without a background
    static const StyleRef& ContentStyle();      // for the text of messages

    bool HandleFinger(const FingerRef& finger) override;

protected:
    void AddChild(OrvelWidget& child) override;
    void LayoutImpl(Rect zone) override;
    void OnStart() override;

private:
    OrvelWidget& CreateTitleRow(std::string title);

    WidgetHorizontalSpacer* _baseVerticalLayout = nullptr;
    OrvelWidget* _frameLayout = nullptr; // the window
    OrvelWidget *_paddedContent = nullptr, *_content = nullptr, *_buttonLayout = nullptr;
    OrvelWidget *_titleFrame = nullptr, *_spacerClose = nullptr;
    OrvelLabel* _title = nullptr;
    Weak<OrvelButton> _buttonClose;
    Weak<OrvelWidget> _offsetSpacer;
    Tween _opening;
    std::function<void()> _onOutsideClicked;
    float _defaultPopupSizeHeight = 0;
};

}
