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

// Who reads the log may have stopped, or gone: that neither holds up the program nor ends it. Others may write to the
// same terminal or pipe, so this one opens it anew, for writes that never wait. Nobody waits for a file, whose end they
// share.
int OpenOutput() {
    std::signal(SIGPIPE, [](int) {}); // not ignored: programs that this one starts would inherit that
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
        // A terminal obeys control characters, and some of the text may be a stranger's.
        for (char c : text) {
            bool isControl = (uint8_t(c) < ' ' && c != '\n') || (line.back() == '\xC2' && uint8_t(c) < 0xA0);
            line += isControl ? '?' : c;
        }
        line += '\n';
        if (pollfd output{_output, POLLOUT, 0}; poll(&output, 1, 0) == 1)
            std::ignore = write(_output, line.data(), line.size()); // what has no room is lost
    }

private:
    static std::string Time() { // of the day, here
        auto seconds = time_t((Clock::UtcTicks() - TICKS_AT_1970) / TICKS_PER_SECOND);
        tm local{};
        localtime_r(&seconds, &local);
        char text[16];
        return {text, std::strftime(text, sizeof text, "%H:%M:%S", &local)};
    }
    // A fault that comes again and again is told once a minute.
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
