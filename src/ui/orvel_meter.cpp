#include "ui/orvel_meter.h"

#include "common/mathfx.h"
#include "ui/orvel_canvas.h"

namespace tidewake {

OrvelMeter& OrvelMeter::Create(OrvelDirection direction, float ratio) {
    return Create(OrvelSettings::DefaultStyle(), direction, ratio);
}
OrvelMeter& OrvelMeter::Create(StyleRef style, OrvelDirection direction, float ratio) {
    return NewChild<OrvelMeter>(tidewake::Scene::Current().Root()).Setup(std::move(style), direction, ratio);
}

OrvelMeter& OrvelMeter::Setup(StyleRef style, OrvelDirection direction, float ratio) {
    _horizontal = direction == OrvelDirection::Horizontal;
    SetStyle(std::move(style));
    SetRatio(ratio);
    return *this;
}

void OrvelMeter::SetRatio(float ratio) {
    if (ratio == _ratio || std::isnan(ratio)) return;
    float old = std::exchange(_ratio, std::clamp(ratio, 0.f, 1.f));
    OnRatioChanged(_ratio);
    if (Canvas() && (old >= 1) != (_ratio >= 1) && IsVisible()) SetStyleDirty();
}

void OrvelMeter::AnimateTo(float ratio, float duration) {
    if (duration <= 0) return SetRatio(ratio);
    Start(AnimateCR(ratio, duration));
}

Task OrvelMeter::AnimateCR(float ratio, float duration) {
    const FrameTime& time = Scene().Time();
    float from = _ratio;
    for (double start = time.Game; time.Game < start + duration;) {
        SetRatio(Mathfx::LogValue01(from, ratio, float((time.Game - start) / duration)));
        co_await NextFrame();
    }
    SetRatio(ratio);
}

void OrvelMeter::SetMeterPadding(Vec2 extraPadding) {
    if (extraPadding == _meterPadding) return;
    _meterPadding = extraPadding;
    RefreshBase();
    RefreshFill();
}

void OrvelMeter::Install(Weak<OrvelRenderer>& place, const DescriptorRef& descriptor, const char* name) {
    if (!descriptor || !Canvas()) return;
    if (place.Live()) place->Object().Destroy();
    place = descriptor->CreateRendererInstance(Canvas()->MaterialCache());
    place->Object().SetName(name);
    AttachVisual(*place, 0, &place == &_fill && _base.Live() ? _base->Object().SiblingIndex() + 1 : 0);
}

void OrvelMeter::ApplyStyleImpl() {
    OrvelWidget::ApplyStyleImpl();
    const auto& data = CurrentStyleData();
    if (!data) return;
    _fillPadding = data->MeterFillPadding;
    _fullFillPadding = data->MeterFullFillPadding;
    Install(_base, data->BaseRendererDescriptor, "Base");
    Install(_fill,
            _ratio == 1 && data->FullFillRendererDescriptor ? data->FullFillRendererDescriptor
                                                            : data->FillRendererDescriptor,
            "Fill");
    RefreshBase();
    RefreshFill();
}

void OrvelMeter::LayoutChildsImpl() {
    OrvelWidget::LayoutChildsImpl();
    RefreshBase();
    RefreshFill();
}

void OrvelMeter::RefreshBase() {
    if (_base.Live()) _base->SetSize(ChildsZone().Width - _meterPadding.X, ChildsZone().Height - _meterPadding.Y);
}

void OrvelMeter::RefreshFill() {
    if (!_fill.Live()) return;
    float w = ChildsZone().Width - _meterPadding.X, h = ChildsZone().Height - _meterPadding.Y;
    Vec2 padding = _ratio == 1 ? _fullFillPadding : _fillPadding;
    Vec2 size = _horizontal ? Vec2{w * _ratio, h} - padding : Vec2{w, h * _ratio} - padding;
    float shift = (1 - _ratio) * -0.5f;
    _fill->SetSize(std::max(0.f, size.X), std::max(0.f, size.Y));
    _fill->Object().SetPosition({_horizontal ? shift * w : 0, _horizontal ? 0 : shift * h, -0.01f});
}

}
