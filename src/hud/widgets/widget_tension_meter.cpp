#include "hud/widgets/widget_tension_meter.h"

#include "common/text_format.h"
#include "engine/motion/tween.h"
#include "hud/widgets/menu_styles.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_label.h"
#include "ui/orvel_layout.h"

namespace tidewake {

namespace {

using State = OrvelWidgetState;

constexpr Color YELLOW = {1, 0.9215686f, 0.0156863f, 1}, RED = {1, 0, 0, 1};
constexpr int SHADES = 16;

StyleRef TensionStyle(Color color) {
    return OrvelStyle::On(OrvelSettings::DefaultStyle(), [color](OrvelStyleData& data, const State&) {
        data.FillRendererDescriptor = data.FullFillRendererDescriptor = Slice9(OrvelSettings::Slice9MeterFill, color);
    });
}

// Returns the style of the meter: white if flash is true. Otherwise, yellow up to half of the maximum tension, and then
// more and more red.
const StyleRef& StyleOf(float tension, bool flash) {
    static const StyleRef WHITE_STYLE = TensionStyle(WHITE);
    static const std::vector<StyleRef> STYLES = [] {
        std::vector<StyleRef> styles;
        for (int i = 0; i <= SHADES; ++i) {
            float t = float(i) / SHADES, share = t < 0.5f ? 0 : std::min(1.f, t + 0.1f);
            styles.push_back(TensionStyle(Lerp(YELLOW, RED, share)));
        }
        return styles;
    }();
    return flash ? WHITE_STYLE : STYLES[size_t(std::clamp(tension, 0.f, 1.f) * SHADES)];
}

const StyleRef RimStyle = OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const State&) {
    data.BackgroundRendererDescriptor = Slice9(OrvelSettings::Slice9MeterFill, Hex(0xFFF6D0)); // like the fish's rim
});
const StyleRef MeterStyle = OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const State&) {
    data.BaseRendererDescriptor = Slice9(OrvelSettings::Slice9MeterBase, {0.4f, 0.4f, 0.4f, 0.7f});
    data.FillRendererDescriptor = data.FullFillRendererDescriptor = Slice9(OrvelSettings::Slice9MeterFill, RED);
    data.MeterFillPadding = data.MeterFullFillPadding = {0.13f, 0.05f};
});
const StyleRef FishHPLabelStyle = MenuStyles::Text({.Font = OrvelSettings::FontMediumLabel});

}

WidgetTensionMeter& WidgetTensionMeter::Create(float sizeWidth) {
    auto& widget = OrvelUtil::Create<WidgetTensionMeter>(OrvelSettings::DefaultStyle());
    widget.Add(Row(OrvelSpacer::Create(),
                   Keep(widget._meterTension, OrvelMeter::Create(StyleOf(0, false), OrvelDirection::Horizontal, 0)),
                   OrvelSpacer::Create()));
    widget._meterTension->SetSize(Fixed(sizeWidth));
    auto& rim = widget._meterTension->Add(OrvelSpacer::Create(RimStyle));
    rim.SetMargin(Fixed(-0.14f)).SetZOffset(0.5f); // behind the meter
    return widget;
}

void WidgetTensionMeter::UpdateMeter(float tension01) {
    _flash = tension01 >= 1 && !_flash;
    _meterTension->SetRatio(tension01);
    _meterTension->SetStyle(StyleOf(tension01, _flash));
}

WidgetFishStatus& WidgetFishStatus::Create(int hp, int maxHP) {
    auto& widget = OrvelUtil::Create<WidgetFishStatus>(OrvelSettings::DefaultStyle());
    widget._hpMeter = &widget.Add(OrvelMeter::Create(MeterStyle, OrvelDirection::Horizontal, 0));
    widget._label = &widget._hpMeter->Add(OrvelLabel::Create(FishHPLabelStyle, ""));
    widget._label->SetMargin(Fluid(0.1f));
    auto addHeart = [&widget](const char* picture) {
        auto& heart = widget.Add(OrvelIcon::Create(picture));
        heart.SetOffset({-0.5f, 0, -1}).SetMargin(Fixed(-0.4f)).SetAlignment(OrvelAlign::Left);
        return &heart;
    };
    widget._heart = addHeart("Icons/iconFishHPPrefab");
    widget._brokenHeart = addHeart("Icons/iconFishHPBrokenPrefab");
    widget.SetHP(hp, maxHP, false);
    return widget;
}

void WidgetFishStatus::Show(int hp, int maxHP) {
    _label->SetText(FormatText("{0}/{1}", {hp, maxHP}));
    bool isEmpty = hp <= 0;
    if (isEmpty == _brokenHeart->IsVisible() && isEmpty != _heart->IsVisible()) return;
    _heart->SetVisible(!isEmpty);
    _brokenHeart->SetVisible(isEmpty);
    SceneObject& pivot = _brokenHeart->Pivot();
    Tweens::Kill(pivot);
    pivot.SetScale(1.6f); // a larger heart would cover the numbers above the bar
    Tweens::Scale(pivot, 0.5f, 1).Ease(Ease::OutBack);
}

void WidgetFishStatus::SetHP(int newHP, int maxHP, bool animate) {
    constexpr float WHOLE_BAR = 0.75f; // seconds until a full bar is empty
    if (animate && newHP == _hp) return;
    int old = std::exchange(_hp, newHP);
    _hpAnim.Kill();
    float ratio = maxHP > 0 ? std::clamp(float(newHP) / float(maxHP), 0.f, 1.f) : 0;
    float duration = animate && maxHP > 0 ? WHOLE_BAR * std::clamp(float(old - newHP) / float(maxHP), 0.f, 1.f) : 0;
    if (duration <= 0) {
        Show(newHP, maxHP);
        return _hpMeter->SetRatio(ratio);
    }
    _hpAnim = Tweens::Between(*this, duration, float(old), float(newHP), [this, maxHP](float hp) {
                  Show(int(std::nearbyint(hp)), maxHP);
                  _hpMeter->SetRatio(std::clamp(hp / float(maxHP), 0.f, 1.f));
              }).Ease(Ease::InSine);
}

}
