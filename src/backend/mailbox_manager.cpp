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
    _again.Stop();
    auto isLatest = [this, request = ++_requests] { return request == _requests; };
    _mailAPI->Get(*_session,
                  {*this,
                   [this, isLatest](const PlayerInbox& inbox) {
                       if (isLatest()) Set(inbox.Messages); // an older list may contain messages that were opened since
                   }},
                  {*this, [this, isLatest](const BackendRequest& request) {
                       InboxRefreshedEvent.Raise(_messages); // the old list is still valid
                       // Retry, because the player can't: the inbox button is hidden while the list is empty.
                       if (isLatest() && request.GetStatusCode() != 401)
                           After(_again, RealSeconds(5), [this] { Refresh(); });
                       _backend->Error(*_mailAPI, request);
                   }});
}

void MailboxManager::Set(std::vector<InboxMessage> messages) {
    _messages = std::move(messages);
    std::ranges::stable_sort(_messages, std::greater(), &InboxMessage::CreationTime);
    InboxRefreshedEvent.Raise(_messages);
}

}
