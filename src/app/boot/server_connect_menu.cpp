#include "app/boot/server_connect_menu.h"

#include "app/boot/dev_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "ui/orvel_button.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_scroller.h"
#include "ui/orvel_text_field.h"
#include "ui/orvel_viewport.h"

#include <charconv>

namespace tidewake {

namespace {

constexpr float GAP = 0.75f;

const StyleRef BackgroundStyle = MenuStyles::Backdrop(OrvelSettings::ColorPanel);
const StyleRef HistoryButtonStyle =
    OrvelStyle::On(OrvelSettings::ButtonSpecialStyle(), [](OrvelStyleData& data, const OrvelWidgetState&) {
        data.ButtonLabelStyle = MenuStyles::SmallLabel();
        data.Margin = OrvelSpacingInfo(Fixed(0.3f));
    });

OrvelSpacer& Gap() { return OrvelSpacer::Create(Fixed(GAP)); }

OrvelLayout& Row(float height) {
    OrvelLayout& row = OrvelLayout::Create(OrvelDirection::Horizontal);
    row.SetSize(Fixed(height));
    return row;
}

}

ServerConnectMenuView& ServerConnectMenuView::Create(OrvelCanvas& canvas, const std::vector<std::string>& addresses) {
    auto& view = OrvelView::Create<ServerConnectMenuView>(canvas);
    view.Setup(addresses);
    return view;
}

void ServerConnectMenuView::Setup(const std::vector<std::string>& addresses) {
    SetStyle(BackgroundStyle);
    OrvelLayout& outer =
        Add(OrvelSpacer::Create(OrvelSettings::PanelStyle())).Add(OrvelLayout::Create(OrvelDirection::Vertical));
    outer.SetSize(Fluid(2));
    OrvelLayout& rows = outer.Add(OrvelLayout::Create(OrvelDirection::Vertical));
    rows.SetPadding(Fixed(GAP));

    rows.Add(OrvelLabel::Create("ENTER SERVER IP")).SetSize(Fixed(3));
    rows.Add(Gap());
    OrvelLayout& heads = rows.Add(Row(2.25f));
    heads.Add(OrvelLabel::Create(MenuStyles::SmallLabel(), "History:")).SetAlignment(OrvelAlign::Left);
    heads.Add(OrvelLabel::Create(MenuStyles::SmallLabel(), "Number of clients:"))
        .SetPadding(Fixed(0.4f), Fixed(0))
        .SetAlignment(OrvelAlign::Right);
    ClientCountInput = &heads.Add(OrvelTextField::Create("")).SetMaxChars(1);
    ClientCountInput->SetMargin(Fixed(0.3f), Fixed(0)).SetSize(Fixed(MenuConstants::TextFieldHeight));
    rows.Add(Gap());
    rows.Add(CreateServerAddressesWidget(addresses));
    rows.Add(Gap());

    OrvelLayout& entry = rows.Add(Row(3));
    _serverAddressInput = &entry.Add(OrvelTextField::Create("")).SetMaxChars(40);
    if (!addresses.empty()) _serverAddressInput->SetText(addresses[0]);
    entry.Add(Gap());
    OrvelButton& clear = entry.Add(OrvelButton::Create());
    clear.SetConstraint(OrvelConstraint::Square).SetSize(Fixed(3));
    clear.Add(OrvelIcon::Create(OrvelSettings::IconWhiteX)).SetMargin(Fixed(0.4f));
    clear.AddCallback([this] { _serverAddressInput->ClearText(); });
    rows.Add(Gap());
    OrvelButton& connect = rows.Add(OrvelButton::Create("CONNECT"));
    connect.AddCallback([this] { ServerAddressSelectedEvent.Raise(std::string(_serverAddressInput->GetText())); })
        .SetSize(Fixed(MenuConstants::ButtonHeight));
    for (OrvelTextField* field : {ClientCountInput, _serverAddressInput}) field->SubmitWith(connect);
}

OrvelWidget& ServerConnectMenuView::CreateServerAddressesWidget(const std::vector<std::string>& addresses) {
    OrvelSpacer& panel = OrvelSpacer::Create(OrvelSettings::PanelInsertStyle());
    OrvelScroller& list = panel.Add(OrvelViewport::Create()).Add(OrvelScroller::Create(OrvelDirection::Vertical, 7.5f));
    for (const std::string& address : addresses)
        list.Add(OrvelButton::Create(HistoryButtonStyle, address + (address == LocalAddress() ? " (current ip)" : "")))
            .AddCallback([this, address] { ServerAddressSelectedEvent.Raise(address); })
            .SetSize(Fixed(4.1f));
    return panel;
}

ServerConnectMenuController& ServerConnectMenuController::Setup(DevContext& context, OrvelCanvas& canvas) {
    _context = &context;
    _canvas = &canvas;
    return *this;
}

void ServerConnectMenuController::ShowConnectMenu(const std::vector<std::string>& addresses, int clientCount) {
    _view = ServerConnectMenuView::Create(*_canvas, addresses);
    _view->ServerAddressSelectedEvent.Join(*this, &ServerConnectMenuController::OnConnectButtonClicked);
    _view->ClientCountInput->SetText(std::to_string(clientCount));
    _canvas->Push(*_view);
}

void ServerConnectMenuController::OnConnectButtonClicked(const std::string& ip) {
    if (ip.empty() || !_view.Live()) return;
    std::string address = ip; // a copy, because ip may belong to the view that is closed below
    const std::string& text = _view->ClientCountInput->GetText();
    int count = 1;
    if (std::from_chars(text.data(), text.data() + text.size(), count).ec != std::errc()) count = 1;
    _canvas->Close(*_view);
    _context->LoadGame(address, std::max(1, count));
}

}
