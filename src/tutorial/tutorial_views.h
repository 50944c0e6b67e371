// What lessons look like: a hand that shows a gesture, an arrow at the widget to use, or a page to read.
#pragma once

#include "hud/widgets/widget_tension_meter.h"
#include "hud/widgets/widget_tutorial_info_pointer.h"
#include "ui/orvel_button.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_view.h"

namespace tidewake {

class TutorialMenuContext;

// Everything is dark but the widget to use, which still belongs to its screen.
class TutorialPointerView : public OrvelView {
public:
    struct Target {
        OrvelWidget* Widget = nullptr; // may be none
        ArrowDirection Arrow = ArrowDirection::Left;
        std::string Text = {}; // beside the arrow
        Vec2 Offset = {};
        float Delay = 0; // seconds until the arrow comes
        bool HasArrow = true;
    };
    struct Words { // the free height above and below them, as shares of their own
        std::string Text = {};
        float Above = 2, Below = 1;
        OrvelAlign Alignment = OrvelAlign::Top;
    };
    static TutorialPointerView& Create(TutorialMenuContext& context, std::vector<Target> targets, Words words);
    OrvelButton& AddTapAnywhere();

protected:
    void OnDestroy() override;

private:
    std::vector<Weak<OrvelWidget>> _targets, _pointers;
    OrvelWidget* _content = nullptr;
};

class TutorialGestureView : public OrvelView {
public:
    enum class Gesture : uint8_t { HoldLeft, HoldRight, Swipe, Hold };
    static TutorialGestureView& Create(TutorialMenuContext& context, Gesture gesture, const std::string& text);
    void Show(Gesture gesture);

private:
    OrvelWidget* _handPlace = nullptr;
};

struct TutorialPage {
    // With a picture between title and text, or none. The action belongs to its button.
    static OrvelView& Create(TutorialMenuContext& context, const std::string& title, OrvelWidget* picture,
                             const std::string& text, const std::string& buttonText, std::function<void()> action);
};

// A line that is pulled too hard. It comes after a moment.
class WidgetTutorialLineTensionMeter : public OrvelWidget {
public:
    static WidgetTutorialLineTensionMeter& Create(float animDelay);

private:
    Task StrainCR(float animDelay);

    WidgetTensionMeter* _lineTension = nullptr;
};

}
