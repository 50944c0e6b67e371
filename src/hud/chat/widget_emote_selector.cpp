#include "hud/chat/widget_emote_selector.h"

#include "app/session/game_context.h"
#include "app/shell/backend_context.h"
#include "gamedata/game_databases.h"
#include "hud/chat/chat_manager.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/menu_styles.h"

namespace tidewake {

namespace {

constexpr float ButtonSize = 3, BOX_WIDTH = 8; // layout units
constexpr float MOVING = 0.2f;                 // seconds that the list takes to open or close

const StyleRef EmoteBoxStyle =
    MenuStyles::Box({.Background = Slice9("Slice9/Slice9DarkPrefab"), .Padding = OrvelSpacingInfo(Fixed(0.05f))});
const StyleRef ChatButtonLabelStyle = MenuStyles::Paragraph(OrvelSettings::FontMediumParagraph);
const StyleRef ChatButtonStyle =
    OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const OrvelWidgetState&) {
        data.ButtonBackgroundRendererDescriptor = data.PressedBackgroundRendererDescriptor =
            Slice9(OrvelSettings::Slice9Background);
        data.ButtonLabelStyle = ChatButtonLabelStyle;
    });

}

WidgetEmoteSelector& WidgetEmoteSelector::Create(GameMenuContext& context) {
    auto& selector = OrvelUtil::Create<WidgetEmoteSelector>(OrvelSettings::DefaultStyle());
    selector._context = &context;
    selector._emoteBoxPivot = &selector.Add(OrvelPivot::Create({0, 0, -3}));
    auto& box = OrvelLayout::Create(EmoteBoxStyle, OrvelDirection::Vertical);
    auto add = [&](const std::string& text, std::function<void()> action) {
        auto& button = box.Add(OrvelButton::Create(text));
        button.AddCallback([&selector, action] {
            selector.Hide();
            action();
        });
        button.SetMargin(Fixed(0.05f)).SetPadding(Fixed(0.5f));
        selector._buttons.push_back(&button);
    };
    for (const ChatConfig& emote : context.Game().ChatManager().GetConfigs())
        add(emote.Id, [&selector, id = emote.HashedId()] { selector.EmoteSelectedEvent.Raise(id); });
    add("...", [&selector] { selector.ChatSelectedEvent.Raise(); });
    selector._buttons.back()->SetStyle(ChatButtonStyle);
    box.SetSize(Fixed(BOX_WIDTH));
    auto& row = Row(OrvelSpacer::Create(), box, OrvelSpacer::Create());
    row._activeLayoutWarning = false;
    row.SetSize(Fixed(ButtonSize * float(selector._buttons.size())));
    selector._emoteBoxPivot->Add(Column(row, OrvelSpacer::Create()))._activeLayoutWarning = false;
    selector._emoteBoxPivot->SetVisible(false);
    return selector;
}

void WidgetEmoteSelector::Show() {
    GameContext& game = _context->Game();
    std::shared_ptr<User> me = game.Backend().CurrentUser();
    _buttons.back()->SetVisible(!game.Databases().KeyValueDB().Get(KeyValue::ChatForTesterOnly, true) ||
                                (me && me->HasTag("tester")));
    if (_emoteBoxTween || IsOpen()) return;
    Canvas()->Input()->RegisterListenerToKey(*this, KeyCode::Escape);
    _emoteBoxPivot->SetVisible(true);
    _emoteBoxTween =
        Tweens::Between(*this, MOVING, 0.f, 1.f, [this](float scale) { _emoteBoxPivot->SetScale({scale, scale, 1}); });
}

void WidgetEmoteSelector::Hide() {
    if (_emoteBoxTween || !IsOpen()) return;
    UnregisterInput();
    _emoteBoxTween = Tweens::Between(*this, MOVING, 1.f, 0.f, [this](float scale) {
                         _emoteBoxPivot->SetScale({scale, scale, 1});
                     }).Then([this] { _emoteBoxPivot->SetVisible(false); });
}

bool WidgetEmoteSelector::HandleFinger(const FingerRef& finger) {
    if (!IsOpen()) return false;
    for (OrvelButton* button : _buttons)
        if (button->IsVisible() && button->TouchIsInZone(finger->Touch) && button->HandleFinger(finger)) return true;
    Hide(); // a touch outside closes the list, and still controls the boat
    return false;
}

bool WidgetEmoteSelector::HandleKey(const KeystrokeRef&) {
    if (_context->IsSeaCovered()) return false;
    Hide();
    return true;
}

void WidgetEmoteSelector::UnregisterInput() {
    if (Canvas() && Canvas()->Input()) Canvas()->Input()->UnregisterListenerFromKey(*this, KeyCode::Escape);
}

}
