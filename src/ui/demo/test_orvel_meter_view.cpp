#include "ui/demo/test_orvel_meter_view.h"

#include "ui/demo/test_orvel_styles.h"

namespace tidewake {

OrvelMeter& TestOrvelMeterView::NewMeter(const StyleRef& style, OrvelDirection direction) {
    auto& meter = *_meters.emplace_back(&OrvelMeter::Create(style, direction, _ratio));
    meter.SetSize(Fixed(6));
    return meter;
}

TestOrvelMeterView& TestOrvelMeterView::Create(OrvelCanvas& canvas) {
    auto& view = OrvelView::Create<TestOrvelMeterView>(canvas);
    using enum OrvelDirection;
    const StyleRef &usual = OrvelSettings::DefaultStyle(), &plain = TestOrvelStyles::Get().Meters;
    view.SetStyle(TestOrvelStyles::Get().TestView);
    view.Add(Row(Column(view.NewMeter(usual, Horizontal), view.NewMeter(plain, Horizontal)).SetSize(Fluid(2)),
                 Row(view.NewMeter(usual, Vertical), view.NewMeter(plain, Vertical)).SetSize(Fluid(1.25f))));
    return view;
}

void TestOrvelMeterView::OnUpdate() {
    constexpr float SWEEP = 5; // seconds to fill or empty a meter
    _ratio += Scene().Time().Step / SWEEP * (_filling ? 1.f : -1.f);
    if (_ratio < 0 || _ratio > 1) {
        _filling = _ratio < 0;
        _ratio = std::clamp(_ratio, 0.f, 1.f);
    }
    for (OrvelMeter* meter : _meters) meter->SetRatio(_ratio);
}

}
