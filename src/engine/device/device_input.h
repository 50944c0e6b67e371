// What fingers, mouse and keyboard do in this frame. Pixels count from the lower left corner of the screen.
#pragma once

#include "engine/vector.h"

union SDL_Event;

namespace tidewake {

enum class TouchPhase : uint8_t { Began, Moved, Stationary, Ended, Canceled };

struct DeviceTouch {
    int Id = 0; // the smallest free number when the finger came down
    Vec2 Position;
    Vec2 Delta; // since the last frame
    int TapCount = 1;
    TouchPhase Phase = TouchPhase::Began; // Ended and Canceled are reported for one frame
};

// Numbers of the keys by their place on the keyboard, as USB keyboards send them. These are the ones the game names.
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
    // Takes over what happened since the last frame. Once a frame, before the scene runs.
    static void Advance();

    static std::span<const DeviceTouch> Touches();

    // Buttons: 0 left, 1 right, 2 middle
    static Vec2 MousePosition();
    static bool MouseWentDown(int button);
    static bool MouseIsHeld(int button);
    static bool MouseIsLost(); // nobody let its button go, but another window took it
    static float Scroll(); // of the mouse wheel, in steps

    static bool WentDown(KeyCode key);
    static bool WentUp(KeyCode key);
    static bool IsHeld(KeyCode key);
    static bool IsCommand(KeyCode key); // Control or Command was held when it last went down
    static std::span<const KeyCode> KeysWentDown();
    static const std::string& TypedText(); // UTF-8, printable characters only

    static std::string Clipboard();
    static void SetClipboard(const std::string& text);

    // Sources: the window hands in its events; scripts and tests use the rest.
    static void Handle(const SDL_Event& event);
    static void MoveTouch(int64_t finger, Vec2 position); // begins one when the finger is new
    static void EndTouch(int64_t finger, bool canceled = false);
    static void MoveMouse(Vec2 position);
    static void PressMouse(int button, bool down);
    static void TurnWheel(float steps); // away from the player is positive
    static void PressKey(KeyCode key, bool down);
    static void Type(std::string_view text);
    static void Reset(); // everything let go, as after a pause
};

}
