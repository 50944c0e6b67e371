// The messaging service: a message waits on the backend until the device that its player uses takes it.
#pragma once

#include "backend/backend_api.h"

namespace tidewake {

struct PushMessage {
    struct Entry {
        std::string Key, Value;
        void Fields(auto& field) {
            field("Key", Key);
            field("Value", Value);
        }
    };
    std::vector<Entry> Data;
    void Fields(auto& field) { field("Data", Data); }
};

struct PushMessages {
    std::vector<PushMessage> Messages; // the oldest first
    void Fields(auto& field) { field("Messages", Messages); }
};

class PushAPI : public BackendAPI {
public:
    using BackendAPI::BackendAPI;
    std::string_view GetModuleName() const override { return "push"; }

    // Each message is handed over once. A token may be unknown: of no player's device.
    void Take(const std::string& deviceToken, Answer<const PushMessages&> onSuccess, Answer<> onUnknown) const {
        Send({.Method = "POST", .Path = "/take/{0}", .Ids = {deviceToken}, .Expected = {200, 404}}, {},
             [=](const BackendRequest& reply) {
                 PushMessages messages;
                 if (reply.GetStatusCode() == 404)
                     onUnknown();
                 else if (Read(reply, messages))
                     onSuccess(messages);
                 else
                     return false;
                 return true;
             });
    }
};

}
