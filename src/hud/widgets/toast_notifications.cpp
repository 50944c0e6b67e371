#include "hud/widgets/toast_notifications.h"

#include "app/session/game_context.h"
#include "common/device_util.h"
#include "economy/reward_queue/reward_manager.h"
#include "engine/motion/tween.h"
#include "hud/game_hud_view.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/menu_styles.h"
#include "ui/orvel_icon.h"

namespace tidewake {

namespace {

constexpr float NOTCH = 2.5f; // additional height on phones with a notch, in layout units

const StyleRef BackgroundStyle =
    OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const OrvelWidgetState&) {
        data.BackgroundRendererDescriptor = data.ButtonBackgroundRendererDescriptor =
            data.PressedBackgroundRendererDescriptor = Slice9("Slice9/Slice9ToastPrefab");
        data.Padding = OrvelSpacingInfo(Fixed(0.5f), Fixed(0.8f), Fixed(0.3f), Fixed(0.3f));
        data.Margin = OrvelSpacingInfo(Fixed(-0.5f), Fixed(0), Fixed(0), Fixed(0));
    });
const StyleRef ToastTitleStyle = MenuStyles::Text({.Alignment = OrvelAlign::BottomLeft});
const StyleRef DescriptionStyle = MenuStyles::Paragraph(OrvelSettings::FontSmallParagraph, OrvelAlign::TopLeft);

}

float ToastNotificationWidget::ToastHeight() { return 6 + (DeviceUtil::HasNotch() ? NOTCH : 0); }

ToastNotificationWidget& ToastNotificationWidget::Create(std::string title, std::string description,
                                                         const std::string& iconName) {
    auto& toast = OrvelUtil::Create<ToastNotificationWidget>(OrvelSettings::DefaultStyle());
    toast.Pivot = &toast.Add(OrvelPivot::Create());
    toast.Button = &OrvelButton::Create(OrvelSettings::TransparentStyle()).SetAnimated(false);
    toast.Pivot->Add(Column(OrvelSpacer::Create(), *toast.Button));
    toast.Button->SetSize(Fixed(ToastHeight()));

    auto& strip = toast.Button->Add(OrvelLayout::Create(BackgroundStyle, OrvelDirection::Vertical));
    if (DeviceUtil::HasNotch()) strip.Add(OrvelSpacer::Create(Fixed(NOTCH)));
    auto& icon = OrvelIcon::Create(iconName);
    auto &titleLabel = OrvelLabel::Create(ToastTitleStyle, std::move(title)),
         &descriptionLabel = OrvelLabel::Create(DescriptionStyle, std::move(description));
    auto& texts = Column(titleLabel, descriptionLabel);
    texts.SetMargin(Fixed(0.25f), Fixed(0));
    titleLabel.SetSize(Fluid(2));
    descriptionLabel.SetSize(Fluid(3));
    strip.Add(Row(icon, texts));
    icon.SetSize(Fixed(5));
    return toast;
}

void ToastNotificationWidget::ListenTo(GameMenuContext& context) {
    _context = &context;
    _input = *context.Canvas().Input();
    _input->RegisterTouchListener(*this);
}

void ToastNotificationWidget::SlideTo(float shown) {
    constexpr float FRONT = -92; // z; in front of everything in HudOrder
    _shown = shown;
    const OrvelCamera& camera = Canvas()->Camera();
    Pivot->SetOffset({0, camera.ScreenHeight() - shown * ToastHeight() * camera.ReferenceRatio, FRONT});
}

// Rotating the device changes the height of the screen, so move the notice to the new upper edge.
void ToastNotificationWidget::LayoutChildsImpl() {
    OrvelWidget::LayoutChildsImpl();
    SlideTo(_shown);
}

// The notice covers the menu button, which a lesson may ask the player to tap.
bool ToastNotificationWidget::HandleFinger(const FingerRef& finger) {
    const OrvelButton& menu = *_context->HudView().PauseButton;
    bool isForLesson =
        menu.Object().Layer() == int(OrvelSettings::UILayer::Tutorial) && menu.TouchIsInZone(finger->Touch);
    return IsVisible() && !isForLesson && !_context->IsSeaCovered() && !_context->HudView().HasFishOn() &&
           Button->TouchIsInZone(finger->Touch) && Button->HandleFinger(finger);
}

void ToastNotificationWidget::OnDestroy() {
    if (_input) _input->UnregisterTouchListener(*this);
    OrvelWidget::OnDestroy();
}

ToastNotificationController& ToastNotificationController::Setup(GameMenuContext& context, OrvelWidget& toastParent) {
    _context = &context;
    _toastParent = &toastParent;
    return *this;
}

void ToastNotificationController::MaybeShowToast(ToastNotificationWidget& widget) {
    widget.SetVisible(false);
    _toastParent->Add(widget);
    widget.ListenTo(*_context);
    widget.Button->AddCallback([this] { HideToast(); });
    _toastWidgets.push_back(widget);
    if (!_showing.IsRunning()) Start(_showing, ShowToastCR());
}

// If a screen opens over the sea, the toast hides, because it might cover the screen's close button. Afterwards it
// comes back for the rest of its time.
Task ToastNotificationController::ShowToastCR() {
    // In seconds. A notice that was hidden comes back only if more than SHORTEST of its time is left.
    constexpr float SLIDE = 0.15f, SHOWN = 3.5f, SHORTEST = 1;
    for (; !_toastWidgets.empty(); _toastWidgets.pop_front()) {
        ToastNotificationWidget* toast = _toastWidgets.front().Live();
        if (!toast) continue;
        auto slide = [toast](float shown) { toast->SlideTo(shown); };
        for (float left = SHOWN; left > SHORTEST;) {
            co_await Until{[this] { // rewards are shown first
                return !_context->IsSeaCovered() && _context->Game().RewardManager().IsIdle();
            }};
            co_await Seconds(0.5f);                 // lets the counters at the top reach their new values
            if (_context->IsSeaCovered()) continue; // another screen has opened
            toast->SetVisible(true);
            Tweens::Between(*toast, SLIDE, 0.f, 1.f, slide);
            co_await Seconds(SLIDE);
            _context->Events.ToastNotificationShownEvent.Raise();
            for (; left > 0 && !_context->IsSeaCovered(); left -= Scene().Time().Step) co_await NextFrame();
            Tweens::Between(*toast, SLIDE, 1.f, 0.f, slide);
            co_await Seconds(SLIDE);
        }
        toast->Destroy();
    }
}

void ToastNotificationController::Clear() {
    _showing.Stop();
    for (auto& toast : _toastWidgets)
        if (toast.Live()) toast->Destroy();
    _toastWidgets.clear();
}

void ToastNotificationController::HideToast() {
    if (!_showing.IsRunning()) return;
    if (_toastWidgets.front().Live()) _toastWidgets.front()->Destroy();
    _toastWidgets.pop_front();
    Start(_showing, ShowToastCR());
}

void ToastNotificationController::OnDestroy() { _showing.Stop(); }

}
