// A scene that shows the layout rules and widgets of the UI toolkit, without any game code.
#pragma once

#include "ui/demo/test_orvel_view.h"

namespace tidewake {

void OpenUiDemo(Scene& scene);

// Opens one demo view at a time over the menu. Escape closes it.
class TestOrvelController : public Component {
public:
    TestOrvelController& Setup(OrvelCanvas& canvas);
    void ShowView(OrvelTestType testType);
    // Returns null and logs a warning if the type is invalid.
    static OrvelView* CreateView(OrvelCanvas& canvas, OrvelTestType testType);

protected:
    void OnUpdate() override;

private:
    OrvelCanvas* _canvas = nullptr;
    Weak<OrvelView> _currentView;
};

// The root of the demo scene. Creates the canvas and its controller.
class TestOrvel : public Component {
protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    OrvelCanvas* _canvas = nullptr;
    int _width = 0, _height = 0; // size of the screen in pixels
};

}
