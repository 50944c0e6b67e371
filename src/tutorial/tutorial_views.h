// The views of tutorials: a hand that shows a gesture, an arrow that points at a widget, or a page to read.
#pragma once

#include "hud/widgets/widget_tension_meter.h"
#include "hud/widgets/widget_tutorial_info_pointer.h"
#include "ui/orvel_button.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_view.h"

namespace tidewake {

class TutorialMenuContext;

// Darkens the screen, except for the widgets that the player should use. These widgets stay in their own view.
class TutorialPointerView : public OrvelView {
public:
    struct Target {
        OrvelWidget* Widget = nullptr; // a target without a widget is ignored
        ArrowDirection Arrow = ArrowDirection::Left;
        std::string Text = {}; // next to the arrow
        Vec2 Offset = {};
        float Delay = 0; // seconds until the arrow appears
        bool HasArrow = true;
    };
    struct Words { // Above and Below are the free space around the text, as multiples of its height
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
    // The picture is shown between title and text, and may be null. The action runs when the button is tapped.
    static OrvelView& Create(TutorialMenuContext& context, const std::string& title, OrvelWidget* picture,
                             const std::string& text, const std::string& buttonText, std::function<void()> action);
};

// A tension meter that fills up, as if a line were pulled too hard. It appears after animDelay seconds.
class WidgetTutorialLineTensionMeter : public OrvelWidget {
public:
    static WidgetTutorialLineTensionMeter& Create(float animDelay);

private:
    Task StrainCR(float animDelay);

    WidgetTensionMeter* _lineTension = nullptr;
};

}
