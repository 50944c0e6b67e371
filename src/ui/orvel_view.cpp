#include "ui/orvel_view.h"

#include "common/device_util.h"
#include "engine/render/screen.h"
#include "ui/orvel_settings.h"

namespace tidewake {

OrvelView& OrvelView::Setup(class OrvelCanvas& canvas) {
    OnParentCanvasChanged(&canvas);
    Object().SetParent(canvas.Object());
    Object().SetPosition({});
    Object().SetLayer(int(canvas.DefaultLayer));
    SetZOffset(0);
    return *this;
}

bool OrvelView::HandleFinger(const FingerRef& finger) { return _hasFocus && OrvelWidget::HandleFinger(finger); }
bool OrvelView::HandleScroll(const FingerRef& finger) { return _hasFocus && OrvelWidget::HandleScroll(finger); }

void OrvelView::RegisterInput() {
    if (Canvas() && Canvas()->Input()) Canvas()->Input()->RegisterTouchListener(*this);
}

void OrvelView::UnregisterInput() {
    // Unlike Canvas(), _canvas can still be read while the canvas is being destroyed.
    if (_canvas && _canvas->Input()) _canvas->Input()->UnregisterTouchListener(*this);
    CancelFinger();
}

void OrvelView::Init() {
    if (!Parent()) Layout(ViewRect());
}

Rect OrvelView::ViewRect() {
    if (Parent() || !Canvas()) return Zone();
    if (_useNotchPadding && DeviceUtil::HasNotch()) {
        bool portrait = Screen::Width < Screen::Height;
        auto notch = [](bool there) { return there ? Fixed(OrvelSettings::PhoneTopNotchSize) : OrvelSize::Default(); };
        SetPadding(OrvelSpacingInfo(notch(portrait), Fixed(OrvelSettings::PhoneBottomNotchSize), notch(!portrait),
                                    notch(!portrait)));
    }
    float w = Canvas()->Camera().ScreenWidth(), h = Canvas()->Camera().ScreenHeight();
    return {-w / 2 * HFill(), -h / 2 * VFill(), w * HFill(), h * VFill()};
}

void OrvelView::OnFocus() {
    _hasFocus = true;
    if (!Canvas()) return;
    if (!Parent() && Canvas()->Input()) RegisterInputRecursive();
    Canvas()->Events.ViewFocusedEvent.Raise(*this);
}

void OrvelView::OnBlur() {
    _hasFocus = false;
    if (!Canvas()) return;
    if (!Parent() && Canvas()->Input()) UnregisterInputRecursive();
    Canvas()->Events.ViewBlurredEvent.Raise(*this);
}

void OrvelView::OnDestroy() {
    if (Canvas()) Canvas()->Close(*this);
    OrvelWidget::OnDestroy();
}

void OrvelView::OnPush() {
    SetVisible(true);
    if (Canvas()) Canvas()->Events.ViewPushedEvent.Raise(*this);
}

void OrvelView::OnPop() {
    SetVisible(false);
    if (Canvas()) Canvas()->Events.ViewPoppedEvent.Raise(*this);
}

void OrvelStack::Push(OrvelView& view) {
    OrvelView* below = Peek();
    if (below) below->OnBlur();
    view.SetZOffset(below ? below->GetZOffset() - STACK_Z_OFFSET : 0);
    _stack.push_back(&view);
    view.OnPush();
    view.OnFocus();
}

void OrvelStack::Pop() {
    if (_stack.empty()) return;
    OrvelView& view = *_stack.back();
    _stack.pop_back();
    view.OnBlur();
    view.OnPop();
    if (OrvelView* next = Peek()) next->OnFocus();
    view.Destroy();
}

void OrvelStack::Close(OrvelView& view) {
    if (Peek() == &view) return Pop();
    auto place = std::find(_stack.begin(), _stack.end(), &view);
    if (place == _stack.end()) return;
    _stack.erase(place);
    view.OnPop();
    view.Destroy();
}

}
