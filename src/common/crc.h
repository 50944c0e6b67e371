// Computes the 16-bit id of a configuration row, which is the CRC-16/ARC of its text id. Messages and goods refer to
// rows by this number.
#pragma once

#include "engine/standard.h"

namespace tidewake {

struct CRC {
    static constexpr uint16_t CRC16(std::string_view data) {
        uint32_t crc = 0;
        for (char c : data) {
            crc ^= uint8_t(c);
            for (int bit = 0; bit < 8; ++bit) crc = crc & 1 ? crc >> 1 ^ 0xA001 : crc >> 1;
        }
        return uint16_t(crc);
    }
};

}
