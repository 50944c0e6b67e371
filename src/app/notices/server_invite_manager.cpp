#include "app/notices/server_invite_manager.h"

#include "backend/vrask_api.h"
#include "common/text_format.h"
#include "engine/device/files.h"
#include "engine/json.h"

namespace tidewake {

namespace {
constexpr const char* InvitationPrefKey = "Invitation";
}

std::string ServerInvitation::ToString() const {
    return FormatText("[ServerInvitation] JoinRoomId = {0}, JoinGameStageId = {1}, FromPlayerName = {2}, "
                      "LocationGameStageId = {3}",
                      {JoinRoomId, JoinGameStageId, FromPlayerName, LocationGameStageId});
}

ServerInviteManager& ServerInviteManager::Setup(DeepLinkManager& deepLinkManager,
                                                PushNotificationsManager& pushNotificationsManager) {
    auto handle = [this](const LinkData& data) { return HandleData(data); };
    deepLinkManager.Handlers.Register(*this, handle);
    pushNotificationsManager.CustomDataHandlers.Register(*this, handle);
    std::string stored = Preferences::GetString(InvitationPrefKey);
    if (ServerInvitation invitation; !stored.empty() && FromJson(stored, invitation)) _invitation = invitation;
    return *this;
}

bool ServerInviteManager::HandleData(const LinkData& data) {
    if (!data.contains(InvitationKey::JoinRoom) && !data.contains(InvitationKey::JoinGameStage)) return false;
    auto value = [&](const char* key) { return data.contains(key) ? data.at(key) : ""; };
    _invitation = {value(InvitationKey::JoinRoom), value(InvitationKey::JoinGameStage), value(InvitationKey::Sender),
                   value(InvitationKey::GameStageID)};
    Store();
    ServerInvitationReceivedEvent.Raise(*_invitation);
    return true;
}

void ServerInviteManager::Store() {
    Preferences::SetString(InvitationPrefKey, ToJson(*_invitation));
    Preferences::Commit();
}

void ServerInviteManager::PutOff() {
    if (!_invitation) return;
    _invitation->IsPutOff = true;
    Store();
}

void ServerInviteManager::ClearInvitation() {
    _invitation.reset();
    Preferences::DeleteKey(InvitationPrefKey);
    Preferences::Commit();
}

}
