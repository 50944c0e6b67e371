// Whatever a game server may send, reading it must neither crash nor take more than its share of memory.

#include "engine/log.h"
#include "protocol/network_message.h"

using namespace tidewake;

namespace {

struct Silence : LogHandler {
    void Log(LogLevel, std::string_view) override {}
} silence;

}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    SetLogHandler(silence);
    try {
        ByteReader reader({data, size});
        while (auto message = NetworkMessage::ReadMessage(reader)) {
        }
    } catch (const ReadError&) {
    }
    return 0;
}
