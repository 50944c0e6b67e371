// One line of text, which scrolls in a loop if it is wider than its frame.
#pragma once

#include "ui/orvel_label.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_pivot.h"
#include "ui/orvel_viewport.h"

namespace tidewake {

class WidgetTicker : public OrvelWidget {
public:
    static WidgetTicker& Create(StyleRef style);
    void SetText(const std::string& text);
    bool IsScrolling() const { return _scrolls; }

protected:
    void OnUpdate() override;

private:
    OrvelViewport* _viewport = nullptr;
    OrvelPivot *_pivot = nullptr, *_second = nullptr;
    OrvelLabel *_label1 = nullptr, *_label2 = nullptr; // the same text twice; in the loop, the second follows the first
    bool _scrolls = false;
    float _way = 0; // how far the text has scrolled, in world units
};

}
