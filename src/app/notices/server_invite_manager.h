// An invitation into a room, out of a link or a push message. It waits until the player has answered it.
#pragma once

#include "app/notices/push_notifications_manager.h"

namespace tidewake {

struct ServerInvitation {
    std::string JoinRoomId;
    std::string JoinGameStageId; // when no room is given
    std::string FromPlayerName;
    std::string LocationGameStageId; // where the inviting player is

    std::string ToString() const;
    void Fields(auto& field) {
        field("JoinRoomId", JoinRoomId);
        field("JoinGameStageId", JoinGameStageId);
        field("FromPlayerName", FromPlayerName);
        field("LocationGameStageId", LocationGameStageId);
    }
};

class ServerInviteManager : public Component {
public:
    ServerInviteManager& Setup(DeepLinkManager& deepLinkManager, PushNotificationsManager& pushNotificationsManager);

    const std::optional<ServerInvitation>& Invitation() const { return _invitation; }
    bool IsUnasked = false; // it has come, and no session has put it to the player yet
    void ClearInvitation();
    Event<const ServerInvitation&> ServerInvitationReceivedEvent;

private:
    bool HandleData(const LinkData& data);

    std::optional<ServerInvitation> _invitation;
};

}
