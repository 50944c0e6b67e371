#include "hud/chat/widget_chat_game_overlay.h"

#include "app/session/game_context.h"
#include "common/text_format.h"
#include "hud/chat/chat_manager.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/menu_styles.h"
#include "protocol/chat_messages.h"
#include "ui/orvel_viewport.h"

namespace tidewake {

namespace {

constexpr int MOST_LINES = 200;

const StyleRef BackgroundStyle = MenuStyles::Backdrop(OrvelSettings::ColorPanel);
const StyleRef LineTextStyle = MenuStyles::Text({.Font = OrvelSettings::FontSmallParagraph,
                                                 .Alignment = OrvelAlign::Left,
                                                 .Color = BLACK,
                                                 .Margin = {Fixed(0.8f), Fixed(0.4f)}});
const StyleRef LineStyle = OrvelStyle::On(LineTextStyle, [](OrvelStyleData& data, const OrvelWidgetState&) {
    data.BackgroundRendererDescriptor = Slice9(OrvelSettings::Slice9Background);
    data.BackgroundMargin = OrvelSpacingInfo(Fixed(-0.5f), Fixed(-0.3f));
});
const StyleRef VeilStyle =
    MenuStyles::Box({.Background = Slice9(OrvelSettings::Slice9PanelInsert, BLACK.WithAlpha(0.45f))});
const StyleRef LockedStyle =
    MenuStyles::Text({.Color = WHITE, .Margin = {Fixed(1), Fixed(0.25f)}, .Offset = Vec3{0, 0, -1}});

// One chat message. Its height depends on the length of the text.
class ChatLine : public OrvelLabel {
protected:
    void LayoutChildsImpl() override {
        constexpr float AROUND = 0.8f; // sum of the margins above and below the text
        OrvelLabel::LayoutChildsImpl();
        if (OrvelTextRenderer* text = GetTextRenderer())
            SetSize(Fixed(text->GetTextMesh().Height() / Canvas()->Camera().ReferenceRatio + AROUND));
    }
};

}

WidgetChatGameOverlay& WidgetChatGameOverlay::Create(GameMenuContext& context) {
    auto& overlay = OrvelUtil::Create<WidgetChatGameOverlay>(OrvelSettings::DefaultStyle());
    overlay._context = &context;
    overlay._input = &OrvelTextField::Create(MenuStyles::TextInput(), "");
    overlay._input->SetMaxChars(NetworkMessageChatMessage::MOST_CHARACTERS).KeepEnabledAfterSubmit();
    overlay._input->OnTextInputSubmit.Join(overlay, &WidgetChatGameOverlay::Post);
    overlay._inputRow = &OrvelSpacer::Create(Fixed(3.5f));
    overlay._inputRow->Add(*overlay._input);
    overlay._inputRow->SetMargin(Fixed(0.4f));
    overlay._outsideButton = &OrvelButton::Create(OrvelSettings::TransparentStyle());
    overlay._outsideButton->AddCallback([&overlay] { overlay.SetVisible(false); });
    auto& panel = OrvelLayout::Create(BackgroundStyle, OrvelDirection::Vertical);
    panel.Add(overlay.CreateLog());
    panel.Add(*overlay._inputRow);
    overlay.Add(Column(panel, *overlay._outsideButton));
    context.Game().ChatManager().Events().ChatMessageReceivedEvent.Join(
        overlay, [&overlay](const std::string&, const std::string& name, const std::string& text) {
            if (!name.empty()) overlay.AddLine(name, text);
        });
    overlay.SetVisible(false);
    return overlay;
}

OrvelWidget& WidgetChatGameOverlay::CreateLog() {
    _log = &OrvelSpacer::Create();
    _log->SetMargin({Fixed(0.4f), Fixed(0), Fixed(0.4f), Fixed(0.4f)});
    _scroller = &_log->Add(OrvelViewport::Create(MenuStyles::ShortList))
                     .Add(OrvelScroller::Create(OrvelDirection::Vertical, 10.5f));
    _scroller->FillFromEnd(); // the latest message is at the bottom, next to the text field
    return *_log;
}

void WidgetChatGameOverlay::AddLine(const std::string& name, const std::string& text) {
    auto& line = _scroller->Add(OrvelUtil::Create<ChatLine>(LineStyle));
    line.SetText("<b>{0}:</b> {1}", {Typed{name}, Typed{text}}).SetAutoSizing(false);
    if (int(_scroller->GetChilds().size()) > MOST_LINES) _scroller->GetChilds().front()->Destroy();
}

void WidgetChatGameOverlay::Post(const std::string& typed) {
    std::string text = StringUtil::Trim(typed);
    if (text.empty()) return;
    _context->Game().ChatManager().PostChatMessage(text);
    _input->ClearText();
    _scroller->ScrollToRatio(1, 0);
}

void WidgetChatGameOverlay::ApplyVisibility(bool visible) {
    OrvelWidget::ApplyVisibility(visible);
    if (visible == std::exchange(_isShown, visible)) return;
    if (visible) {
        _outsideButton->SetClickTriggerOnEscape();
        UpdateLockState();
        _scroller->ScrollToRatio(1, 0); // to the latest message
        if (!_lockedLabel) _input->ShowKeyboard();
    } else {
        _outsideButton->RemoveClickTrigger();
        _input->CloseKeyboard();
    }
    ChatVisibilityChangedEvent.Raise(visible);
}

void WidgetChatGameOverlay::UpdateLockState() {
    bool isLocked = !_context->Game().IsVIP();
    if (isLocked == bool(_lockedWidget)) return;
    _inputRow->SetInteractableRecursive(!isLocked);
    _log->SetInteractable(!isLocked);
    if (!isLocked) {
        std::exchange(_lockedWidget, nullptr)->Destroy();
        std::exchange(_lockedLabel, nullptr)->Destroy();
        return;
    }
    _lockedWidget = &_log->Add(OrvelPivot::Create({0, 0, -1}));
    _lockedWidget->SetStyle(VeilStyle);
    _lockedWidget->Add(OrvelIcon::Create("Icons/iconLockPrefab")).SetMargin(Fluid(0.4f));
    _lockedLabel = &_inputRow->Add(OrvelLabel::Create(LockedStyle, "txt_chatLockedPlayerVIP"));
}

}
