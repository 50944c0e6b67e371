#include "ui/orvel_slider.h"

#include "ui/orvel_canvas.h"

namespace tidewake {

OrvelSlider& OrvelSlider::Create(OrvelDirection direction, float ratio) {
    return Create(OrvelSettings::DefaultStyle(), direction, ratio);
}
OrvelSlider& OrvelSlider::Create(StyleRef style, OrvelDirection direction, float ratio) {
    auto& slider = NewChild<OrvelSlider>(tidewake::Scene::Current().Root());
    slider.OrvelMeter::Setup(std::move(style), direction, ratio);
    return slider;
}

void OrvelSlider::SetThicknessPadding(float padding) {
    if (padding == _sliderThicknessPadding) return;
    _sliderThicknessPadding = padding;
    SetChildLayoutDirty();
}

void OrvelSlider::SetIndicatorPadding(OrvelSpacingInfo padding) {
    if (padding == _indicatorPadding) return;
    _indicatorPadding = std::move(padding);
    SetChildLayoutDirty();
}

void OrvelSlider::ApplyStyleImpl() {
    OrvelMeter::ApplyStyleImpl();
    const auto& data = CurrentStyleData();
    if (!data || !data->IndicatorRendererDescriptor || !Canvas()) return;
    const DescriptorRef* descriptors[] = {&data->IndicatorRendererDescriptor, &data->IndicatorIconRendererDescriptor};
    for (size_t i = 0; i < 2; ++i) {
        if (!*descriptors[i]) continue;
        if (_indicator[i].Live()) _indicator[i]->Object().Destroy();
        _indicator[i] = (*descriptors[i])->CreateRendererInstance(Canvas()->MaterialCache());
        AttachVisual(*_indicator[i], 0, int(Object().Children().size()) - 1);
    }
    SetThicknessPadding(data->SliderThicknessPadding);
    if (!data->IndicatorPadding.IsDefault()) SetIndicatorPadding(data->IndicatorPadding);
    LayoutIndicator();
}

void OrvelSlider::LayoutChildsImpl() {
    LayoutIndicator(); // first, as the handle decides how much space is left for the bar
    OrvelMeter::LayoutChildsImpl();
}

void OrvelSlider::LayoutIndicator() {
    if (!_indicator[0].Live()) return;
    float t = _horizontal ? ChildsZone().Height : ChildsZone().Width;
    OrvelInsets padding = _indicatorPadding.Lengths(t, t);
    _indicatorSize = {t - padding.Left - padding.Right, t - padding.Top - padding.Bottom};
    for (auto& renderer : _indicator)
        if (renderer.Live()) renderer->SetSize(_indicatorSize.X, _indicatorSize.Y);
    SetMeterPadding(_horizontal ? Vec2{_indicatorSize.X, _sliderThicknessPadding}
                                : Vec2{_sliderThicknessPadding, _indicatorSize.Y});
    PlaceIndicator();
}

void OrvelSlider::PlaceIndicator() {
    Vec2 way{ChildsZone().Width - _indicatorSize.X, ChildsZone().Height - _indicatorSize.Y};
    float at = Ratio() - 0.5f, z = -0.02f;
    for (auto& renderer : _indicator) {
        if (renderer.Live())
            renderer->Object().SetPosition({_horizontal ? way.X * at : 0, _horizontal ? 0 : way.Y * at, z});
        z -= 0.01f;
    }
}

void OrvelSlider::OnRatioChanged(float ratio) {
    PlaceIndicator();
    OnSliderRatioChanged.Raise(ratio);
    OrvelMeter::OnRatioChanged(ratio);
}

bool OrvelSlider::HandleFinger(const FingerRef& finger) {
    if (Canvas()) Canvas()->SetWidgetFocus(this);
    if (!IsInteractable()) return false;
    ApplyTouch(finger->Touch);
    Start(FollowCR(finger));
    return true;
}

Task OrvelSlider::FollowCR(FingerRef finger) {
    while (!finger->IsFinished()) {
        if (finger->Touch.phase == TouchPhase::Moved) ApplyTouch(finger->Touch);
        co_await NextFrame();
    }
}

void OrvelSlider::ApplyTouch(const FakeTouch& touch) {
    Vec2 at = TouchPositionInWorldSpace(touch).XY() - Object().WorldPosition().XY();
    const Rect& zone = ChildsZone();
    SetRatio(_horizontal ? (at.X - zone.X) / zone.Width : (at.Y - zone.Y) / zone.Height);
}

}
