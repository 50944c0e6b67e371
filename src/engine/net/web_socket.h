// A WebSocket connection of a client.
#pragma once

#include "engine/component.h"

namespace tidewake {

class WebSocket {
public:
    // Open is called on the main thread, in the first frame after the connection was made. The other handlers are
    // called on the network thread, one at a time. They should only pass on what they receive, and capture nothing that
    // may be destroyed before the connection.
    struct Handlers {
        std::function<void()> Open;
        std::function<void(std::span<const uint8_t> frame)> Binary;
        std::function<void(uint16_t code, const std::string& reason)> Close; // called when the server disconnects
        std::function<void(const std::string& text)> Error;
    };

    // Calls Error if the server is silent for 5 seconds while connecting, or for 20 seconds after that. After 10
    // seconds of silence, the client sends a ping. If the address is invalid, calls Error at once and returns null.
    static std::shared_ptr<WebSocket> Connect(const std::string& url, Component& owner, Handlers handlers);

    virtual ~WebSocket() = default;
    virtual void SendText(std::string text) = 0;
    virtual void SendBinary(std::vector<uint8_t> frame) = 0;
    virtual bool IsOpen() const = 0;
    virtual void Close() = 0; // first sends what is still queued; from now on, calls no handler
};

}
