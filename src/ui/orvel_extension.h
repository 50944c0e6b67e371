// Ready-made animations of widgets. Each function returns the tween, which can be chained, delayed, looped or killed.
#pragma once

#include "engine/motion/tween.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_label.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_meter.h"
#include "ui/orvel_pivot.h"

namespace tidewake {

// Fades a label's text, an icon's or prefab's picture, or any other widget's background to this alpha. Returns an empty
// tween if the label has no text renderer yet.
Tween DOFade(OrvelWidget& widget, float alphaEndValue01, float duration);
// Fades the widget itself and all widgets below it.
TweenSequence DoFadeChildren(OrvelWidget& widget, float alphaEndValue01, float duration);
Tween DOAnimate(OrvelMeter& meter, float ratioTarget01, float duration, float delay = 0);
Tween DOOffset(OrvelPivot& pivot, Vec3 offsetTarget, float duration, float delay = 0);
Tween DOOffset(OrvelIcon& icon, Vec3 offsetTarget, float duration, float delay = 0);
TweenSequence DOBerp(OrvelWidget& widget, float scaleFactor, float duration, float delay = 0); // grows, then shrinks
// Repeats until the tween is killed.
TweenSequence DOBounce(OrvelWidget& widget, float bounceOffset, float duration, float bounceIntervalPause);
}
