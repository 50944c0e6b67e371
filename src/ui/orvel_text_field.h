// A field for one line of text, typed on a screen keyboard or a real one.
#pragma once

#include "engine/device/screen_keyboard.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_label.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_pivot.h"

namespace tidewake {

class OrvelTextField : public OrvelWidget, public IKeyListener {
public:
    static OrvelTextField& Create(std::string defaultText);
    static OrvelTextField& Create(StyleRef style, std::string defaultText);
    // The default text is shown at first, and again if the player leaves the field empty.
    OrvelTextField& Setup(std::string defaultText);

    OrvelTextField& SetMaxChars(int max);
    OrvelTextField& KeepEnabledAfterSubmit();
    OrvelTextField& ForceLowercase();
    OrvelTextField& SetPasswordMode(); // shows a * for each character
    OrvelTextField& UseEmailKeyboard();
    // Sets a function that finds the relevant part of an entered text, such as the code in a pasted invitation, before
    // the text is cut to the maximum length.
    OrvelTextField& SetFinder(std::function<std::string(const std::string&)> find);
    OrvelTextField& SubmitWith(class OrvelButton& button); // the Return key clicks the button, even if nobody is typing

    const std::string& GetText() const { return _currentText; }
    void SetText(std::string text);
    void Suggest(std::string text); // typing replaces this text; it comes back if the field is left empty
    void ClearText();
    void ShowKeyboard() { EnableInput(); }
    void CloseKeyboard();
    bool IsEditing() const { return _hasFocus; }
    OrvelLabel& Label() const { return *_label; }

    Event<const std::string&> OnTextInputSubmit;
    Event<> OnTextInputCancelled;

    bool HandleFinger(const FingerRef& finger) override;
    bool HandleKey(const KeystrokeRef& keystroke) override;
    int GetKeyListenerPriority() override { return 10; }
    void RegisterInput() override;
    void UnregisterInput() override;

protected:
    void OnUpdate() override;
    void OnDestroy() override;
    std::shared_ptr<OrvelStyleData> GetStyleData() override;
    void ApplyStyleImpl() override;
    void OnWidgetStateChanged(WidgetStateType type, bool value) override;

private:
    void EnableInput();
    void DisableInput();
    void Submit(bool ends);
    void MirrorKeyboard();
    void EraseLast();
    void PlaceCursor();
    void OnFocusChanged(OrvelWidget* oldFocus, OrvelWidget* newFocus);
    void OnTextRendererCreated();
    void TakeTyped();
    void Append(const std::string& text);
    void Enter(std::string text);
    std::string Allowed(const std::string& text) const;
    Task EraseCR();
    Task FlashCR();

    OrvelLabel* _label = nullptr;
    std::string _defaultText, _currentText;
    int _maxChars = 18; // UTF-16 units
    bool _disableOnSubmit = true, _forceLowercase = false, _isPasswordMode = false, _hasFocus = false;
    bool _suggests = false;     // true after Suggest(): the default text is a suggestion, which typing replaces
    bool _isSuggestion = false; // the current text is a suggestion that the player hasn't changed
    std::function<std::string(const std::string&)> _find;
    ScreenKeyboard::Kind _keyboardType = ScreenKeyboard::Kind::Default;
    bool _keyboardOpen = false;
    OrvelPivot* _pivotCursor = nullptr; // carries the cursor
    Weak<OrvelIcon> _cursor;
    Weak<class OrvelCanvas> _registeredCanvas;
    uint64_t _typedFrame = 0; // the last frame whose typed text was added
    TaskHandle _flash;
};

}
