#include "accounts_services/account/support_menu.h"

#include "app/session/client_context.h"
#include "app/session/game_context.h"
#include "app/shell/backend_context.h"
#include "common/device_util.h"
#include "common/game_version.h"
#include "engine/setting.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/menu/sharing_util.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_popup.h"
#include "ui/orvel_icon.h"

namespace tidewake {

// The operator's e-mail address: the SUPPORT setting or, without it, support@ followed by the server's name. Empty if
// the server has only an IP address.
static std::string SupportAddress(GameMenuContext& context) {
    if (const char* address = std::getenv(Setting::SUPPORT)) return address;
    const std::string& server = context.Game().Backend().Manager().BackendServerAddress();
    bool hasName = std::ranges::any_of(server, [](char c) { return std::isalpha(uint8_t(c)); });
    return hasName ? "support@" + server : ""; // if empty, the player fills in the recipient
}

std::string SupportContact::CreateContactUsLink(GameMenuContext& context) {
    constexpr const char* LineBreak = "%0D%0A";
    const LocalizationManager& texts = context.Game().Localization();
    std::string link = FormatText(
        "?subject={0}&body={1}{2}{2}{2}---------------------------{2}ID: {3}{2}Version: {4}{2}Device: {5}{2}OS: {6}",
        {texts.GetString("txt_supportMenuEmailTitle"), texts.GetString("txt_supportMenuEmailBody"), LineBreak,
         context.Game().PlayerUID(), texts.GetString("txt_supportMenuEmailVersion", {GameVersion::GetGameVersion()}),
         DeviceUtil::ModelName(), DeviceUtil::SystemName()});
    std::string encoded;
    for (char c : link) encoded += c == ' ' ? std::string("%20") : std::string(1, c);
    return "mailto:" + SupportAddress(context) + encoded;
}

void SupportContact::Open(GameMenuContext& context) {
    if (context.Game().Backend().CurrentUser()->HasTag("tester"))
        context.Canvas().Push(SupportMenuView::Create(context));
    else
        SharingUtil::OpenLink(context.Canvas(), CreateContactUsLink(context));
}

SupportMenuView& SupportMenuView::Create(GameMenuContext& context) {
    auto& view = OrvelView::Create<SupportMenuView>(context.Canvas());
    auto& popup = WidgetPopup::CreateClosable(view, "txt_supportMenuTitle", WidgetPopup::POPUP_SIZE_SMALL);
    auto& contact = OrvelButton::Create("txt_supportMenuContactUsButton");
    contact.AddCallback(
        [&context] { SharingUtil::OpenLink(context.Canvas(), SupportContact::CreateContactUsLink(context)); });
    contact.SetSize(Fixed(MenuConstants::ButtonHeight));
    MenuStyles::AddIconAtLeft(contact, "Icons/iconSupportPrefab");
    contact.Add(OrvelIcon::Create("Icons/iconExternalPrefab")).SetAlignment(OrvelAlign::Right).SetMargin(Fixed(0.5f));
    GameContext& game = context.Game();
    auto user = game.Backend().CurrentUser();
    auto data = [](std::string text) -> OrvelLabel& { return OrvelLabel::Create(WidgetPopup::ContentStyle(), text); };
    popup.Add(Column(
        contact, OrvelSpacer::Create(),
        Row(data(FormatText("Ironquay: {0}\nBrinehall: {1}\n", {game.Backend().Manager().BackendServerAddress(),
                                                                game.ClientContext().GetServerEndPointAddress()})),
            data(FormatText("ClientID: {0}\nPlayerName: {1}\nUID: {2}\n",
                            {std::to_string(game.ClientId()), Typed{user ? user->PlayerName : "(no player name)"},
                             user ? user->Uid : "(no uid)"}))),
        OrvelSpacer::Create()));
    return view;
}

}
