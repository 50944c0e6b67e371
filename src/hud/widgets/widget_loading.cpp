#include "hud/widgets/widget_loading.h"

#include "engine/scene.h"
#include "ui/orvel_layout.h"

namespace tidewake {

WidgetLoading& WidgetLoading::Create(float fixedSize, Color color) {
    auto& loading = OrvelUtil::Create<WidgetLoading>(OrvelSettings::DefaultStyle());
    loading._icon = &OrvelIcon::Create("Icons/iconLoadingWheelPrefab");
    loading._icon->SetColor(color);
    if (fixedSize > 0) {
        loading.Add(Column(OrvelSpacer::Create(), *loading._icon, OrvelSpacer::Create()));
        loading._icon->SetSize(Fixed(fixedSize));
    } else {
        loading.Add(*loading._icon);
    }
    return loading;
}

// Turns the wheel in steps, ten per second, like the hand of a clock.
void WidgetLoading::OnUpdate() {
    constexpr float STEP = 0.1f;
    _elapsedTime += Scene().Time().Step;
    if (_elapsedTime <= STEP) return;
    _elapsedTime -= STEP;
    _icon->SetRotation(_rotation -= 30);
}

}
