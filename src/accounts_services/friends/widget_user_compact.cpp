#include "accounts_services/friends/widget_user_compact.h"

#include "app/session/client_context.h"
#include "app/session/clients_manager.h"
#include "app/session/game_context.h"
#include "common/game_date_time.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_avatar_icon.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_layout.h"

namespace tidewake {

static const StyleRef DetailsStyle = MenuStyles::Text({.Font = OrvelSettings::FontSmallParagraph,
                                                       .Alignment = OrvelAlign::Left,
                                                       .Color = BLACK,
                                                       .Padding = {Fixed(0.3f), Fixed(0)}});

WidgetUserCompact& WidgetUserCompact::Create(StyleRef style, GameMenuContext& context, std::shared_ptr<class User> user,
                                             bool showsLocation) {
    auto& card = OrvelUtil::Create<WidgetUserCompact>(std::move(style));
    card._context = &context;
    card._showsLocation = showsLocation;
    card.UpdatePlayerInfo(std::move(user));
    return card;
}

void WidgetUserCompact::UpdatePlayerInfo(std::shared_ptr<class User> user) {
    _user = std::move(user);
    Clear();
    GameContext& game = _context->Game();
    const LocalizationManager& texts = game.Localization();
    DateTime now = game.Time().UtcNow();
    // This room's list of clients is more up to date than the backend.
    bool isHere = game.ClientContext().ClientsManager().GetClient(_user->Uid) != nullptr;
    bool isOnline = isHere || _user->IsOnline(now);

    auto& avatar = WidgetAvatarIcon::Create(game.Databases().GearDB(), *_user);
    avatar.SetSize(Fixed(4));
    auto& badge = OrvelIcon::Create("Icons/iconPlayerLevelPrefab");
    badge.SetConstraint(OrvelConstraint::Square).SetSize(Fixed(3));
    badge
        .Add(OrvelLabel::Create(std::to_string(
            game.Databases().PlayerLevelDB().GetLevel(game.GameParameters().GameModeConfig.ID, _user->XP))))
        .SetMargin(Fixed(0.7f));

    auto& dot = OrvelIcon::Create(isOnline ? "Icons/iconOnlinePrefab" : "Icons/iconOfflinePrefab");
    dot.SetSize(Fixed(1));
    auto& name = OrvelLabel::Create(DetailsStyle, "{0} ({1})", {Typed{_user->PlayerName}, _user->Uid});
    auto& title = Row(dot, name);
    title.SetSize(Fluid(2));
    std::string seen = "txt_friendsOnline";
    if (!isOnline) {
        auto seconds = float(now.SecondsSince(_user->LastTimeSeenOnline()));
        seen = texts.GetString("txt_friendsLastSeen", {TimeUtil::FormatTime(texts, seconds, 1)});
    }
    auto& details = Row(OrvelLabel::Create(DetailsStyle, seen));
    const GameStageConfig* stage = nullptr;
    if (isOnline && _showsLocation)
        stage = isHere ? &game.GameParameters().GameStageConfig
                       : game.Databases().GameStageDB().GetGameStageConfig(_user->PlayerRecord->GameStageID);
    if (stage) details.Add(OrvelLabel::Create(DetailsStyle, texts.GetString(stage->TitleId()))).SetSize(Fluid(1.5f));
    auto& words = Column(title, details);
    words.SetPadding(Fixed(0.2f));
    Add(Row(avatar, badge, OrvelSpacer::Create(Fixed(0.5f)), words)).SetPadding(Fixed(0.2f));
}

}
