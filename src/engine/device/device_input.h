// What fingers, mouse and keyboard do in this frame. Positions are in pixels from the lower left corner of the screen.
#pragma once

#include "engine/vector.h"

union SDL_Event;

namespace tidewake {

enum class TouchPhase : uint8_t { Began, Moved, Stationary, Ended, Canceled };

struct DeviceTouch {
    int Id = 0; // the smallest number that was free when the finger came down
    Vec2 Position;
    Vec2 Delta; // since the last frame
    int TapCount = 1;
    TouchPhase Phase = TouchPhase::Began; // Ended and Canceled are reported for one frame
};

// Keys by their position on the keyboard, numbered as in the USB standard. A key that types "v" counts as V, wherever
// it is. Only keys that the code refers to have a name here.
enum class KeyCode : int16_t {
    None = 0,
    A = 4,
    D = 7,
    V = 25,
    Return = 40,
    Escape = 41,
    Backspace = 42,
    Right = 79,
    Left = 80,
    LeftControl = 224,
    LeftCommand = 227,
    RightControl = 228,
    COUNT = 512,
};

class DeviceInput {
public:
    // Makes what has happened since the last frame available to the functions below. Call it once per frame, before the
    // scene runs.
    static void Advance();

    static std::span<const DeviceTouch> Touches();

    // Buttons: 0 left, 1 right, 2 middle
    static Vec2 MousePosition();
    static bool MouseWentDown(int button);
    static bool MouseIsHeld(int button);
    static bool MouseIsLost(); // another window took the mouse while a button was held
    static float Scroll();     // steps of the mouse wheel

    static bool WentDown(KeyCode key);
    static bool WentUp(KeyCode key);
    static bool IsHeld(KeyCode key);
    static bool IsCommand(KeyCode key); // Control or Command was held when the key went down
    static std::span<const KeyCode> KeysWentDown();
    static const std::string& TypedText(); // UTF-8, printable characters only

    static std::string Clipboard();
    static void SetClipboard(const std::string& text);

    // The window passes its events to Handle, which calls the functions below it. Tests call those functions directly.
    static void Handle(const SDL_Event& event);
    static void MoveTouch(int64_t finger, Vec2 position); // starts a touch if the finger is new
    static void EndTouch(int64_t finger, bool canceled = false);
    static void MoveMouse(Vec2 position);
    static void PressMouse(int button, bool down); // pressing a button cancels all touches
    static void TurnWheel(float steps);            // positive: away from the player
    static void PressKey(KeyCode key, bool down);
    static void Type(std::string_view text);
    static void Reset(); // releases all fingers, buttons and keys, as when the window loses the focus
};

}
