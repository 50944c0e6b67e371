// Ignores the log, which a fuzzer would fill with warnings.
#pragma once

#include "engine/log.h"

inline struct Silence : tidewake::LogHandler {
    void Log(tidewake::LogLevel, std::string_view) override {}
} silence;
