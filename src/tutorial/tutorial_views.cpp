#include "tutorial/tutorial_views.h"

#include "hud/hud_order.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/plated_label.h"
#include "hud/widgets/widget_fader.h"
#include "hud/widgets/widget_horizontal_spacer.h"
#include "tutorial/tutorial_menu_context.h"
#include "ui/orvel_extension.h"
#include "ui/orvel_scroller.h"

namespace tidewake {

namespace {

using Gesture = TutorialGestureView::Gesture;

const StyleRef DarkStyle = MenuStyles::Backdrop(OrvelSettings::DarkSemiTransparent),
               LightStyle = MenuStyles::Backdrop(OrvelSettings::LightDarkTransparent);
// Dark, so that the text stays readable if it covers another text.
const StyleRef TextStyle = MenuStyles::Box({.Background = Slice9(OrvelSettings::Slice9Background, {0, 0, 0, 0.8f})});

// Scrolls all lists around the widget, so that it can be seen and touched.
void RollIntoSight(OrvelWidget& widget) {
    for (OrvelWidget* above = widget.Parent(); above; above = above->Parent())
        if (auto* list = dynamic_cast<OrvelScroller*>(above))
            list->ScrollToOverTime(widget, OrvelScrollerScrollBehavior::Middle, 0.25f);
}

OrvelLabel& CreateText(const TutorialMenuContext& context, const std::string& key) {
    auto& label = OrvelUtil::Create<PlatedLabel>(TextStyle);
    label.Rim = {0.6f, 0.4f};
    label.SetText(context.ColorizeText(key)).SetWordWrapping(true).SetMargin(Fixed(1));
    return label;
}

// Takes all touches except those on the highlighted widgets, so that the player can use these widgets directly.
struct TapBesideTargets : OrvelButton {
    const std::vector<Weak<OrvelWidget>>* Targets = nullptr;

