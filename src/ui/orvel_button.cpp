#include "ui/orvel_button.h"

#include "ui/orvel_clicks.h"
#include "ui/orvel_view.h"

namespace tidewake {

OrvelButton& OrvelButton::Create(StyleRef style) { return OrvelUtil::Create<OrvelButton>(std::move(style)); }
OrvelButton& OrvelButton::Create(std::string label, std::vector<TextArg> args) {
    return Create(OrvelSettings::ButtonStyle(), std::move(label), std::move(args));
}
OrvelButton& OrvelButton::Create(StyleRef style, std::string label, std::vector<TextArg> args) {
    return Create(std::move(style)).SetText(std::move(label), std::move(args));
}

OrvelButton& OrvelButton::AddCallback(std::function<void()> callback) {
    OnButtonClicked.Join(*this, std::move(callback));
    return *this;
}

OrvelButton& OrvelButton::SetText(std::string text, std::vector<TextArg> args) {
    if (OrvelLabel* label = Label())
        label->SetText(std::move(text), std::move(args));
    else
        _label = Add(OrvelLabel::Create(std::move(text), std::move(args)));
    return *this;
}

std::string OrvelButton::ShownText() const {
    OrvelTextRenderer* text = Label() ? Label()->GetTextRenderer() : nullptr;
    return text ? text->GetTextMesh().Text() : "";
}

OrvelButton& OrvelButton::SetAnimated(bool animated) {
    _animated = animated;
    return *this;
}

OrvelButton& OrvelButton::SetClickSFX(std::string clip) {
    _clickSFX = std::move(clip);
    return *this;
}

OrvelButton& OrvelButton::SetClickTriggerKey(KeyCode key) {
    if (key == _clickTriggerKey) return *this;
    UnregisterInput();
    _clickTriggerKey = key;
    RegisterInput();
    return *this;
}

OrvelButton& OrvelButton::IgnoreTouches(float seconds) {
    _ignoresTouchesUntil = Scene().Time().Seen + double(seconds);
    return *this;
}

OrvelButton& OrvelButton::TakeEveryTouch() {
    _takesEveryTouch = true;
    return *this;
}

// If the button is enabled but not interactable, a click only notifies the canvas, so that the menus play a sound.
void OrvelButton::Click() {
    if (!IsEnabled()) return;
    if (Canvas()) Canvas()->Events.ButtonClickedEvent.Raise(*this);
    if (!IsInteractable()) return;
    PlayClickFX();
    OnButtonClicked.Raise();
}

void OrvelButton::PlayClickFX() {
    if (_animated) Berp(1.2f, 1, 0.25f);
}

void OrvelButton::Berp(float from, float to, float time) {
    if (!CanBerp) return;
    _berp.Complete();
    _berp = Tweens::Between(*this, time, from, to, [this](float scale) { Object().SetScale(scale); })
                .Ease(Ease::Berp)
                .RealTime();
}

bool OrvelButton::HandleFinger(const FingerRef& finger) {
    if (!_takesEveryTouch && !OrvelClicks::Of(Scene()).IsMeantFor(*this, finger->Touch)) return true;
    // The button has only just appeared, so the touch is meant for what the player saw there before.
    if (Scene().Time().Seen < _ignoresTouchesUntil) return false;
    if (Canvas()) Canvas()->SetWidgetFocus(this);
    if (!IsEnabled() || finger->Touch.fingerId != 0 || finger->Touch.Button != MouseButton::Left) {
        PlayDisabledClickFX();
        return false;
    }
    if (!_followFinger) Start(_followFinger, FollowFingerCR(finger));
    return true;
}

Task OrvelButton::FollowFingerCR(FingerRef finger) {
    // Resets the pressed state when this task ends, even if it is stopped.
    struct Release {
        OrvelButton& Button;
        ~Release() {
            if (!Button.IsDestroyed()) Button.SetPressed(false);
        }
    } release{*this};
    if (IsInteractable()) SetPressed(true);
    std::string seen = ShownText(); // if the text, such as a price, changes under the finger, the click doesn't count
    bool isClick = true;
    while (Canvas() && (isClick = TouchIsInZone(finger->Touch)) && !finger->IsFinished()) co_await NextFrame();
    co_await EndOfFrame();
    _followFinger = {};
    if (!isClick || finger->Touch.phase == TouchPhase::Canceled || !Canvas()) co_return;
    if (Label()) Label()->ForceUpdateVisual(); // the label's text may have changed in this frame
    if (seen != ShownText()) co_return;
    OrvelClicks::Of(Scene()).Remember(finger->Touch.position, this);
    Click();
}

void OrvelButton::CancelFinger() {
    _followFinger.Stop();
    OrvelWidget::CancelFinger();
}

bool OrvelButton::HandleKey(const KeystrokeRef& keystroke) {
    if (keystroke->Code != _clickTriggerKey) return false;
    OrvelWidget* root = this;
    while (root->Parent()) root = root->Parent();
    auto* view = dynamic_cast<OrvelView*>(root);
    if (view && !view->HasFocus()) return false; // another view is on top
    Click();
    return true;
}

void OrvelButton::RegisterInput() {
    if (_registeredCanvas && _registeredCanvas != _canvas) UnregisterInput();
    if (!_registeredCanvas && Canvas() && Canvas()->Input() && _clickTriggerKey != KeyCode::None) {
        Canvas()->Input()->RegisterListenerToKey(*this, _clickTriggerKey);
        _registeredCanvas = _canvas;
    }
}

void OrvelButton::UnregisterInput() {
    if (_registeredCanvas && _registeredCanvas->Input())
        _registeredCanvas->Input()->UnregisterListenerFromKey(*this, _clickTriggerKey);
    _registeredCanvas = nullptr;
}

void OrvelButton::OnParentCanvasChanged(class OrvelCanvas* canvas) {
    OrvelWidget::OnParentCanvasChanged(canvas);
    RegisterInput();
}

std::shared_ptr<OrvelStyleData> OrvelButton::GetStyleData() {
    auto data = OrvelWidget::GetStyleData();
    data->BackgroundRendererDescriptor = data->ButtonBackgroundRendererDescriptor;
    if (IsPressed() && data->PressedBackgroundRendererDescriptor)
        data->BackgroundRendererDescriptor = data->PressedBackgroundRendererDescriptor;
    if (!IsInteractable() && data->DisabledBackgroundRendererDescriptor)
        data->BackgroundRendererDescriptor = data->DisabledBackgroundRendererDescriptor;
    return data;
}

// Refresh the label even if the style has no ButtonLabelStyle, because the text of a disabled button turns grey.
void OrvelButton::ApplyStyleImpl() {
    OrvelWidget::ApplyStyleImpl();
    OrvelLabel* label = Label();
    if (!label || !CurrentStyleData()) return;
    if (CurrentStyleData()->ButtonLabelStyle) label->SetStyle(CurrentStyleData()->ButtonLabelStyle);
    label->SetStyleDirty();
}

}
