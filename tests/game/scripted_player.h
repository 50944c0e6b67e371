// A complete client with a scripted finger, which plays against the real server, in an InProcessServer or in a process
// of its own. Its touches enter the client where those of a real window do.
#pragma once

#include "app/boot/boot_context.h"
#include "app/boot/dev_context.h"
#include "app/boot/frame_rate_setup.h"
#include "app/session/client_context.h"
#include "app/session/game_context.h"
#include "app/shell/system_context.h"
#include "engine/clock.h"
#include "engine/device/device_input.h"
#include "engine/render/graphics.h"
#include "engine/render/image_file.h"
#include "engine/render/screen.h"
#include "engine/render/window.h"
#include "gamedata/signing_key.h"
#include "tests/empty_graphics.h"
#include "tests/in_process_server.h"
#include "tests/own_folder.h"
#include "tests/server/server_process.h"
#include "ui/orvel_button.h"

namespace tidewake {

class ScriptedPlayer {
public:
    // By default, opens a window only if TIDEWAKE_PICTURES is set, because drawing takes as long as everything else. A
    // new player starts without the accounts and preferences of earlier tests.
    explicit ScriptedPlayer(bool draws = std::getenv("TIDEWAKE_PICTURES"), bool isNew = true)
        : _window(draws ? Window::Open("Tidewake", 540, 960) : nullptr)
        , _scene(std::make_unique<Scene>()) {
        if (!draws) Screen::Width = 540, Screen::Height = 960;
        setenv("TIDEWAKE_ADDRESS", OwnAddress().c_str(), 1);
        setenv("LC_ALL", "C", 1); // the game in English, whatever this computer's language is
        if (isNew) ForgetEarlierTests();
        SigningKey::Load(Files::GameDataFolder());
        Begin();
    }

    Scene& TestScene() { return *_scene; }
    void Begin() {
        _scene->Root().Add<FrameRateSetup>();
        DevContext::Create(*_scene);
    }
    void End() { // as if the program had ended
        _scene.reset();
        _scene = std::make_unique<Scene>();
    }
    void StartAgain() {
        End();
        Begin();
    }

    static constexpr double STEP = 1 / 60.0;
    void Frame() { Frame(FrameRateSetup::IsLowPower() ? 2 * STEP : STEP); }
    void Frame(double step) { // a step that is longer than usual is a late frame, as on a busy phone
        DeviceInput::Advance();
        _scene->RunFrame(step);
        if (_window) _window->Present();
        if (Clock::IsHeld()) return InProcessServer::Pass(step);
        _nextFrame = std::max(_nextFrame + STEP, Clock::Seconds() - STEP);
        if (double left = _nextFrame - Clock::Seconds(); left > 0)
            std::this_thread::sleep_for(std::chrono::duration<double>(left / Clock::Rate()));
    }
    void Wait(double seconds) {
        for (double end = _scene->Time().Real + seconds; _scene->Time().Real < end;) Frame();
    }
    // Runs frames until the condition holds, for at most this many seconds of game time. Returns whether it holds.
    template<class Condition> bool WaitFor(Condition condition, double seconds = 60) {
        for (double end = _scene->Time().Real + seconds; _scene->Time().Real < end && !condition();) Frame();
        return condition();
    }

    size_t Turn = 0; // the client that the finger controls, if several share the screen
    SceneObject& Own() {
        // Clients are direct children of the root. This runs in each frame, and searching the whole scene would take as
        // long as the frame itself.
        std::vector<BootContext*> clients;
        for (auto& child : _scene->Root().Children())
            if (auto* client = child->Get<BootContext>()) clients.push_back(client);
        return clients.size() > 1 ? clients[Turn]->Object() : _scene->Root();
    }
    GameContext* Game() {
        auto* client = Own().GetBelow<ClientContext>();
        return client ? client->GameContext() : nullptr;
    }
    bool IsInRoom() { return Game(); }

    // Returns the visible buttons with this label, in the order of the scene tree.
    std::vector<OrvelButton*> FindButtons(const std::string& label) {
        std::vector<OrvelButton*> found;
        Own().ForEachBelow<OrvelButton>([&](OrvelButton& button) {
            if (button.IsVisible() && button.Label() && button.Label()->GetText() == label) found.push_back(&button);
        });
        return found;
    }
    OrvelButton* FindButton(const std::string& label) {
        auto found = FindButtons(label);
        return found.empty() ? nullptr : found.back();
    }
    bool Tap(const std::string& label) {
        if (!WaitFor([&] { return FindButton(label); }, 20)) return false;
        Wait(0.6); // until the button is laid out; some popups also ignore touches at first
        OrvelButton* button = FindButton(label);
        if (!button) return false;
        Tap(button->GetScreenPosition());
        return true;
    }
    void Tap(Vec2 pixel) {
        DeviceInput::MoveTouch(1, pixel);
        Wait(0.05);
        DeviceInput::EndTouch(1);
        Wait(0.1);
    }
    void Swipe(Vec2 from, Vec2 to) {
        constexpr int FRAMES = 8;
        for (int i = 0; i <= FRAMES; ++i) {
            DeviceInput::MoveTouch(1, from + (to - from) * (float(i) / FRAMES));
            Frame();
        }
        DeviceInput::EndTouch(1);
        Frame();
    }
    void TurnScreen() {
        std::swap(Screen::Width, Screen::Height);
        Wait(0.3); // the game checks the size of the screen every 0.2 seconds
    }
    bool SignInAsGuest() {
        return Tap("txt_registrationLoginGuest") && Tap("txt_registrationSubmit") &&
               WaitFor([&] { return IsInRoom(); });
    }

    void SavePicture(const std::string& path) {
        Frame();
        SavePng(path, Screen::Width, Screen::Height, Graphics::CaptureScreen());
    }

private:
    static void ForgetEarlierTests() {
        DeviceInput::Reset(); // an earlier test may have ended with a finger down
        for (const char* kept : {"/preferences.json", "/secure"})
            std::filesystem::remove_all(Files::DataFolder() + kept);
        Preferences::Reload();
    }

    std::unique_ptr<Window> _window;
    std::unique_ptr<Scene> _scene;
    double _nextFrame = 0;
};

}
