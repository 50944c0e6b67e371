#include "hud/widgets/widget_popup.h"

#include "common/device_util.h"
#include "engine/log.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "ui/orvel_canvas.h"
#include "ui/orvel_clicks.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_view.h"

namespace tidewake {

namespace {

using State = OrvelWidgetState;
constexpr float TopBarHeight = 4.5f, MaxScreenFillV = 0.85f, MaxHorizontalSize = 40, BUTTON_GAP = 0.6f;

const StyleRef PopupBaseStyle = MenuStyles::Backdrop(OrvelSettings::SemiTransparent);
const StyleRef PopupBackgroundStyle =
    MenuStyles::Box({.Background = Slice9("Slice9/Slice9WindowFramePrefab"), .Margin = {Fixed(1), Fixed(0)}});
const StyleRef PopupBackgroundPaddingStyle = MenuStyles::Box({.Padding = OrvelSpacingInfo(Fixed(0.75f))});
const StyleRef PopupContentBackgroundStyle =
    OrvelStyle::On(WidgetPopup::PopupContentStyle(), [](OrvelStyleData& data, const State&) {
        data.BackgroundRendererDescriptor = Slice9("Slice9/Slice9WindowContentHolePrefab");
        data.Padding = OrvelSpacingInfo(Fixed(0.75f));
    });
const StyleRef ShortPageStyle = OrvelStyle::On(PopupContentBackgroundStyle, [](OrvelStyleData& data, const State&) {
    data.BackgroundRendererDescriptor = Slice9(MenuStyles::ShortPage);
});
const StyleRef PopupContentPaddingStyle = MenuStyles::Box({.Padding = {Fixed(1.5f), Fixed(0), Fixed(0), Fixed(0)}});
const StyleRef PopupTitleFrameStyle = MenuStyles::Box({.Background = Slice9("Slice9/Slice9WindowFrameTitlePrefab")});
const StyleRef PopupCloseWidgetStyle =
    OrvelStyle::On(OrvelSettings::TransparentStyle(), [](OrvelStyleData& data, const State&) {
        data.Padding = OrvelSpacingInfo(Fixed(0.5f), Fixed(1), Fixed(1), Fixed(0));
    });

}

const StyleRef& WidgetPopup::PopupContentStyle() {
    static const StyleRef style = MenuStyles::Box(
        {.Padding = {Fixed(0.75f), Fixed(0.5f), Fixed(0.5f), Fixed(0.5f)}, .Margin = OrvelSpacingInfo(Fixed(0.4f))});
    return style;
}

const StyleRef& WidgetPopup::ContentStyle() {
    static const StyleRef style =
        MenuStyles::Text({.Font = OrvelSettings::FontMediumParagraph, .Color = OrvelSettings::ParagraphColor});
    return style;
}

WidgetPopup& WidgetPopup::Create(OrvelCanvas& canvas, std::string title, float popupSize) {
    auto& popup = OrvelUtil::Create<WidgetPopup>(PopupBaseStyle);
    popup._defaultPopupSizeHeight = popupSize;
    auto& column = WidgetHorizontalSpacer::Create(OrvelSettings::DefaultStyle(), MaxHorizontalSize);
    popup.AddToRoot(column);
    popup._baseVerticalLayout = &column;
    column.Add(OrvelSpacer::Create());
    OrvelSpacer& frame = column.Add(OrvelSpacer::Create(PopupBackgroundStyle, Fixed(popupSize)));
    column.Add(OrvelSpacer::Create());
    popup._frameLayout = &frame;

    auto vertical = [](StyleRef style) -> OrvelLayout& {
        return OrvelLayout::Create(std::move(style), OrvelDirection::Vertical);
    };
    OrvelLayout& body = frame.Add(vertical(PopupBackgroundPaddingStyle));
    OrvelLayout& padded = body.Add(vertical(popupSize < POPUP_SIZE_BIG ? ShortPageStyle : PopupContentBackgroundStyle));
    padded.Object().SetName("PaddedContent");
    popup._content = &padded.Add(OrvelSpacer::Create(PopupContentPaddingStyle));
    popup._content->Object().SetName("Content");
    popup._buttonLayout = &padded.Add(OrvelLayout::Create(OrvelDirection::Horizontal));
    popup._buttonLayout->SetSize(Fixed(0.001f));
    popup._paddedContent = &padded;

    OrvelLayout& overlay = frame.Add(vertical(OrvelSettings::DefaultStyle()));
    overlay.Add(popup.CreateTitleRow(std::move(title)));
    overlay.Add(OrvelSpacer::Create());
    return popup;
}

WidgetPopup& WidgetPopup::CreateClosable(OrvelView& view, std::string title, float popupSize) {
    auto& popup = view.Add(Create(*view.Canvas(), std::move(title), popupSize));
    auto close = [&view] { view.Canvas()->Close(view); };
    popup.AddCloseButton(close);
    popup.AddOutsideAction(close);
    return popup;
}

OrvelWidget& WidgetPopup::CreateTitleRow(std::string title) {
    OrvelLayout& row = OrvelLayout::Create(OrvelDirection::Horizontal);
    row.SetSize(Fixed(TopBarHeight)).SetMargin({Fixed(-1.8f), Fixed(1.8f), Fixed(0), Fixed(-1)});
    row.Add(OrvelSpacer::Create());
    _titleFrame = &row.Add(OrvelSpacer::Create(PopupTitleFrameStyle, Fixed(20)));
    _titleFrame->SetPadding(Fixed(1.2f), Fixed(0)); // keeps the text off the ends of the title's ribbon
    _title = &_titleFrame->Add(OrvelLabel::Create(MenuStyles::PopupTitle(), ""));
    row.Add(OrvelSpacer::Create());
    _spacerClose = &row.Add(OrvelSpacer::Create());
    SetTitle(std::move(title));
    return row;
}

void WidgetPopup::AddChild(OrvelWidget& child) { _content ? void(_content->Add(child)) : OrvelWidget::AddChild(child); }

void WidgetPopup::SetTitle(std::string title, std::vector<TextArg> args) {
    _titleFrame->SetVisible(!title.empty());
    _title->SetText(std::move(title), std::move(args));
}

OrvelButton& WidgetPopup::AddButton(std::string label, std::function<void()> onClick, StyleRef style) {
    if (_buttonLayout->GetChilds().empty())
        _buttonLayout->SetSize(Fixed(MenuConstants::ButtonHeight));
    else
        _buttonLayout->Add(OrvelSpacer::Create(Fixed(BUTTON_GAP)));
    return _buttonLayout->Add(OrvelButton::Create(std::move(style), std::move(label))).AddCallback(std::move(onClick));
}

void WidgetPopup::AddCloseButton(std::function<void()> onClick) {
    if (_buttonClose.Live()) return LogWarning("Close button already added");
    OrvelButton& button = _spacerClose->Add(OrvelButton::Create(PopupCloseWidgetStyle));
    button.SetConstraint(OrvelConstraint::Square).SetAlignment(OrvelAlign::Right);
    button.SetClickTriggerOnEscape().AddCallback(std::move(onClick));
    button.Add(OrvelIcon::Create("Icons/closeButtonPrefab")).SetAlignment(OrvelAlign::Right);
    _buttonClose = button;
}

void WidgetPopup::SetVerticalOffset(float verticalOffset) {
    if (_offsetSpacer.Live()) _offsetSpacer->Destroy();
    if (verticalOffset == 0) return;
    OrvelLayout& column = _baseVerticalLayout->Column();
    auto& childs = column.GetChilds();
    int frame = int(std::find(childs.begin(), childs.end(), _frameLayout) - childs.begin());
    _offsetSpacer =
        column.Insert(frame + (verticalOffset > 0), OrvelSpacer::Create(Fixed(2 * std::abs(verticalOffset))));
}

void WidgetPopup::LayoutImpl(Rect zone) {
    if (Canvas()) {
        const OrvelCamera& camera = Canvas()->Camera();
        float height =
            std::min(_defaultPopupSizeHeight, camera.ScreenHeight() / camera.ReferenceRatio * MaxScreenFillV);
        if (_frameLayout->Size()->Units() != height) _frameLayout->SetSize(Fixed(height));
        if (DeviceUtil::HasNotch()) { // the dimmed background extends under the notch, the window doesn't
            constexpr float NOTCH = OrvelSettings::PhoneTopNotchSize;
            bool wide = Canvas()->IsLandscape();
            auto sides = [wide](float size) {
                return wide ? OrvelSpacingInfo(Fixed(0), Fixed(0), Fixed(size), Fixed(size))
                            : OrvelSpacingInfo(Fixed(size), Fixed(0), Fixed(0), Fixed(0));
            };
            if (GetPadding().Left()->Units() != (wide ? NOTCH : 0) || GetPadding().Top()->Units() != (wide ? 0 : NOTCH))
                SetMargin(sides(-NOTCH)).SetPadding(sides(NOTCH));
        }
    }
    OrvelWidget::LayoutImpl(zone);
}

bool WidgetPopup::HandleFinger(const FingerRef& finger) {
    // End the opening animation, so that nothing moves under the finger.
    _opening.Complete();
    if (_buttonClose.Live() && _buttonClose->TouchIsInZone(finger->Touch)) { // the button is partly outside the window
        _buttonClose->HandleFinger(finger);
        return true;
    }
    if (OrvelWidget::HandleFinger(finger) || _frameLayout->TouchIsInZone(finger->Touch)) return true;
    if (_onOutsideClicked && OrvelClicks::Of(Scene()).AcceptClosingTouch(finger->Touch)) {
        OrvelCanvas* canvas = Canvas();
        auto action = _onOutsideClicked; // a copy, as the action may destroy this popup
        action();
        canvas->Events.PopupDismissEvent.Raise();
    }
    return true;
}

void WidgetPopup::OnStart() {
    _opening = Tweens::Between(*this, 0.22f, 0.85f, 1.f,
                               [this](float scale) { _frameLayout->Object().SetScale({scale, scale, 1}); })
                   .Ease(Ease::OutBack)
                   .RealTime();
    if (!_buttonClose.Live() && !_frameLayout->Object().GetBelow<OrvelButton>())
        LogWarning("Popup is not interactable. You need to specify a dismiss action or buttons.");
}

}
