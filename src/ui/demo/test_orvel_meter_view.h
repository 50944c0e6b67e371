#pragma once

#include "ui/orvel_meter.h"
#include "ui/orvel_view.h"

namespace tidewake {

// Four meters that keep filling and emptying.
class TestOrvelMeterView : public OrvelView {
public:
    static TestOrvelMeterView& Create(OrvelCanvas& canvas);

protected:
    void OnUpdate() override;

private:
    OrvelMeter& NewMeter(const StyleRef& style, OrvelDirection direction);

    std::vector<OrvelMeter*> _meters;
    float _ratio = 0;
    bool _filling = true;
};

}
