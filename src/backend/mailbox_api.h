// Reads the player's inbox. This API can't open messages: the game server does that, because it also hands out the
// rewards in them.
#pragma once

#include "backend/backend_api.h"

namespace tidewake {

struct InboxMessage {
    std::string Id, Sender, Title, Body, BodyArgs, Data;
    bool IsOpen = false;
    std::string Creation; // UTC
    DateTime CreationTime;

    void Fields(auto& field) {
        field("Id", Id);
        field("Sender", Sender);
        field("Title", Title);
        field("Body", Body);
        field("BodyArgs", BodyArgs);
        field("Data", Data);
        field("IsOpen", IsOpen);
        field("Creation", Creation);
    }
    void AfterReading();
};

struct PlayerInbox {
    std::vector<InboxMessage> Messages;
    void Fields(auto& field) { field("Messages", Messages); }
};

class MailboxAPI : public BackendAPI {
public:
    using BackendAPI::BackendAPI;
    std::string_view GetModuleName() const override { return "mailbox"; }

    void Get(const Session& session, Callback<const PlayerInbox&> onSuccess, RequestFailed onError) const;
};

}
