#include "accounts_services/sign_in/enter_email_popup.h"

#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_popup.h"

namespace tidewake {

EnterEmailPopup& EnterEmailPopup::Create(MenuContext& context, std::function<void()> onPopupDismiss,
                                         std::function<void(const std::string&)> onEmailEntered) {
    static const StyleRef DescriptionStyle = MenuStyles::Paragraph(OrvelSettings::FontSmallParagraph);
    static const StyleRef ErrorStyle = MenuStyles::Text(
        {.Font = OrvelSettings::FontSmallParagraph, .Alignment = OrvelAlign::TopLeft, .Color = Color{1, 0, 0, 1}});

    auto& view = OrvelView::Create<EnterEmailPopup>(context.Canvas());
    view._onEmailEntered = std::move(onEmailEntered);
    WidgetPopup& popup =
        view.Add(WidgetPopup::Create(context.Canvas(), "txt_enterEmailPopupTitle", WidgetPopup::POPUP_SIZE_SMALL));
    popup.AddCloseButton(onPopupDismiss);
    popup.AddOutsideAction(std::move(onPopupDismiss));
    OrvelLayout& rows = popup.Add(OrvelLayout::Create(DescriptionStyle, OrvelDirection::Vertical));
    rows.Add(OrvelLabel::Create(DescriptionStyle, "txt_enterEmailPopupMessage"));
    rows.Add(OrvelSpacer::Create());
    view._input = &rows.Add(OrvelTextField::Create("")).ForceLowercase().SetMaxChars(64).UseEmailKeyboard();
    view._input->SetSize(Fixed(MenuConstants::TextFieldHeight));
    view._error = &rows.Add(OrvelLabel::Create(ErrorStyle, "txt_enterEmailPopupError"));
    view._error->SetVisible(false);
    view._input->SubmitWith(popup.AddButton("txt_continue", [&view] { view.OnSubmitButtonClicked(); }));
    popup.SetVerticalOffset(5);
    view._input->ShowKeyboard();
    return view;
}

void EnterEmailPopup::OnSubmitButtonClicked() {
    std::string email = _input->GetText();
    _error->SetVisible(email.empty());
    if (!email.empty()) _onEmailEntered(email);
}

}
