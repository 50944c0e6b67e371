// A wheel that turns while the player has to wait.
#pragma once

#include "ui/orvel_icon.h"

namespace tidewake {

class WidgetLoading : public OrvelWidget {
public:
    static WidgetLoading& Create(float fixedSize = 0, Color color = BLACK); // fixedSize 0: fills the available space

protected:
    void OnUpdate() override;

private:
    OrvelIcon* _icon = nullptr;
    float _elapsedTime = 0, _rotation = 0;
};

}
