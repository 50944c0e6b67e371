#include "hud/widgets/popups.h"

#include "fishing/effects/special_fx_bank.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_particle.h"
#include "ui/orvel_icon.h"

namespace tidewake {

void PopupView::SetupPopup(OrvelCanvas& canvas, std::string title, std::string message) {
    _popup = &Add(WidgetPopup::Create(canvas, std::move(title), WidgetPopup::POPUP_SIZE_SMALL));
    _messageLabel = &OrvelLabel::Create(WidgetPopup::ContentStyle(), std::move(message));
    auto& picture = OrvelIcon::Create("Icons/iconMessagePrefab");
    _popup->Add(Column(picture, *_messageLabel));
    picture.SetSize(Fixed(6));
}

void PopupView::SetMessageText(std::string text, std::vector<TextArg> args) {
    _messageLabel->SetText(std::move(text), std::move(args));
}

AlertPopup& AlertPopup::Create(OrvelCanvas& canvas, std::string title, std::string message, std::string buttonLabel,
                               std::function<void()> onConfirm) {
    auto& view = OrvelView::Create<AlertPopup>(canvas);
    view.SetupPopup(canvas, std::move(title), std::move(message));
    if (onConfirm) view.Popup().AddButton(std::move(buttonLabel), std::move(onConfirm));
    return view;
}

void AlertPopup::Show(OrvelCanvas& canvas, std::string title, std::string message, std::string buttonLabel) {
    auto& view = Create(canvas, std::move(title), std::move(message), "", {});
    view.Popup().AddButton(std::move(buttonLabel), [&view] { view.Canvas()->Close(view); });
    canvas.Push(view);
}

ConfirmationPopup& ConfirmationPopup::Create(OrvelCanvas& canvas, std::string title, std::string message,
                                             std::string buttonNegativeLabel, std::function<void()> negativeAction,
                                             std::string buttonPositiveLabel, std::function<void()> positiveAction) {
    auto& view = OrvelView::Create<ConfirmationPopup>(canvas);
    view.SetupPopup(canvas, std::move(title), std::move(message));
    view.Popup().AddButton(std::move(buttonNegativeLabel), std::move(negativeAction),
                           OrvelSettings::ButtonNegativeStyle());
    view.Popup().AddButton(std::move(buttonPositiveLabel), std::move(positiveAction));
    return view;
}

ConfirmationPopup& ConfirmationPopup::Show(OrvelCanvas& canvas, std::string title, std::string message,
                                           std::string buttonNegativeLabel, std::function<void()> negativeAction,
                                           std::string buttonPositiveLabel, std::function<void()> positiveAction) {
    auto shown = std::make_shared<ConfirmationPopup*>();
    auto closing = [&canvas, shown](std::function<void()> action) {
        return [&canvas, shown, action = std::move(action)] {
            canvas.Close(**shown);
            if (action) action();
        };
    };
    *shown =
        &Create(canvas, std::move(title), std::move(message), std::move(buttonNegativeLabel),
                closing(std::move(negativeAction)), std::move(buttonPositiveLabel), closing(std::move(positiveAction)));
    canvas.Push(**shown);
    return **shown;
}

MessagePopup& MessagePopup::Create(OrvelCanvas& canvas, std::string title, std::string message,
                                   std::function<void()> onDismiss) {
    auto& view = OrvelView::Create<MessagePopup>(canvas);
    view.SetupPopup(canvas, std::move(title), std::move(message));
    if (onDismiss) {
        view.Popup().AddCloseButton(onDismiss);
        view.Popup().AddOutsideAction(std::move(onDismiss));
    }
    return view;
}

void MessagePopup::Show(OrvelCanvas& canvas, std::string title, std::string message, std::vector<TextArg> args) {
    auto& view = Create(canvas, std::move(title), "");
    view.SetMessageText(std::move(message), std::move(args));
    auto close = [&view] { view.Canvas()->Close(view); };
    view.Popup().AddCloseButton(close);
    view.Popup().AddOutsideAction(close);
    canvas.Push(view);
}

BlockingView& BlockingView::Create(OrvelCanvas& canvas, std::string message) {
    static const StyleRef BackgroundStyle = MenuStyles::Backdrop(OrvelSettings::DarkMask);
    auto& view = OrvelView::Create<BlockingView>(canvas);
    view.SetStyle(BackgroundStyle);
    OrvelLayout& rows = view.Add(OrvelLayout::Create(OrvelDirection::Vertical));
    rows.Add(OrvelSpacer::Create());
    rows.Add(OrvelLabel::Create(std::move(message)));
    rows.Add(WidgetParticle::Create(&SpecialFXBank::Instance().LoadingPFX, {0, 0, -0.5f})).Play();
    rows.Add(OrvelSpacer::Create());
    return view;
}

}
