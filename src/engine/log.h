// The program's log. Each line has a level and goes to a handler, which can be replaced.
// The functions below may be called from any thread.
#pragma once

#include "engine/standard.h"

namespace tidewake {

enum class LogLevel : uint8_t { Information, Warning, Error };

class LogHandler {
public:
    virtual ~LogHandler() = default;
    virtual void Log(LogLevel level, std::string_view text) = 0;
};

void LogInformation(std::string_view text);
void LogWarning(std::string_view text);
void LogError(std::string_view text);

// Replaces the current handler, and returns the old one. The new handler must exist until it is replaced in turn.
LogHandler& SetLogHandler(LogHandler& handler);

// While this object exists, it collects all lines instead of printing them, for tests that expect a warning.
class LogCapture : public LogHandler {
public:
    LogCapture();
    ~LogCapture() override;
    void Log(LogLevel level, std::string_view text) override;

    int Count(LogLevel level) const;
    bool Has(std::string_view text) const; // true if the text occurs in a line
    std::string Text() const;              // all lines, each with a letter for its level

private:
    LogHandler& _before;
    std::vector<std::pair<LogLevel, std::string>> _lines;
};

}
