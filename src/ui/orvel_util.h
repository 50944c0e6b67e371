#pragma once

#include "engine/scene.h"
#include "ui/orvel_style.h"

namespace tidewake {

// Creates a widget of type T with this style.
struct OrvelUtil {
    template<class T> static T& Create(StyleRef style) {
        T& widget = NewChild<T>(Scene::Current().Root());
        widget.SetStyle(std::move(style));
        return widget;
    }
};

}
