#include "engine/render/application.h"

#include "engine/clock.h"
#include "engine/device/device_input.h"
#include "engine/log.h"
#include "engine/render/graphics.h"
#include "engine/render/image_file.h"
#include "engine/render/screen.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "engine/setting.h"

#include <chrono>
#include <cstdlib>
#include <SDL.h>
#include <thread>

namespace tidewake {

namespace {
int frameRate = 60;
}

void Application::SetFrameRate(int framesPerSecond) { frameRate = std::clamp(framesPerSecond, 1, 240); }

int Application::Run(const std::string& title, std::string_view icon, int width, int height,
                     const std::function<void(Scene&)>& begin) {
    auto window = Window::Open(title, width, height);
    if (!window) return 1;
    if (auto picture = Resources::FindTexture(icon)) window->SetIcon(*picture);

    {
        Scene scene;
        const char* screen = std::getenv(Setting::SCREEN);
        double nextPicture = 0;
        auto listener = [&] {
            if (screen && scene.Time().Real >= nextPicture) {
                SavePng(screen, Screen::Width, Screen::Height, Graphics::CaptureScreen());
                nextPicture = scene.Time().Real + 1;
            }
            window->Present();
        };
        Tracked presenter;
        scene.PresentEvent.Join(presenter, listener);
        begin(scene);

        double last = Clock::Seconds(), next = last;
        while (window->PollEvents(scene, DeviceInput::Handle)) {
            double now = Clock::Seconds();
            DeviceInput::Advance();
            scene.RunFrame(now - last);
            last = now;
            // If the display doesn't limit the frame rate, sleep until the next frame is due. A late frame delays all
            // frames after it.
            now = Clock::Seconds();
            next = std::max(next + 1.0 / frameRate, now);
            double rest = (next - now) / Clock::Rate();
            if (rest > 0.001) std::this_thread::sleep_for(std::chrono::duration<double>(rest));
        }
    }
    return 0;
}

}
