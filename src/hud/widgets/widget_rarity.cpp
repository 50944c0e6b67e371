#include "hud/widgets/widget_rarity.h"

#include "engine/motion/tween.h"
#include "hud/menu/game_menu_events.h"
#include "rewards_inventory/goods/goods_styles.h"
#include "ui/orvel_canvas.h"

namespace tidewake {

static constexpr float StarPopDuration = 0.3f, DelayBetweenStars = 0.225f; // seconds

WidgetRarity& WidgetRarity::Create(GameMenuEvents* menuEvents, Rarity rarity, float starSize, bool animated) {
    auto& widget = OrvelUtil::Create<WidgetRarity>(OrvelSettings::DefaultStyle());
    widget.SetFlow(OrvelDirection::Horizontal);
    widget._activeLayoutWarning = false;
    widget._menuEvents = menuEvents;
    widget._starSize = starSize;
    widget._rarity = int(rarity);
    widget._animated = animated;
    for (int i = 0; i < (animated ? int(rarity) : std::min(1, int(rarity))); ++i) {
        std::string count = std::to_string(animated ? 1 : int(rarity));
        widget._starWidgets.push_back(&widget.Add(OrvelIcon::Create("Icons/starX" + count + "Prefab")));
        widget._starWidgets.back()->SetStyle(WidgetGoodsIconStyle());
    }
    return widget;
}

void WidgetRarity::LayoutImpl(Rect zone) {
    float ratio = Canvas() ? Canvas()->Camera().ReferenceRatio : 1;
    float size = _rarity ? std::min(zone.Width / ratio / float(_rarity), _starSize) : _starSize;
    if (size <= 0) size = _starSize;
    for (OrvelIcon* star : _starWidgets) {
        float wanted = _animated ? size : size * float(_rarity);
        if (star->Size()->Units() != wanted) star->SetSize(Fixed(wanted));
    }
    OrvelLayout::LayoutImpl(zone);
}

void WidgetRarity::AnimateStars() {
    constexpr float FIRST = 0.2f, GROW = 0.225f;
    for (int i = 0; i < int(_starWidgets.size()); ++i) {
        SceneObject& star = _starWidgets[size_t(i)]->Object();
        float end = star.Scale().X;
        star.SetScale(0);
        Tween turning = Tweens::Turn(star, StarPopDuration, -360).Relative().Loop(FOREVER, Repeat::Incremental);
        auto pop = Tweens::Sequence(star)
                       .Append(Tweens::Scale(star, GROW, end * 2).OnStart([this, i, &star] {
                           if (_menuEvents) _menuEvents->RarityStarPopEvent.Raise(i, star.WorldPosition());
                       }))
                       .Call([&star, turning] {
                           turning.Kill();
                           star.SetRotation(0);
                       })
                       .Append(Tweens::Scale(star, GROW, end).Ease(Ease::InCubic));
        pop.Delay(FIRST + float(i) * DelayBetweenStars);
    }
}

float WidgetRarity::GetAnimationDuration() const {
    return float(int(_starWidgets.size()) - 1) * DelayBetweenStars + StarPopDuration;
}

}
