// Keeps the latest invitation from a link or a push message, even across restarts, until the player follows it or is in
// the same room as the inviting player.
#pragma once

#include "app/notices/push_notifications_manager.h"

namespace tidewake {

struct ServerInvitation {
    std::string JoinRoomId;
    std::string JoinGameStageId; // used if JoinRoomId is empty
    std::string FromPlayerName;
    std::string LocationGameStageId; // the stage where the inviting player is
    bool IsPutOff = false;           // declined for now, but kept for the next start of the program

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
