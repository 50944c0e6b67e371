// A WebSocket connection of a client.
#pragma once

#include "engine/component.h"

namespace tidewake {

class WebSocket {
public:
    // Open comes on the main thread, in the frame after the connection stands. The others come on the network thread,
    // one at a time: hand on what they bring, and capture nothing that may die first.
    struct Handlers {
        std::function<void()> Open;
        std::function<void(std::span<const uint8_t> frame)> Binary;
        std::function<void(uint16_t code, const std::string& reason)> Close; // by the other side
        std::function<void(const std::string& text)> Error;
    };

    // Gives up a connect after 5 seconds, pings after 10 seconds of silence and reports an error after 20.
    static std::shared_ptr<WebSocket> Connect(const std::string& url, Component& owner, Handlers handlers);

    virtual ~WebSocket() = default;
    virtual void SendText(std::string text) = 0;
    virtual void SendBinary(std::vector<uint8_t> frame) = 0;
    virtual bool IsOpen() const = 0;
    virtual void Close() = 0; // what was sent still goes out; no handler is called any more
};

}
