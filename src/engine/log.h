// One log for the whole program: a line of text with a level, handed to a handler that can be replaced.
// May be called from any thread.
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

// Puts a handler in place of the current one, which is returned. The handler must outlive its use.
LogHandler& SetLogHandler(LogHandler& handler);

// Keeps the lines of its own lifetime instead of printing them: for tests that expect a warning.
class LogCapture : public LogHandler {
public:
    LogCapture();
    ~LogCapture() override;
    void Log(LogLevel level, std::string_view text) override;

    int Count(LogLevel level) const;
    bool Has(std::string_view text) const; // some line contains the text
    std::string Text() const;              // all lines, each with a letter for its level

private:
    LogHandler& _before;
    std::vector<std::pair<LogLevel, std::string>> _lines;
};

}
