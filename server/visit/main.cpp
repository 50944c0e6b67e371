// The program tidewake-visit: joins a server as a guest, without a window or graphics.

#include "engine/clock.h"
#include "engine/scene.h"
#include "engine/setting.h"
#include "server/visit/headless_client.h"

#include <atomic>
#include <csignal>
#include <iostream>
#include <thread>

static constexpr const char* HELP = R"(tidewake-visit [ADDRESS [NAME]]

Signs in at a server as a guest, enters a room, says hello and prints what it hears, until Ctrl-C.
)";

static std::atomic<bool> leaves = false; // atomic, because a signal may reach any thread

int main(int count, char** arguments) {
    using namespace tidewake;
    if (count > 1 && std::string_view(arguments[1]) == "--help") return std::cout << HELP, 0;
    const char* setting = std::getenv(Setting::ADDRESS);
    std::string address = count > 1 ? arguments[1]
                          : setting ? setting
                                    : "127.0.0.1",
                name = count > 2 ? arguments[2] : "Visitor";
    for (int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { leaves = true; });

    Scene scene;
    constexpr double PAUSE = 10; // seconds between two pings
    double pingedAt = 0;
    bool ended = false, greeted = false;
    auto& client = NewChild<server::HeadlessClient>(scene.Root());
    client.Setup(address, name, [&](const std::string& line) {
        std::cout << line << std::endl;
        ended = line.starts_with("disconnected") || line.starts_with("fatal") || line.starts_with("not signed in") ||
                line == "login failed";
    });
    while (!ended && !leaves) {
        scene.RunFrame(1 / 60.0);
        if (client.IsInRoom() && !std::exchange(greeted, true)) client.Say("Hello from " + name);
        if (double now = Clock::Seconds(); client.IsInRoom() && now > pingedAt + PAUSE) {
            client.Connection()->Send(NetworkMessagePing()); // otherwise the server disconnects the silent client
            pingedAt = now;
        }
        std::this_thread::sleep_for(std::chrono::duration<double>(1 / 60.0));
    }
    return ended ? 1 : 0;
}
