#pragma once

#include "engine/scene.h"
#include "ui/orvel_style.h"

namespace tidewake {

// Creates a widget of any type with this style. Screens use it for their own types.
struct OrvelUtil {
    template<class T> static T& Create(StyleRef style) {
        T& widget = NewChild<T>(Scene::Current().Root());
        widget.SetStyle(std::move(style));
        return widget;
    }
};

}
