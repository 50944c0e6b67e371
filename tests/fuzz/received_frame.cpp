// Reading a message must neither crash nor use too much memory, whatever a game server sends.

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
