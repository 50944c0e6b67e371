#include "hud/widget_hud_avatar_tray.h"

#include "accounts_services/friends/social_manager.h"
#include "app/session/client_context.h"
#include "app/session/clients_manager.h"
#include "app/session/game_context.h"
#include "common/mathfx.h"
#include "fishing/gear/kit_manager.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_avatar_icon.h"
#include "ui/orvel_icon.h"

namespace tidewake {

static constexpr float ButtonSize = 4; // layout units

static OrvelLabel& CreateName(auto text, Color color = WHITE) {
    auto& label = OrvelLabel::Create(MenuStyles::Text({.Font = OrvelSettings::FontVerySmallLabel, .Color = color}),
                                     std::move(text));
    label.SetWordWrapping(false).SetAutoSizing(true, 2, 11);
    return label;
}

WidgetHudAvatarTray& WidgetHudAvatarTray::Create(GameMenuContext& context) {
    auto& tray = OrvelUtil::Create<WidgetHudAvatarTray>(OrvelSettings::DefaultStyle());
    tray._context = &context;
    tray._scroller = &tray.Add(OrvelScroller::Create(OrvelDirection::Horizontal, 1));
    tray._scroller->SetIndicatorVisible(false);
    tray.FriendButton = &tray._scroller->Add(tray.CreateFriendButton());
    ClientsManager& clients = context.Game().ClientContext().ClientsManager();
    clients.ReceiveClientInfoEvent.Join(tray, [&tray](uint64_t, const ClientInfo& client) { tray.Show(client); });
    clients.ClientQuitEvent.Join(tray, [&tray, &clients](uint64_t, const ClientInfo& client) {
        if (clients.GetClient(client.Config.UID)) return; // the player has already reconnected
        auto gone = tray._clientWidgets.extract(client.Config.UID);
        if (gone) gone.mapped()->Destroy();
    });
    for (const std::shared_ptr<ClientInfo>& client : clients.GetClients()) tray.Show(*client);
    SocialEvents& social = context.Game().SocialManager().Events();
    social.FriendAddedEvent.Join(tray, [&tray](const Friend& added) { tray.RefreshClient(added.Uid); });
    social.FriendRemovedEvent.Join(tray, [&tray](const Friend& removed) { tray.RefreshClient(removed.Uid); });
    social.FriendListReceivedEvent.Join(tray, [&tray](const std::vector<Friend>& friends) {
        for (const Friend& known : friends) tray.RefreshClient(known.Uid);
    });
    return tray;
}

OrvelButton& WidgetHudAvatarTray::CreateFriendButton() {
    auto& button = OrvelButton::Create(OrvelSettings::TransparentStyle());
    auto& frame = OrvelIcon::Create("Icons/iconPlayerFramePrefab");
    frame.SetColor(Hex(0xfffdee));
    frame.Add(OrvelIcon::Create("Icons/iconFriendsPrefab")).SetMargin(Fixed(0.5f));
    frame.SetConstraint(OrvelConstraint::Square).SetSize(Fluid(4)); // the same size as the players' faces
    button.Add(Column(frame, CreateName("txt_friendsButton")));
    button.SetPadding(Fixed(0.2f), OrvelSize::Default()).SetSize(Fixed(ButtonSize));
    return button;
}

// Adds or updates a player's avatar. Does nothing until the player's name is known.
void WidgetHudAvatarTray::Show(const ClientInfo& client) {
    if (!client.User || !client.User->HasInfo()) return;
    OrvelButton*& button = _clientWidgets[client.Config.UID];
    if (!button) {
        button = &OrvelButton::Create(OrvelSettings::TransparentStyle());
        button->SetPadding(Fixed(0.2f), OrvelSize::Default()).SetSize(Fixed(ButtonSize));
        button->AddCallback([this, uid = client.Config.UID] {
            if (auto shown = _context->Game().ClientContext().ClientsManager().GetClient(uid))
                ClientAvatarClickedEvent.Raise(*shown);
        });
        _scroller->Insert(int(_scroller->GetChilds().size()) - 1, *button);
    }
    FillButton(*button, client);
}

void WidgetHudAvatarTray::FillButton(OrvelButton& button, const ClientInfo& client) {
    GameContext& game = _context->Game();
    const KitLoadout* loadout = game.KitManager().GetLoadout(client.ClientID);
    LoadoutConfigs gear = loadout ? loadout->Configs() : LoadoutConfigs();
    auto id = [](const GearConfig* config) { return config ? config->HashedId() : uint16_t(0); };
    auto& avatar =
        WidgetAvatarIcon::Create(game.Databases().GearDB(), id(gear[GoodsType::Fisher]), id(gear[GoodsType::Hat]), 0);
    avatar.SetMargin(Fixed(0.2f)).SetSize(Fluid(4)); // makes the frame as large as that of the Friends button
    auto& badge = OrvelIcon::Create("Icons/iconPlayerLevelPrefab");
    int level = game.Databases().PlayerLevelDB().GetLevel(game.GameParameters().GameModeConfig.ID, client.User->XP);
    badge.Add(OrvelLabel::Create(MenuStyles::SmallLabel(), std::to_string(level))).SetMargin(Fixed(0.3f));
    auto& corner = Row(Column(badge, OrvelSpacer::Create(1.5f)), OrvelSpacer::Create(1.5f));
    corner.SetMargin(Fixed(-0.4f)).SetZOffset(-1);
    avatar.Add(corner);
    bool isMe = client.Config.UID == game.PlayerUID(), isFriend = game.SocialManager().IsFriend(client.Config.UID);
    auto& name =
        CreateName(Typed{client.User->PlayerName}, ColorUtil::Parse(MenuConstants::ColorFromUsername(isMe, isFriend)));
    button.Clear();
    button.Add(Column(avatar, name));
}

void WidgetHudAvatarTray::RefreshClient(const std::string& uid) {
    if (auto client = _context->Game().ClientContext().ClientsManager().GetClient(uid)) Show(*client);
}

}
