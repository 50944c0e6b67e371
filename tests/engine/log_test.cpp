// Whoever reads a program's log does not decide how it goes on.

#include "engine/log.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <pty.h>
#include <unistd.h>

namespace tidewake {
namespace {

void LogInto(bool isTerminal) {
    int reader = -1, writer = -1, ends[2];
    if (isTerminal ? openpty(&reader, &writer, nullptr, nullptr, nullptr) : pipe(ends)) _exit(1);
    if (!isTerminal) reader = ends[0], writer = ends[1];
    dup2(writer, STDERR_FILENO);
    close(writer);
    alarm(20); // seconds

    for (int i = 0; i < 10; ++i) LogWarning("again\x1B\xC2\x9B");
    char text[100];
    ssize_t size = read(reader, text, sizeof text);
    std::string_view line(text, size_t(std::max<ssize_t>(size, 0)));
    if (line.find("engine_tests W again?\xC2?") != 9 || std::ranges::count(line, '\n') != 1) _exit(2); // after the time
    // Nobody reads.
    for (int i = 0; i < 5000; ++i) LogInformation(std::string(100, 'x'));
    close(reader);
    LogInformation("Is anybody there?");
    _exit(0);
}

TEST(LogTest, TheProgramOutlivesAReaderWhoStopsAndOneWhoGoes) {
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // in a program that has not logged yet
    for (bool isTerminal : {false, true})
        EXPECT_EXIT(LogInto(isTerminal), testing::ExitedWithCode(0), "") << isTerminal;
}

}
}
