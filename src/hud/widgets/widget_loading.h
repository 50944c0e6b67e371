// A wheel that turns while one waits.
#pragma once

#include "ui/orvel_icon.h"

namespace tidewake {

class WidgetLoading : public OrvelWidget {
public:
    static WidgetLoading& Create(float fixedSize = 0, Color color = BLACK); // 0: as large as its place

protected:
    void OnUpdate() override;

private:
    OrvelIcon* _icon = nullptr;
    float _elapsedTime = 0, _rotation = 0;
};

}
