#include "ui/orvel_extension.h"
#include "ui/orvel_prefab.h"

namespace tidewake {

static Tween FadeRenderer(OrvelWidget& widget, Weak<OrvelRenderer> renderer, float alpha, float duration) {
    return Tweens::To(
        widget, duration, [renderer] { return renderer ? renderer->Color().A : 0; },
        [renderer](float a) {
            if (renderer) renderer->SetColor(renderer->Color().WithAlpha(a));
        },
        alpha);
}

Tween DOFade(OrvelWidget& widget, float alphaEndValue01, float duration) {
    if (auto* label = dynamic_cast<OrvelLabel*>(&widget))
        return label->GetTextRenderer() ? FadeRenderer(widget, label->GetTextRenderer(), alphaEndValue01, duration)
                                        : Tween();
    if (auto* icon = dynamic_cast<OrvelIcon*>(&widget))
        return FadeRenderer(widget, icon->GetRenderer(), alphaEndValue01, duration);
    if (auto* prefab = dynamic_cast<OrvelPrefab*>(&widget)) {
        auto all = Tweens::Sequence(widget);
        prefab->Object().ForEachBelow<SpriteRenderer>([&](SpriteRenderer& sprite) {
            all.Insert(0, Tweens::To(
                              sprite, duration, [&sprite] { return sprite.Tint().A; },
                              [&sprite](float a) { sprite.SetTint(sprite.Tint().WithAlpha(a)); }, alphaEndValue01));
        });
        return all;
    }
    OrvelRenderer* background = widget.GetBackground();
    if (!background) return Tweens::Between(widget, duration, 0.f, 0.f, [](float) {});
    if (widget.GetBackgroundDescriptor())
        alphaEndValue01 = std::min(alphaEndValue01, widget.GetBackgroundDescriptor()->Color.A);
    return FadeRenderer(widget, background, alphaEndValue01, duration);
}

TweenSequence DoFadeChildren(OrvelWidget& widget, float alphaEndValue01, float duration) {
    auto all = Tweens::Sequence(widget);
    widget.Object().ForEachBelow<OrvelWidget>(
        [&](OrvelWidget& below) { all.Insert(0, DOFade(below, alphaEndValue01, duration)); });
    return all;
}

Tween DOAnimate(OrvelMeter& meter, float ratioTarget01, float duration, float delay) {
    return Tweens::Between(meter, duration, meter.Ratio(), ratioTarget01,
                           [&meter](float ratio) { meter.SetRatio(ratio); })
        .Ease(Ease::OutExpo)
        .Delay(delay);
}

Tween DOOffset(OrvelPivot& pivot, Vec3 offsetTarget, float duration, float delay) {
    return Tweens::To(
               pivot, duration, [&pivot] { return pivot.GetOffset(); }, [&pivot](Vec3 at) { pivot.SetOffset(at); },
               offsetTarget)
        .Delay(delay);
}

Tween DOOffset(OrvelIcon& icon, Vec3 offsetTarget, float duration, float delay) {
    return Tweens::To(
               icon, duration, [&icon] { return icon.GetOffset(); }, [&icon](Vec3 at) { icon.SetOffset(at); },
               offsetTarget)
        .Delay(delay);
}

TweenSequence DOBerp(OrvelWidget& widget, float scaleFactor, float duration, float delay) {
    auto pop = Tweens::Sequence(widget)
                   .Append(Tweens::Scale(widget.Object(), duration / 2, scaleFactor).Ease(Ease::OutBack))
                   .Append(Tweens::Scale(widget.Object(), duration / 2, 1));
    pop.Delay(delay);
    return pop;
}

TweenSequence DOBounce(OrvelWidget& widget, float bounceOffset, float duration, float bounceIntervalPause) {
    SceneObject& object = widget.Object();
    Vec3 home = object.Position();
    auto bounce = Tweens::Sequence(widget)
                      .Append(Tweens::MoveY(object, duration, home.Y + bounceOffset))
                      .Append(Tweens::MoveY(object, duration, home.Y).Ease(Ease::InCubic))
                      .Append(Tweens::MoveY(object, duration / 2, home.Y + bounceOffset / 2))
                      .Append(Tweens::MoveY(object, duration / 2, home.Y).Ease(Ease::InCubic))
                      .Call([&object, home] { object.SetPosition(home); })
                      .Wait(bounceIntervalPause);
    bounce.Loop();
    return bounce;
}

}
