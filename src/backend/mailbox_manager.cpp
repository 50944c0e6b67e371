#include "backend/mailbox_manager.h"

namespace tidewake {

MailboxManager& MailboxManager::Setup(IBackendSink& backend, MailboxAPI mailAPI,
                                      std::shared_ptr<const Session> session) {
    _backend = &backend;
    _mailAPI.emplace(std::move(mailAPI));
    _session = std::move(session);
    return *this;
}

void MailboxManager::Refresh() {
    _mailAPI->Get(*_session, {*this, [this](const PlayerInbox& inbox) { Set(inbox.Messages); }},
                  {*this, [this](const BackendRequest& request) {
                       InboxRefreshedEvent.Raise(_messages); // they are still there
                       _backend->Error(*_mailAPI, request);
                   }});
}

void MailboxManager::Set(std::vector<InboxMessage> messages) {
    _messages = std::move(messages);
    std::ranges::stable_sort(_messages, std::greater(), &InboxMessage::CreationTime);
    InboxRefreshedEvent.Raise(_messages);
}

}
