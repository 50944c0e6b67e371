#include "economy/inbox/inbox_menu.h"

#include "app/session/client_context.h"
#include "app/session/game_context.h"
#include "app/shell/backend_context.h"
#include "backend/mailbox_manager.h"
#include "common/game_date_time.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_loading.h"
#include "hud/widgets/widget_popup.h"
#include "ui/orvel_viewport.h"

namespace tidewake {

namespace {

const StyleRef NoMessageStyle = MenuStyles::Paragraph(OrvelSettings::FontMediumParagraph, OrvelAlign::Center),
               MessageTitleStyle = MenuStyles::Paragraph(OrvelSettings::FontVerySmallParagraph, OrvelAlign::Left),
               MessageBodyStyle = MenuStyles::Paragraph(OrvelSettings::FontSmallParagraph, OrvelAlign::Left);
const StyleRef MessageStyle =
    MenuStyles::Box({.Background = Slice9(OrvelSettings::Slice9Background), .Padding = OrvelSpacingInfo(Fixed(0.5f))});

}

void InboxMenuView::Show(GameMenuContext& context) {
    auto& view = OrvelView::Create<InboxMenuView>(context.Canvas());
    view._context = &context;
    auto& popup = WidgetPopup::CreateClosable(view, "txt_inboxMenuTitle", WidgetPopup::POPUP_SIZE_BIG);
    auto& viewport = popup.Add(OrvelViewport::Create(MenuStyles::ShortList));
    view._scroller = &viewport.Add(OrvelScroller::Create(OrvelDirection::Vertical, 6));
    view._loadingWidget = &viewport.Add(WidgetLoading::Create(4));
    context.Canvas().Push(view);
    MailboxManager& mailbox = *context.Game().Backend().MailboxManager();
    mailbox.InboxRefreshedEvent.Join(view, &InboxMenuView::RefreshMessages);
    mailbox.Refresh();
}

void InboxMenuView::RefreshMessages(const std::vector<InboxMessage>& messages) {
    if (OrvelWidget* loading = std::exchange(_loadingWidget, nullptr)) loading->Destroy();
    auto before = std::exchange(_messages, {});
    for (const InboxMessage& message : messages) {
        auto known = before.extract(message.Id);
        _messages[message.Id] = known ? known.mapped() : &_scroller->Add(CreateMessage(message));
    }
    for (auto& [id, gone] : before) gone->Destroy();
    if (_messages.empty() && !_noMessagesLabel) {
        _noMessagesLabel = &_scroller->Add(OrvelLabel::Create(NoMessageStyle, "txt_inboxMenuNoMessages"));
    } else if (!_messages.empty() && _noMessagesLabel) {
        std::exchange(_noMessagesLabel, nullptr)->Destroy();
    }
}

OrvelWidget& InboxMenuView::CreateMessage(const InboxMessage& message) {
    GameContext& game = _context->Game();
    auto& icon = OrvelIcon::Create("Icons/iconMailPrefab");
    icon.SetConstraint(OrvelConstraint::Square).SetMargin(Fixed(0.2f)).SetSize(Fixed(2.5f));
    std::string age =
        TimeUtil::FormatTime(game.Localization(), float(game.Time().UtcNow().SecondsSince(message.CreationTime)), 1);
    auto& body = OrvelLabel::Create(MessageBodyStyle, message.Body);
    body.SetSize(Fluid(2));
    auto& open = OrvelButton::Create("txt_inboxMessageOpen");
    open.AddCallback([&game, id = message.Id] { game.ClientContext().SendInboxOpenRequest(id); })
        .SetMargin(Fixed(0.1f))
        .SetSize(Fixed(MenuConstants::BigButtonHeight));
    auto& row = OrvelLayout::Create(MessageStyle, OrvelDirection::Horizontal);
    row.Add(
        Column(Row(icon, OrvelLabel::Create(MessageTitleStyle, "txt_inboxMessageTitle", {message.Title, age})), body));
    row.Add(open);
    return row;
}

}
