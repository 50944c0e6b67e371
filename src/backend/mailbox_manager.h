// The messages that wait for who is logged in.
#pragma once

#include "backend/backend_sink.h"
#include "backend/mailbox_api.h"
#include "engine/component.h"

namespace tidewake {

class MailboxManager : public Component {
public:
    MailboxManager& Setup(IBackendSink& backend, MailboxAPI mailAPI, std::shared_ptr<const Session> session);
    Event<const std::vector<InboxMessage>&> InboxRefreshedEvent; // newest first; after a failure as before

    void Refresh();
    int GetMessagesCount() const { return int(_messages.size()); }

private:
    void Set(std::vector<InboxMessage> messages);

    IBackendSink* _backend = nullptr;
    std::optional<MailboxAPI> _mailAPI;
    std::shared_ptr<const Session> _session;
    std::vector<InboxMessage> _messages;
    int _questions = 0; // so far
    TaskHandle _again;  // after a failure
};

}
