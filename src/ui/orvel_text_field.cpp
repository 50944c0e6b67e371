#include "ui/orvel_text_field.h"

#include "ui/orvel_button.h"
#include "ui/orvel_canvas.h"

namespace tidewake {

OrvelTextField& OrvelTextField::Create(std::string defaultText) {
    return Create(OrvelSettings::DefaultStyle(), std::move(defaultText));
}
OrvelTextField& OrvelTextField::Create(StyleRef style, std::string defaultText) {
    return OrvelUtil::Create<OrvelTextField>(std::move(style)).Setup(std::move(defaultText));
}

OrvelTextField& OrvelTextField::Setup(std::string defaultText) {
    _defaultText = _currentText = std::move(defaultText);
    _label = &Add(OrvelLabel::Create(Typed{_defaultText}));
    _label->TextRendererCreatedEvent.Join(*this, &OrvelTextField::OnTextRendererCreated);
    return *this;
}

OrvelTextField& OrvelTextField::SetMaxChars(int max) {
    _maxChars = max;
    return *this;
}
OrvelTextField& OrvelTextField::KeepEnabledAfterSubmit() {
    _disableOnSubmit = false;
    return *this;
}
OrvelTextField& OrvelTextField::ForceLowercase() {
    _forceLowercase = true;
    return *this;
}
OrvelTextField& OrvelTextField::SetPasswordMode() {
    _isPasswordMode = true;
    return *this;
}
OrvelTextField& OrvelTextField::UseEmailKeyboard() {
    _keyboardType = ScreenKeyboard::Kind::EmailAddress;
    return *this;
}
OrvelTextField& OrvelTextField::SetFinder(std::function<std::string(const std::string&)> find) {
    _find = std::move(find);
    return *this;
}

OrvelTextField& OrvelTextField::SubmitWith(OrvelButton& button) {
    button.SetClickTriggerKey(KeyCode::Return);
    // While the player types, the field takes every key, so it must click the button itself.
    OnTextInputSubmit.Join(button, [&button](const std::string&) { button.Click(); });
    return *this;
}

void OrvelTextField::SetText(std::string text) {
    _isSuggestion = false;
    if (_forceLowercase) text = ToLower(text);
    _currentText = std::move(text);
    _label->SetText(Typed{_isPasswordMode ? std::string(size_t(Utf16Length(_currentText)), '*') : _currentText});
    if (!_isPasswordMode) _currentText = _label->GetText(); // the label has removed characters that the font lacks
}

void OrvelTextField::Suggest(std::string text) {
    SetText(_defaultText = std::move(text));
    _suggests = _isSuggestion = true;
}

void OrvelTextField::ClearText() {
    SetText("");
    _currentText.clear();
}

void OrvelTextField::OnTextRendererCreated() {
    if (!_isPasswordMode) _currentText = _label->GetText();
}

void OrvelTextField::EnableInput() {
    if (_hasFocus || !IsInteractable()) return;
    _hasFocus = true;
    _typedFrame = Scene().Time().Frame; // ignore the key that opened the field
    if (ScreenKeyboard* keyboard = ScreenKeyboard::Device) {
        keyboard->Open(_currentText, _keyboardType, _isPasswordMode);
        _keyboardOpen = true;
    }
    if (!_flash) Start(_flash, FlashCR());
    RegisterInput();
}

void OrvelTextField::DisableInput() {
    if (!_hasFocus) return;
    _hasFocus = false;
    CloseKeyboard();
    _flash.Stop();
    if (_cursor.Live()) _cursor->SetVisible(false);
    UnregisterInput();
    if (_currentText.empty()) _suggests ? Suggest(_defaultText) : SetText(_defaultText);
}

void OrvelTextField::CloseKeyboard() {
    if (std::exchange(_keyboardOpen, false)) ScreenKeyboard::Device->Close();
}

void OrvelTextField::Submit(bool ends) {
    if (ends) DisableInput();
    std::string text = _currentText; // an event handler may clear the field
    OnTextInputSubmit.Raise(text);
}

bool OrvelTextField::HandleFinger(const FingerRef&) {
    if (Canvas()) Canvas()->SetWidgetFocus(this);
    if (!ScreenKeyboard::Device || !ScreenKeyboard::Device->IsVisible()) EnableInput();
    return true;
}

// Returns the part of the text that the field accepts. Everything that the player enters is filtered here, whether
// typed or pasted, and on any keyboard.
std::string OrvelTextField::Allowed(const std::string& text) const {
    std::string line = OneLine(_find ? _find(text) : text, _maxChars);
    return _isPasswordMode ? line : _label->RemoveUnsupportedCharacters(line);
}

void OrvelTextField::MirrorKeyboard() {
    ScreenKeyboard& keyboard = *ScreenKeyboard::Device;
    if (keyboard.Text() != _currentText) {
        Enter(keyboard.Text());
        if (keyboard.Text() != _currentText) keyboard.SetText(_currentText);
    }
    if (keyboard.GetStatus() == ScreenKeyboard::Status::Canceled) {
        DisableInput();
        OnTextInputCancelled.Raise();
    } else if (keyboard.GetStatus() == ScreenKeyboard::Status::Done) {
        Submit(true);
    }
}

void OrvelTextField::OnUpdate() {
    if (!_hasFocus) return;
    if (_keyboardOpen)
        MirrorKeyboard();
    else if (_registeredCanvas && _registeredCanvas->Input()->HasKeys())
        TakeTyped(); // a held key repeats its character, but HandleKey isn't called again
    PlaceCursor();
}

bool OrvelTextField::HandleKey(const KeystrokeRef& keystroke) {
    if (!_hasFocus) return false;
    TakeTyped(); // first add what was typed before this key
    if (keystroke->Code == KeyCode::Backspace) {
        Start(EraseCR());
    } else if (keystroke->Code == KeyCode::Escape) {
        DisableInput();
        OnTextInputCancelled.Raise();
    } else if (keystroke->Code == KeyCode::Return) {
        Submit(_disableOnSubmit);
    } else if (keystroke->Code == KeyCode::V && DeviceInput::IsCommand(KeyCode::V)) {
        Append(DeviceInput::Clipboard());
    }
    return true;
}

// Adds the text that was typed in this frame. Does nothing if called again in the same frame.
void OrvelTextField::TakeTyped() {
    uint64_t frame = Scene().Time().Frame;
    if (std::exchange(_typedFrame, frame) != frame) Append(DeviceInput::TypedText());
}

void OrvelTextField::Append(const std::string& text) {
    if (!text.empty()) Enter(_currentText + text);
}

// Sets the text after a change by the player. If the old text was a suggestion, typing replaces all of it, and erasing
// one character erases all of it.
void OrvelTextField::Enter(std::string text) {
    if (_isSuggestion && text.starts_with(_currentText))
        text.erase(0, _currentText.size());
    else if (_isSuggestion && _currentText.starts_with(text))
        text.clear();
    SetText(Allowed(text));
}

void OrvelTextField::EraseLast() {
    if (_isSuggestion) ClearText();
    if (_currentText.empty()) return;
    size_t end = _currentText.size() - 1;
    while (end > 0 && (uint8_t(_currentText[end]) & 0xC0) == 0x80) --end; // erase a whole UTF-8 character
    SetText(_currentText.substr(0, end));
}

Task OrvelTextField::EraseCR() {
    EraseLast();
    for (float pause = 0.3f; !_currentText.empty(); pause = 0.05f) {
        std::string left = _currentText;
        co_await RealSeconds(pause);
        if (!_hasFocus || !DeviceInput::IsHeld(KeyCode::Backspace) || _currentText != left) break;
        EraseLast();
    }
}

Task OrvelTextField::FlashCR() {
    for (bool shown = true;; shown = !shown) {
        if (_cursor.Live()) _cursor->SetVisible(shown);
        co_await RealSeconds(0.25f);
    }
}

void OrvelTextField::PlaceCursor() {
    OrvelTextRenderer* renderer = _label->GetTextRenderer();
    if (!_pivotCursor || !renderer) return;
    const TextMesh& text = renderer->GetTextMesh();
    _pivotCursor->SetOffset({text.End() + Vec2{0.2f, 0}, -1});
    float scale = text.FittedSize() / text.Settings().MaxSize; // makes the cursor as high as the letters
    _pivotCursor->SetScale({scale, scale, 1});
}

std::shared_ptr<OrvelStyleData> OrvelTextField::GetStyleData() {
    auto data = OrvelWidget::GetStyleData();
    if (data->TextFieldBackgroundRendererDescriptor)
        data->BackgroundRendererDescriptor = data->TextFieldBackgroundRendererDescriptor;
    return data;
}

void OrvelTextField::ApplyStyleImpl() {
    OrvelWidget::ApplyStyleImpl();
    const auto& data = CurrentStyleData();
    if (!data || !Canvas()) return;
    if (data->TextFieldLabelStyle) _label->SetStyle(data->TextFieldLabelStyle);
    if (!data->CursorRendererDescriptor) return;
    if (!_pivotCursor) _pivotCursor = &_label->Add(OrvelPivot::Create());
    if (_cursor.Live()) _cursor->OrvelWidget::Destroy();
    _cursor = _pivotCursor->Add(
        OrvelIcon::Create(data->CursorRendererDescriptor->CreateRendererInstance(Canvas()->MaterialCache())));
    _cursor->SetMargin(Fixed(0), Fluid(0.15f)).SetVisible(_hasFocus);
}

void OrvelTextField::OnWidgetStateChanged(WidgetStateType type, bool value) {
    if (type == WidgetStateType::Interactable && !value) DisableInput();
}

void OrvelTextField::OnFocusChanged(OrvelWidget*, OrvelWidget* newFocus) {
    if (newFocus != this) DisableInput();
}

void OrvelTextField::RegisterInput() {
    if (_registeredCanvas && _registeredCanvas != _canvas) UnregisterInput();
    if (_registeredCanvas || !Canvas() || !Canvas()->Input()) return;
    Canvas()->Input()->RegisterKeyListener(*this);
    Canvas()->Events.WidgetFocusChangedEvent.Join(*this, &OrvelTextField::OnFocusChanged);
    _registeredCanvas = _canvas;
}

void OrvelTextField::UnregisterInput() {
    if (!_registeredCanvas) return;
    if (_registeredCanvas->Input()) _registeredCanvas->Input()->UnregisterKeyListener(*this);
    _registeredCanvas->Events.WidgetFocusChangedEvent.Leave(*this, &OrvelTextField::OnFocusChanged);
    _registeredCanvas = nullptr;
}

void OrvelTextField::OnDestroy() {
    CloseKeyboard();
    OrvelWidget::OnDestroy();
}

}
