#include "accounts_services/prompts/full_room_notice.h"

#include "app/session/game_context.h"
#include "app/shell/backend_context.h"
#include "app/shell/system_context.h"
#include "backend/token_manager.h"
#include "gamedata/game_parameters.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/popups.h"

namespace tidewake {

void FullRoomNotice::ShowIfFriendIsElsewhere(GameMenuContext& context) {
    std::string uid = context.System().TakeFollowedFriend();
    if (uid.empty()) return;
    const std::string& place = context.Game().GameParameters().GameStageConfig.Id;
    TokenManager& tokens = *context.Game().Backend().Token();
    auto compare = [&context, &place, &tokens](auto&, const std::vector<PlayerRecord>& players) {
        if (players.empty() || players[0].RoomID == tokens.LastConnectedRoom()) return;
        bool isGone = players[0].RoomID.empty();
        // If the friend is on another stage by now, show nothing: the message below says that the friend's room is
        // full.
        if (!isGone && players[0].GameStageID != place) return;
        context.DoWhenReady([&context, isGone] {
            MessagePopup::Show(context.Canvas(), isGone ? "txt_friendJoinOffline" : "txt_friendRoomFullTitle",
                               isGone ? "txt_friendJoinDescOffline" : "txt_friendRoomFullMessage");
        });
    };
    tokens.SearchPlayers({uid}, {context, compare}, Callback<>());
}

}
