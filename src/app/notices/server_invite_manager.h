// An invitation into a room, out of a link or a push message. It waits until the player has answered it.
#pragma once

#include "app/notices/push_notifications_manager.h"

namespace tidewake {

struct ServerInvitation {
    std::string JoinRoomId;
    std::string JoinGameStageId; // when no room is given
    std::string FromPlayerName;
    std::string LocationGameStageId; // where the inviting player is
    bool IsPutOff = false;           // until the next start of the program

    std::string ToString() const;
    void Fields(auto& field) {
        field("JoinRoomId", JoinRoomId);
        field("JoinGameStageId", JoinGameStageId);
        field("FromPlayerName", FromPlayerName);
        field("LocationGameStageId", LocationGameStageId);
        field("IsPutOff", IsPutOff);
    }
};

class ServerInviteManager : public Component {
public:
    ServerInviteManager& Setup(DeepLinkManager& deepLinkManager, PushNotificationsManager& pushNotificationsManager);

    const std::optional<ServerInvitation>& Invitation() const { return _invitation; }
    void PutOff();
    void ClearInvitation();
    Event<const ServerInvitation&> ServerInvitationReceivedEvent;

private:
    bool HandleData(const LinkData& data);
    void Store();

    std::optional<ServerInvitation> _invitation;
};

}
