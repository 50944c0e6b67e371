// tidewake-server: the backend and the game server, in one program.

#include "engine/clock.h"
#include "engine/device/files.h"
#include "engine/net/url.h"
#include "engine/setting.h"
#include "gamedata/signing_key.h"
#include "server/local_server.h"

#include <charconv>
#include <csignal>
#include <filesystem>
#include <iostream>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

using namespace tidewake;

namespace {

constexpr const char* HELP = R"(tidewake-server [options]

  --address A     listen on this address            (default 127.0.0.1, or TIDEWAKE_ADDRESS)
  --public A      the address for players, or       (default the one they used)
                  wss://HOST/ behind a proxy
  --http-port N   port of the backend               (default 8080, which the game expects)
  --port N        port of the game server           (default 8090)
  --data FOLDER   store all data in this folder     (default "server" in the data folder)
  --players N     simulated players per room, 0-7   (default 0)
  --tutorials T   on or off: whether new players start with the tutorial (default on)
  --speed N       run the clock N times as fast, 1-4, for tests
  --help          show this text

Emails to players are saved in FOLDER/outbox. To stop the server, press Ctrl-C. No data is lost, even if it crashes.
)";

server::LocalServer* running = nullptr;

int Wrong(const std::string& why) {
    std::cerr << "tidewake-server: " << why << "\n";
    return 2;
}

}

int main(int count, char** arguments) {
    server::Options options;
    const char* address = std::getenv(Setting::ADDRESS);
    if (address) options.Address = address;
    options.Folder = Files::DataFolder() + "/server";
    for (int i = 1; i < count; ++i) {
        std::string_view name = arguments[i];
        if (name == "--help") return std::cout << HELP, 0;
        if (i + 1 >= count) return Wrong(std::string(name) + " is not an option, or needs a value; see --help");
        std::string_view value = arguments[++i];
        int number = -1;
        if (std::from_chars(value.begin(), value.end(), number).ptr != value.end()) number = -1;
        if (name == "--address")
            options.Address = value;
        else if (name == "--public" &&
                 (value.find('/') == value.npos || (value.starts_with("ws") && Url::Parse(value))))
            options.PublicAddress = value;
        else if (name == "--data")
            options.Folder = value;
        else if (name == "--http-port" && number > 0 && number < 65536)
            options.HttpPort = number;
        else if (name == "--port" && number > 0 && number < 65536)
            options.SocketPort = number;
        else if (name == "--players" && number >= 0 && number <= 7)
            options.Players = number;
        else if (name == "--tutorials" && (value == "on" || value == "off"))
            options.Tutorials = value == "on";
        else if (name == "--speed" && number >= 1 && number <= 4)
            Clock::SetRate(number);
        else
            return Wrong("\"" + std::string(name) + " " + std::string(value) + "\" is not a valid option; see --help");
    }

    rlimit files{}; // each connection needs a file descriptor, and the usual limit is low
    if (!getrlimit(RLIMIT_NOFILE, &files)) {
        files.rlim_cur = files.rlim_max;
        setrlimit(RLIMIT_NOFILE, &files);
    }

    // New files can be read only by this user, because they hold keys, and links to players' accounts. A folder that
    // already exists may be open to others.
    umask(077);
    chmod((options.Folder + "/server.db").c_str(), 0600); // the operator may have restored a copy that others can read
    std::error_code error;
    std::filesystem::create_directories(options.Folder, error);
    if (error || access(options.Folder.c_str(), W_OK)) return Wrong("cannot write to " + options.Folder);

    GameDatabases tables;
    ServerRules rules;
    std::string gameData = Files::GameDataFolder();
    if (!rules.Load(gameData) || !SigningKey::Load(gameData) || !tables.Load(gameData))
        return Wrong("there is no game data for this version in " + gameData);

    bool isNew = !std::filesystem::exists(options.Folder + "/server.db");
    try {
        server::LocalServer server(options, tables, rules);
        if (!server.Listen()) return 2;
        running = &server;
        auto end = [](int) { running->Stop(); };
        for (int signal : {SIGINT, SIGTERM}) std::signal(signal, end);
        if (std::signal(SIGHUP, SIG_IGN) != SIG_IGN) std::signal(SIGHUP, end); // keep ignoring it if started by nohup
        std::cout << (isNew ? "Created a new world in " : "Opened the world in ") << options.Folder << "\n"
                  << "Listening on " << options.Address << ", ports " << options.HttpPort << " and "
                  << options.SocketPort << std::endl;
        server.Run();
        for (int signal : {SIGINT, SIGTERM, SIGHUP}) std::signal(signal, SIG_IGN); // ignore more signals while ending
    } catch (const server::StoreError& error) {
        return Wrong(error.what());
    }
    return 0;
}
