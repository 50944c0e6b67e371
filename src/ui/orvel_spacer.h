#pragma once

#include "ui/orvel_widget.h"

namespace tidewake {

// Takes up space. With a style that has a background, it is a plain panel.
class OrvelSpacer : public OrvelWidget {
public:
    static OrvelSpacer& Create(float mass = 1);
    static OrvelSpacer& Create(SizeRef size);
    static OrvelSpacer& Create(StyleRef style, SizeRef size);
    static OrvelSpacer& Create(StyleRef style, float mass = 1);
};

}
