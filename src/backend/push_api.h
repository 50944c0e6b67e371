// Push messages. Each waits on the backend until the device that the player uses fetches it.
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

    // Fetches the messages for a device; each is delivered only once. Calls onUnknown if no player uses this token.
    void Take(const std::string& deviceToken, Callback<const PushMessages&> onSuccess, Callback<> onUnknown) const {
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
