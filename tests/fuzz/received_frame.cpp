// Whatever a game server may send, reading it must neither crash nor take more than its share of memory.

#include "protocol/network_message.h"
#include "tests/fuzz/silence.h"

using namespace tidewake;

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
