// What a fuzzer sends is wrong on purpose: the log would only be long.
#pragma once

#include "engine/log.h"

inline struct Silence : tidewake::LogHandler {
    void Log(tidewake::LogLevel, std::string_view) override {}
} silence;
