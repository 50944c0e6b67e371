// tidewake-visit [ADDRESS [NAME]]: signs in at a server as a guest, enters a room, says hello and prints what it hears.

#include "engine/clock.h"
#include "engine/scene.h"
#include "server/visit/visitor.h"

#include <csignal>
#include <iostream>
#include <thread>

static volatile std::sig_atomic_t leaves = 0;

int main(int count, char** arguments) {
    using namespace tidewake;
    const char* setting = std::getenv("TIDEWAKE_ADDRESS");
    std::string address = count > 1 ? arguments[1]
                          : setting ? setting
                                    : "127.0.0.1",
                name = count > 2 ? arguments[2] : "Visitor";
    for (int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { leaves = 1; });

    Scene scene;
    bool ended = false, greeted = false;
    auto& visitor = NewChild<server::Visitor>(scene.Root());
    visitor.Setup(address, name, [&](const std::string& line) {
        std::cout << line << std::endl;
        ended = line.starts_with("disconnected") || line.starts_with("fatal") || line.starts_with("not signed in") ||
                line == "login failed";
    });
    while (!ended && !leaves) {
        scene.RunFrame(1 / 60.0);
        if (visitor.IsInRoom() && !std::exchange(greeted, true)) visitor.Say("Hello from " + name);
        std::this_thread::sleep_for(std::chrono::duration<double>(1 / 60.0));
    }
    return ended ? 1 : 0;
}
