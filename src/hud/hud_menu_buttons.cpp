#include "hud/hud_menu_buttons.h"

#include "accounts_services/account/support_menu.h"
#include "accounts_services/account/user_account_menu.h"
#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "common/device_util.h"
#include "economy/missions/mission_menu.h"
#include "economy/shop/player_shop_manager.h"
#include "economy/shop/shop_menu_controller.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/sharing_util.h"
#include "hud/settings/settings_menu.h"
#include "hud/stages/choose_game_stage_menu.h"

namespace tidewake {

std::vector<HudMenuButton> CreateMenuButtons(GameMenuContext& context) {
    auto opens = [&context](auto& (*create)(GameMenuContext&)) {
        return [&context, create] { context.Canvas().Push(create(context)); };
    };
    PlayerShopManager& shop = context.Game().Player().ShopManager();
    MissionManager& missions = context.Game().MissionManager();
    return {
        {HudMenuButtonId::Mission, 80, "txt_hudMenuMissionButton", "Icons/iconMissionPrefab",
         [&context] { MissionMenuView::Show(context); },
         [&missions] {
             int count = missions.GetRedeemableCount();
             return count ? std::to_string(count) : "";
         }},
        {HudMenuButtonId::Shop, 90, "txt_hudMenuShopButton", "Icons/iconShopPrefab",
         [&context] { context.Shop().Show(); }, [&shop] { return shop.HasNewOffer() ? "!" : ""; }},
        {HudMenuButtonId::ChooseGameStage, 60, "txt_hudMenuChangeLocationButton", "Icons/iconMapPrefab",
         opens(ChooseGameStageMenuView::Create)},
        {HudMenuButtonId::UserAccount, 100, "txt_hudMenuAccountButton", "Icons/iconAccountPrefab",
         opens(UserAccountMenuView::Create)},
        {HudMenuButtonId::Support, 110, "txt_hudMenuSupportButton", "Icons/iconSupportPrefab",
         [&context] { SupportContact::Open(context); }},
        {HudMenuButtonId::Discord, 120, "txt_hudMenuDiscordButton", "Icons/iconDiscordPrefab",
         [&context] { SharingUtil::OpenLink(context.Canvas(), DeviceUtil::WebPage("/community")); }},
        {HudMenuButtonId::Settings, 130, "txt_hudMenuSettingsButton", "Icons/iconOptionsPrefab",
         opens(SettingsMenuView::Create)},
    };
}

}
