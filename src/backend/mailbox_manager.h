// The inbox of the player who is logged in.
#pragma once

#include "backend/backend_sink.h"
#include "backend/mailbox_api.h"
#include "engine/component.h"

namespace tidewake {

class MailboxManager : public Component {
public:
    MailboxManager& Setup(IBackendSink& backend, MailboxAPI mailAPI, std::shared_ptr<const Session> session);
    // Passes all messages, newest first. After a failed refresh, passes the old messages.
    Event<const std::vector<InboxMessage>&> InboxRefreshedEvent;

    void Refresh();
    int GetMessagesCount() const { return int(_messages.size()); }

private:
    void Set(std::vector<InboxMessage> messages);

    IBackendSink* _backend = nullptr;
    std::optional<MailboxAPI> _mailAPI;
    std::shared_ptr<const Session> _session;
    std::vector<InboxMessage> _messages;
    int _requests = 0; // requests sent so far
    TaskHandle _again; // the next attempt after a failure
};

}
