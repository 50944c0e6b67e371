#include "engine/log.h"

#include "engine/clock.h"

#include <cerrno>
#include <csignal>
#include <fcntl.h>
#include <mutex>
#include <poll.h>
#include <set>
#include <sys/stat.h>
#include <unistd.h>

namespace tidewake {

namespace {

constexpr char LETTERS[] = {'I', 'W', 'E'};

// If the program that reads the log hangs or exits, this program must neither block nor end. So a terminal or pipe is
// opened a second time, in non-blocking mode: changing the mode of stderr would affect other programs that share it. A
// regular file never blocks and is used as it is, so that programs that share it don't overwrite each other's lines.
int OpenOutput() {
    std::signal(SIGPIPE, [](int) {}); // an empty handler, since child processes would inherit SIG_IGN
    struct stat output{};
    bool isFile = !fstat(STDERR_FILENO, &output) && S_ISREG(output.st_mode);
    int own = isFile ? -1 : open("/dev/stderr", O_WRONLY | O_NONBLOCK | O_NOCTTY | O_CLOEXEC);
    return own < 0 ? STDERR_FILENO : own;
}

class PrintingHandler : public LogHandler {
public:
    void Log(LogLevel level, std::string_view text) override {
        if (level != LogLevel::Information && !IsNews(text)) return;
        std::string line = Time() + " " + program_invocation_short_name + " " + LETTERS[int(level)] + " ";
        // Replaces control characters: a terminal would obey them, and part of the text may come from a stranger.
        for (char c : text) {
            bool isControl = (uint8_t(c) < ' ' && c != '\n') || (line.back() == '\xC2' && uint8_t(c) < 0xA0);
            line += isControl ? '?' : c;
        }
        line += '\n';
        if (pollfd output{_output, POLLOUT, 0}; poll(&output, 1, 0) == 1)
            std::ignore = write(_output, line.data(), line.size()); // the part that doesn't fit is lost
    }

private:
    static std::string Time() { // local time of day
        auto seconds = time_t((Clock::UtcTicks() - TICKS_AT_1970) / TICKS_PER_SECOND);
        tm local{};
        localtime_r(&seconds, &local);
        char text[16];
        return {text, std::strftime(text, sizeof text, "%H:%M:%S", &local)};
    }
    // A warning or error that repeats is logged only once a minute.
    bool IsNews(std::string_view text) {
        constexpr double MINUTE = 60;
        if (double now = Clock::Seconds(); now > _toldUntil) {
            _told.clear();
            _toldUntil = now + MINUTE;
        }
        return _told.emplace(text).second;
    }

    int _output = OpenOutput();
    std::set<std::string, std::less<>> _told;
    double _toldUntil = 0;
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