    bool TouchIsInZone(const FakeTouch& touch) const override {
        return std::ranges::none_of(*Targets, [&](auto& it) { return it.Live() && it->TouchIsInZone(touch); }) &&
               OrvelButton::TouchIsInZone(touch);
    }
};

}

TutorialPointerView& TutorialPointerView::Create(TutorialMenuContext& context, std::vector<Target> targets,
                                                 Words words) {
    auto& view = OrvelView::Create<TutorialPointerView>(context.Canvas());
    view.DisableNotchPadding();
    view._content = &view.Add(OrvelSpacer::Create());
    view._content->Add(OrvelSpacer::Create(DarkStyle));
    if (!words.Text.empty()) {
        auto& label = CreateText(context, words.Text);
        label.SetAlignment(words.Alignment);
        view._content->Add(Column(OrvelSpacer::Create(words.Above), label, OrvelSpacer::Create(words.Below)))
            .SetPadding(Fixed(1));
    }
    for (const Target& target : targets) {
        if (!target.Widget) continue;
        RollIntoSight(*target.Widget);
        target.Widget->SetLayer(int(OrvelSettings::UILayer::Tutorial));
        view._targets.emplace_back(*target.Widget);
        if (!target.HasArrow) continue;
        auto& pointer = WidgetTutorialInfoPointer::Create(
            target.Arrow, target.Text, target.Text.empty() ? OrvelSettings::DefaultStyle() : TextStyle);
        pointer.SetOffset(target.Offset);
        pointer.SetZOffset(-1);
        view._pointers.emplace_back(target.Widget->Add(pointer));
        if (target.Delay <= 0) continue;
        DoFadeChildren(pointer, 0, 0);
        DoFadeChildren(pointer, 1, 0.3f).Delay(target.Delay);
    }
    return view;
}

OrvelButton& TutorialPointerView::AddTapAnywhere() {
    auto& button = _content->Add(OrvelUtil::Create<TapBesideTargets>(OrvelSettings::TransparentStyle()));
    button.Targets = &_targets;
    return button.SetAnimated(false);
}

void TutorialPointerView::OnDestroy() {
    for (auto& pointer : _pointers)
        if (pointer.Live()) pointer->Destroy();
    for (auto& target : _targets)
        if (target.Live()) target->SetLayer(int(OrvelSettings::UILayer::GUI));
    OrvelView::OnDestroy();
}

TutorialGestureView& TutorialGestureView::Create(TutorialMenuContext& context, Gesture gesture,
                                                 const std::string& text) {
    auto& view = OrvelView::Create<TutorialGestureView>(context.Canvas());
    view.DisableNotchPadding();
    auto& veil = view.Add(OrvelSpacer::Create(LightStyle));
    veil.SetLayer(int(OrvelSettings::UILayer::GUI));
    veil.SetZOffset(HudOrder::LessonVeil);
    auto& fader = view.Add(WidgetFader::Create());
    view._handPlace = &OrvelSpacer::Create(Fixed(10));
    auto& label = CreateText(context, text);
    label.SetAlignment(OrvelAlign::Bottom); // so that it doesn't cover the fish and their meters
    fader.Add(Column(OrvelSpacer::Create(2.5f), *view._handPlace, label)).SetPadding(Fixed(1));
    view.Show(gesture);
    return view;
}

void TutorialGestureView::Show(Gesture gesture) {
    _handPlace->Clear();
    auto& hand = OrvelIcon::Create("Icons/iconFingerPrefab");
    hand.SetSize(Fixed(7));
    bool isLeft = gesture == Gesture::HoldLeft, isRight = gesture == Gesture::HoldRight || gesture == Gesture::Hold;
    auto& row = _handPlace->Add(Row(OrvelSpacer::Create(isLeft    ? 0.2f
                                                        : isRight ? 3.f
                                                                  : 1.f),
                                    hand,
                                    OrvelSpacer::Create(isRight  ? 0.2f
                                                        : isLeft ? 3.f
                                                                 : 1.f)));
    row._activeLayoutWarning = false;
    if (gesture == Gesture::Swipe) // the hand moves to the upper right again and again
        DOOffset(hand, {5, 3, 0}, 0.7f).Loop(FOREVER);
    else
        DOOffset(hand, {0, -0.8f, 0}, 0.45f).Loop(FOREVER, Repeat::Yoyo);
}

OrvelView& TutorialPage::Create(TutorialMenuContext& context, const std::string& title, OrvelWidget* picture,
                                const std::string& text, const std::string& buttonText, std::function<void()> action) {
    auto& view = OrvelView::Create<OrvelView>(context.Canvas());
    view.DisableNotchPadding();
    view.Add(OrvelSpacer::Create(DarkStyle));
    auto& fader = view.Add(WidgetFader::Create());
    constexpr float WIDEST = 32;
    auto& column = fader.Add(WidgetHorizontalSpacer::Create(OrvelSettings::DefaultStyle(), WIDEST)).Column();
    column.SetPadding(Fixed(1), Fixed(3));
    column.Add(OrvelSpacer::Create());
    if (!title.empty()) column.Add(CreateText(context, title));
    if (picture) column.Add(*picture).SetSize(Fluid(3));
    column.Add(CreateText(context, text)).SetSize(Fluid(2));
    column.Add(OrvelSpacer::Create());
    auto& button = column.Add(OrvelButton::Create(buttonText));
    button.AddCallback(std::move(action))
        .IgnoreTouches() // the player may be about to reel
        .SetMargin(Fixed(2), OrvelSize::Default())
        .SetSize(Fixed(MenuConstants::BigButtonHeight));
    return view;
}

WidgetTutorialLineTensionMeter& WidgetTutorialLineTensionMeter::Create(float animDelay) {
    constexpr float METER_WIDTH = 12;
    auto& widget = OrvelUtil::Create<WidgetTutorialLineTensionMeter>(OrvelSettings::DefaultStyle());
    widget._lineTension = &widget.Add(WidgetTensionMeter::Create(METER_WIDTH));
    widget.SetVisible(false).SetSize(Fixed(1.5f));
    widget.Start(widget.StrainCR(animDelay));
    return widget;
}

Task WidgetTutorialLineTensionMeter::StrainCR(float animDelay) {
    // FILLS: seconds until the meter is full. FLASHES: seconds between two changes of the full meter's colour.
    constexpr float FILLS = 0.5f, FLASHES = 0.05f;
    co_await Seconds(animDelay);
    SetVisible(true);
    for (float time = 0; time < FILLS; time += Scene().Time().Step) {
        _lineTension->UpdateMeter(time / FILLS);
        co_await NextFrame();
    }
    for (;; co_await Seconds(FLASHES)) _lineTension->UpdateMeter(1);
}

}
