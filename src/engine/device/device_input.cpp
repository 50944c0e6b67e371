#include "engine/device/device_input.h"

#include "engine/render/screen.h"

#include <bitset>
#include <deque>
#include <SDL.h>

namespace tidewake {

namespace {

constexpr size_t KEYS = size_t(KeyCode::COUNT);

// A finger on the screen. Its movement between two frames is kept here until Advance reports it.
struct Contact {
    int64_t Finger;
    DeviceTouch Touch;
    Vec2 Next;
    int ScreenHeight = Screen::Height; // when the finger last moved
    bool IsNew = true, Ends = false, Cancels = false;
};

struct Pointer {
    Vec2 Position;
    std::bitset<3> Held;
    bool HasMoved = false; // the mouse has moved since a button was pressed or released
    bool IsLost = false;   // another window took the mouse while a button was held
};

struct State {
    std::vector<Contact> Contacts;
    std::vector<DeviceTouch> Touches;

    Pointer Mouse;
    std::bitset<3> MouseDown;
    std::deque<Pointer> NextMouse; // states that are not reported yet; Advance reports one per frame
    const Pointer& LatestMouse() const { return NextMouse.empty() ? Mouse : NextMouse.back(); }
    float Scroll = 0, NextScroll = 0;

    std::bitset<KEYS> Held, Up, Commands, NextHeld, NextUp, NextCommands;
    std::vector<KeyCode> Down, NextDown;
    std::string Typed, NextTyped;
};

State state;

// Returns the finger's contact, or null if the finger isn't on the screen or its touch was canceled.
Contact* Find(int64_t finger) {
    auto found = std::ranges::find_if(state.Contacts, [&](auto& c) { return c.Finger == finger && !c.Ends; });
    return found == state.Contacts.end() ? nullptr : &*found;
}

}

void DeviceInput::Advance() {
    State& s = state;
    std::erase_if(s.Contacts, [](const Contact& contact) { return contact.Touch.Phase >= TouchPhase::Ended; });
    s.Touches.clear();
    for (Contact& contact : s.Contacts) {
        DeviceTouch& touch = contact.Touch;
        // A finger that was lifted since the last frame may have had the same id. Report its end first.
        auto holdsId = [&touch](const DeviceTouch& t) { return t.Id == touch.Id && t.Phase < TouchPhase::Ended; };
        if (std::ranges::any_of(s.Touches, holdsId)) continue;
        // The start of a touch, its movement and its end are reported in separate frames. Otherwise a quick swipe could
        // look like a tap on whatever lies at its end.
        Vec2 next = contact.IsNew ? touch.Position : contact.Next;
        touch.Delta = next - touch.Position;
        touch.Position = next;
        if (contact.IsNew)
            touch.Phase = TouchPhase::Began;
        else if (contact.Cancels)
            touch.Phase = TouchPhase::Canceled;
        else if (touch.Delta != Vec2{})
            touch.Phase = TouchPhase::Moved;
        else
            touch.Phase = contact.Ends ? TouchPhase::Ended : TouchPhase::Stationary;
        contact.IsNew = false;
        s.Touches.push_back(touch);
    }

    s.MouseDown = {};
    if (!s.NextMouse.empty()) {
        s.MouseDown = s.NextMouse.front().Held & ~s.Mouse.Held;
        s.Mouse = s.NextMouse.front();
        s.NextMouse.pop_front();
    }
    s.Scroll = std::exchange(s.NextScroll, 0.f);
    s.Down = std::exchange(s.NextDown, {});
    s.Up = std::exchange(s.NextUp, {});
    s.Held = s.NextHeld;
    s.Commands = s.NextCommands;
    s.Typed = std::exchange(s.NextTyped, {});
}

std::span<const DeviceTouch> DeviceInput::Touches() { return state.Touches; }
Vec2 DeviceInput::MousePosition() { return state.Mouse.Position; }
bool DeviceInput::MouseWentDown(int button) { return state.MouseDown[size_t(button)]; }
bool DeviceInput::MouseIsHeld(int button) { return state.Mouse.Held[size_t(button)]; }
bool DeviceInput::MouseIsLost() { return state.Mouse.IsLost; }
float DeviceInput::Scroll() { return state.Scroll; }
bool DeviceInput::WentDown(KeyCode key) {
    return std::find(state.Down.begin(), state.Down.end(), key) != state.Down.end();
}
bool DeviceInput::WentUp(KeyCode key) { return state.Up[size_t(key)]; }
bool DeviceInput::IsHeld(KeyCode key) { return state.Held[size_t(key)]; }
bool DeviceInput::IsCommand(KeyCode key) { return state.Commands[size_t(key)]; }
std::span<const KeyCode> DeviceInput::KeysWentDown() { return state.Down; }
const std::string& DeviceInput::TypedText() { return state.Typed; }

std::string DeviceInput::Clipboard() {
    char* text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void DeviceInput::SetClipboard(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

void DeviceInput::MoveTouch(int64_t finger, Vec2 position) {
    if (Contact* contact = Find(finger)) {
        if (std::exchange(contact->ScreenHeight, Screen::Height) != Screen::Height)
            contact->Touch.Position = position; // the screen was turned; the finger hasn't moved
        contact->Next = position;
        return;
    }
    int id = 0;
    while (std::ranges::any_of(state.Contacts, [&](auto& c) { return c.Touch.Id == id && !c.Ends; })) ++id;
    state.Contacts.push_back({finger, {.Id = id, .Position = position}, position});
}

void DeviceInput::EndTouch(int64_t finger, bool canceled) {
    if (Contact* contact = Find(finger)) {
        contact->Ends = true;
        contact->Cancels = canceled;
    }
}

void DeviceInput::MoveMouse(Vec2 position) {
    std::deque<Pointer>& next = state.NextMouse;
    Pointer latest = state.LatestMouse();
    if (position == latest.Position) return;
    if (next.empty() || !latest.HasMoved) next.emplace_back();
    next.back() = {position, latest.Held, true};
}

void DeviceInput::PressMouse(int button, bool down) {
    // X11 never reports the end of a touch during which a mouse button is pressed.
    if (down)
        for (const Contact& contact : state.Contacts) EndTouch(contact.Finger, true);
    std::deque<Pointer>& next = state.NextMouse;
    Pointer latest = state.LatestMouse();
    if (button < 0 || button > 2 || latest.Held[size_t(button)] == down) return;
    // If the mouse has moved without a held button, report the press in the same frame as that movement. If a button
    // was held, the movement was a drag, which is reported in a frame of its own.
    if (next.empty() || !latest.HasMoved || latest.Held.any()) next.emplace_back();
    next.back() = {latest.Position, latest.Held.set(size_t(button), down)};
}

void DeviceInput::TurnWheel(float steps) { state.NextScroll += steps; }

void DeviceInput::PressKey(KeyCode key, bool down) {
    if (size_t(key) >= KEYS || state.NextHeld[size_t(key)] == down) return; // ignores repeats of a held key
    state.NextHeld.set(size_t(key), down);
    if (!down) return void(state.NextUp.set(size_t(key)));
    state.NextDown.push_back(key);
    auto isHeld = [](KeyCode other) { return state.NextHeld[size_t(other)]; };
    state.NextCommands.set(size_t(key), isHeld(KeyCode::LeftControl) || isHeld(KeyCode::RightControl) ||
                                            isHeld(KeyCode::LeftCommand));
}

void DeviceInput::Type(std::string_view text) {
    for (char c : text)
        if (uint8_t(c) >= 0x20 && c != 0x7F) state.NextTyped += c;
}

void DeviceInput::Reset() {
    for (Contact& contact : state.Contacts) contact.Ends = contact.Cancels = true;
    if (Pointer latest = state.LatestMouse(); latest.Held.any())
        state.NextMouse.push_back({.Position = latest.Position, .IsLost = true});
    state.NextUp |= state.NextHeld;
    state.NextHeld = {};
}

void DeviceInput::Handle(const SDL_Event& event) {
    auto upward = [](float x, float y) { return Vec2{x, float(Screen::Height) - y}; };
    auto ofMouse = [&](auto& mouse) {
        return upward(float(mouse.x) * Screen::PixelsPerPoint, float(mouse.y) * Screen::PixelsPerPoint);
    };
    switch (event.type) {
    case SDL_FINGERMOTION:
        if (!Find(event.tfinger.fingerId)) break; // the touch was canceled
        [[fallthrough]];
    case SDL_FINGERDOWN:
        MoveTouch(event.tfinger.fingerId,
                  upward(event.tfinger.x * float(Screen::Width), event.tfinger.y * float(Screen::Height)));
        break;
    case SDL_FINGERUP: EndTouch(event.tfinger.fingerId); break;
    case SDL_MOUSEMOTION: MoveMouse(ofMouse(event.motion)); break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
        int button = event.button.button == SDL_BUTTON_LEFT ? 0 : event.button.button == SDL_BUTTON_RIGHT ? 1 : 2;
        MoveMouse(ofMouse(event.button));
        PressMouse(button, event.type == SDL_MOUSEBUTTONDOWN);
        break;
    }
    case SDL_MOUSEWHEEL: TurnWheel(event.wheel.preciseY); break;
    case SDL_KEYDOWN:
    case SDL_KEYUP: {
        // Ctrl+V must work on a Dvorak keyboard, where another key types "v". The key at V's usual position counts,
        // too, because on a Russian keyboard, no key types "v".
        SDL_Scancode key = event.key.keysym.sym == SDLK_v ? SDL_SCANCODE_V : event.key.keysym.scancode;
        PressKey(key == SDL_SCANCODE_KP_ENTER ? KeyCode::Return : KeyCode(key), event.type == SDL_KEYDOWN);
        break;
    }
    case SDL_TEXTINPUT: Type(event.text.text); break;
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) Reset();
        break;
    }
}

}
