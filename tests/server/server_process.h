// The real server as a process of its own, which a test may kill and start again.
#pragma once

#include "engine/device/files.h"
#include "engine/net/http_client.h"
#include "tests/backend/backend_fixture.h"

#include <csignal>
#include <fcntl.h>
#include <filesystem>
#include <spawn.h>
#include <sys/wait.h>

extern char** environ;

namespace tidewake::server {

class ServerProcess {
public:
    // The server listens on "address", and sends players to OwnAddress().
    explicit ServerProcess(std::string address = OwnAddress(), std::vector<std::string> options = {})
        : _address(std::move(address))
        , _options(std::move(options)) {
        _folder = Files::DataFolder() + "/server-" + std::to_string(getpid());
        Start();
    }
    ~ServerProcess() {
        End(SIGTERM);
        std::filesystem::remove_all(_folder);
    }

    void Start() {
        std::string told = OwnAddress();
        std::vector<const char*> arguments{TIDEWAKE_SERVER, "--address",     _address.c_str(), "--public", told.c_str(),
                                           "--data",        _folder.c_str(), "--tutorials",    "off"};
        for (auto& option : _options) arguments.push_back(option.c_str());
        arguments.push_back(nullptr);
        posix_spawn_file_actions_t quiet;
        posix_spawn_file_actions_init(&quiet);
        // The server writes into a file of its own. If it shared the test's output, and the test died, readers of that
        // output would wait for the server to end, too.
        std::string words = _folder + ".log";
        posix_spawn_file_actions_addopen(&quiet, STDOUT_FILENO, words.c_str(), O_WRONLY | O_CREAT | O_APPEND, 0600);
        posix_spawn_file_actions_adddup2(&quiet, STDOUT_FILENO, STDERR_FILENO);
        int error =
            posix_spawn(&_process, TIDEWAKE_SERVER, &quiet, nullptr, const_cast<char**>(arguments.data()), environ);
        ASSERT_EQ(error, 0);
        posix_spawn_file_actions_destroy(&quiet);
        for (int i = 0; i < 200; ++i) {
            HttpRequest request("GET", "http://" + _address + ":8080/user/ping");
            request.Send();
            while (!request.IsDone()) std::this_thread::sleep_for(std::chrono::milliseconds(5));
            if (request.Response().Status == 401) return;
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
        }
        FAIL() << "The server does not start";
    }
    int End(int signal) { // returns the exit code, or -1 if the signal killed the server
        if (!_process) return 0;
        for (int i = 0; i < 20; ++i) kill(_process, signal); // repeated, as an impatient host might do
        int status = 0;
        waitpid(std::exchange(_process, 0), &status, 0);
        return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    }
    const std::string& Folder() const { return _folder; }
    pid_t Id() const { return _process; }
    std::string Log() const { return Files::Read(_folder + ".log").value_or(""); }

private:
    std::string _address, _folder;
    std::vector<std::string> _options;
    pid_t _process = 0;
};

}
