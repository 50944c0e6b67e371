#include "engine/log.h"

#include <cstdio>
#include <mutex>
#include <poll.h>
#include <unistd.h>

namespace tidewake {

namespace {

constexpr char LETTERS[] = {'I', 'W', 'E'};

class PrintingHandler : public LogHandler {
public:
    void Log(LogLevel level, std::string_view text) override {
        // Who reads the log may have stopped, and must not stop everybody.
        if (pollfd out{STDERR_FILENO, POLLOUT, 0}; poll(&out, 1, 0) < 1) return;
        std::fprintf(stderr, "%c %.*s\n", LETTERS[int(level)], int(text.size()), text.data());
    }
};

std::mutex logMutex;

LogHandler*& Handler() {
    static PrintingHandler printing;
    static LogHandler* handler = &printing;
    return handler;
}

void Write(LogLevel level, std::string_view text) {
    std::lock_guard lock(logMutex);
    Handler()->Log(level, text);
}

}

void LogInformation(std::string_view text) { Write(LogLevel::Information, text); }
void LogWarning(std::string_view text) { Write(LogLevel::Warning, text); }
void LogError(std::string_view text) { Write(LogLevel::Error, text); }

LogHandler& SetLogHandler(LogHandler& handler) {
    std::lock_guard lock(logMutex);
    return *std::exchange(Handler(), &handler);
}

LogCapture::LogCapture() : _before(SetLogHandler(*this)) {}
LogCapture::~LogCapture() { SetLogHandler(_before); }

void LogCapture::Log(LogLevel level, std::string_view text) { _lines.emplace_back(level, text); }

int LogCapture::Count(LogLevel level) const {
    std::lock_guard lock(logMutex);
    return int(std::count_if(_lines.begin(), _lines.end(), [&](auto& line) { return line.first == level; }));
}

bool LogCapture::Has(std::string_view text) const { return Text().find(text) != std::string::npos; }

std::string LogCapture::Text() const {
    std::lock_guard lock(logMutex);
    std::string all;
    for (auto& [level, text] : _lines) all += std::string(1, LETTERS[int(level)]) + " " + text + "\n";
    return all;
}

}
