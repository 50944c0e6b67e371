// If the program that reads the log hangs or exits, the program that writes it must neither block nor end.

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
    alarm(20); // ends this process after 20 seconds, in case it hangs

    for (int i = 0; i < 10; ++i) LogWarning("again\x1B\xC2\x9B");
    char text[100];
    ssize_t size = read(reader, text, sizeof text);
    std::string_view line(text, size_t(std::max<ssize_t>(size, 0)));
    // The message starts at character 9, after the time of day. The ten warnings are logged as one.
    if (line.find("engine_tests W again?\xC2?") != 9 || std::ranges::count(line, '\n') != 1) _exit(2);
    // From now on, nobody reads the log.
    for (int i = 0; i < 5000; ++i) LogInformation(std::string(100, 'x'));
    close(reader);
    LogInformation("The reader has exited");
    _exit(0);
}

TEST(LogTest, AProgramKeepsRunningIfNobodyReadsItsLog) {
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // starts a new process, which has not opened its log yet
    for (bool isTerminal : {false, true})
        EXPECT_EXIT(LogInto(isTerminal), testing::ExitedWithCode(0), "")
            << (isTerminal ? "logging to a terminal" : "logging to a pipe");
}

}
}
