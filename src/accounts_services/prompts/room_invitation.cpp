#include "accounts_services/prompts/room_invitation.h"

#include "app/notices/server_invite_manager.h"
#include "app/session/client_context.h"
#include "app/session/clients_manager.h"
#include "app/session/game_context.h"
#include "app/shell/backend_context.h"
#include "app/shell/system_context.h"
#include "backend/token_manager.h"
#include "common/localization.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/popups.h"

namespace tidewake {

// True if the player is already where the invitation leads, or if the inviting player has come to this room.
static bool IsHere(const GameContext& game, const ServerInvitation& invitation) {
    const std::string& room = invitation.JoinRoomId; // the id of a room, or of a player in it
    if (room.empty()) return invitation.JoinGameStageId == game.GameParameters().GameStageConfig.Id;
    return room == game.Backend().Token()->LastConnectedRoom() || game.ClientContext().ClientsManager().GetClient(room);
}

// Returns false if another invitation has arrived while this one was shown. The new one is shown next.
static bool IsLatest(const GameContext& game, const ServerInvitation& invitation) {
    const auto& latest = game.System().ServerInviteManager().Invitation();
    return latest && latest->JoinRoomId == invitation.JoinRoomId &&
           latest->JoinGameStageId == invitation.JoinGameStageId;
}

// Asks whether to follow the invitation now. If the player puts it off, the game keeps the invitation and follows it at
// its next start, unless the inviting player comes to the same room before that.
static void Ask(GameMenuContext& context, const ServerInvitation& invitation) {
    GameContext& game = context.Game();
    auto clear = [&game, invitation] {
        if (IsLatest(game, invitation)) game.System().ServerInviteManager().ClearInvitation();
    };
    if (IsHere(game, invitation)) return clear();
    auto join = [&game, invitation, clear] {
        clear();
        if (IsHere(game, invitation)) return; // the inviting player has joined while the popup was open
        if (!invitation.JoinRoomId.empty())
            game.ConnectToRoom(invitation.JoinRoomId);
        else if (!invitation.JoinGameStageId.empty())
            game.ConnectToGameStage(invitation.JoinGameStageId);
    };
    auto stay = [&game, invitation] {
        if (IsLatest(game, invitation)) game.System().ServerInviteManager().PutOff();
    };
    auto& popup = ConfirmationPopup::Show(context.Canvas(), "txt_joinServerInviteTitle",
                                          "txt_joinServerInviteDescriptionNoDetails", "txt_joinServerInviteCancelLabel",
                                          stay, "txt_joinServerInviteConfirmLabel", join);
    auto close = [&popup, stay] {
        stay();
        popup.Canvas()->Close(popup);
    };
    popup.Popup().AddCloseButton(close);
    popup.Popup().AddOutsideAction(close);
    if (invitation.LocationGameStageId.empty()) return;
    const GameStageConfig* stage = game.Databases().GameStageDB().GetGameStageConfig(invitation.LocationGameStageId);
    if (!stage) return;
    std::string place = game.Localization().GetString(stage->TitleId());
    if (invitation.FromPlayerName.empty())
        popup.SetMessageText("txt_joinServerInviteDescription", {place});
    else
        popup.SetMessageText("txt_joinServerInviteDescriptionWithPlayerName",
                             {Typed{invitation.FromPlayerName}, place});
}

void RoomInvitationPrompt::AskWhenInvited(GameMenuContext& context) {
    ServerInviteManager& invitations = context.System().ServerInviteManager();
    auto ask = [&context](const ServerInvitation& invitation) {
        context.DoWhenReady([&context, invitation] { Ask(context, invitation); });
    };
    invitations.ServerInvitationReceivedEvent.Join(context, ask);
    // An invitation may have arrived before this session, or the player had not answered it when the connection was
    // lost.
    if (invitations.Invitation() && !invitations.Invitation()->IsPutOff) ask(*invitations.Invitation());
    context.Game().ClientContext().ClientsManager().ReceiveClientInfoEvent.Join(
        context, [&context, &invitations](uint64_t, const ClientInfo&) { // the inviting player may join later
            if (invitations.Invitation() && IsHere(context.Game(), *invitations.Invitation()))
                invitations.ClearInvitation();
        });
}

}
