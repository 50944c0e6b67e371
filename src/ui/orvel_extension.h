// Ready-made motions of widgets. Each answers the tween, to be chained, delayed, looped or killed.
#pragma once

#include "engine/motion/tween.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_label.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_meter.h"
#include "ui/orvel_pivot.h"

namespace tidewake {

// Fades the text, picture or background to this alpha; none for a label that has no text yet.
Tween DOFade(OrvelWidget& widget, float alphaEndValue01, float duration);
TweenSequence DoFadeChildren(OrvelWidget& widget, float alphaEndValue01, float duration); // itself and all below it
Tween DOAnimate(OrvelMeter& meter, float ratioTarget01, float duration, float delay = 0);
Tween DOOffset(OrvelPivot& pivot, Vec3 offsetTarget, float duration, float delay = 0);
Tween DOOffset(OrvelIcon& icon, Vec3 offsetTarget, float duration, float delay = 0);
TweenSequence DOBerp(OrvelWidget& widget, float scaleFactor, float duration, float delay = 0); // larger and back
TweenSequence DOBounce(OrvelWidget& widget, float bounceOffset, float duration, float bounceIntervalPause); // for ever

}
