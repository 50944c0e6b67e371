#include "backend/mailbox_api.h"

#include "common/localization.h"

namespace tidewake {

void InboxMessage::AfterReading() { CreationTime = TimeUtil::Parse(Creation, TimeUtil::InvalidDate); }

void MailboxAPI::Get(const Session& session, Callback<const PlayerInbox&> onSuccess, RequestFailed onError) const {
    Send({.Path = "/inbox/{0}", .Ids = {session.Uid}, .Login = &session, .Expected = {200, 404}}, onError,
         Reads<PlayerInbox>(onSuccess));
}

}
