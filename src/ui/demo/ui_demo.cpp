#include "ui/demo/ui_demo.h"

#include "engine/log.h"
#include "engine/render/screen.h"
#include "ui/demo/test_orvel_align_view.h"
#include "ui/demo/test_orvel_grid_view.h"
#include "ui/demo/test_orvel_layout_view.h"
#include "ui/demo/test_orvel_meter_view.h"
#include "ui/demo/test_orvel_scrollers_view.h"
#include "ui/demo/test_orvel_spacing_view.h"
#include "ui/demo/test_orvel_sprite_view.h"

namespace tidewake {

void OpenUiDemo(Scene& scene) { NewChild<TestOrvel>(scene.Root()); }

void TestOrvel::OnCreate() {
    _canvas = &NewChild<OrvelCanvas>(*this).Setup(nullptr, TestOrvelStyles::Get().Default);
    NewChild<TestOrvelController>(*this).Setup(*_canvas);
    _width = Screen::Width;
    _height = Screen::Height;
}

// This canvas has no IOrvelSystem that would notify it when the window is resized.
void TestOrvel::OnUpdate() {
    int width = std::exchange(_width, Screen::Width), height = std::exchange(_height, Screen::Height);
    if (width != _width || height != _height) _canvas->OnScreenSizeChanged();
}

TestOrvelController& TestOrvelController::Setup(OrvelCanvas& canvas) {
    _canvas = &canvas;
    canvas.Push(TestOrvelView::Create(canvas, [this](OrvelTestType testType) { ShowView(testType); }));
    return *this;
}

void TestOrvelController::ShowView(OrvelTestType testType) {
    if (_currentView.Live()) return;
    _currentView = CreateView(*_canvas, testType);
    if (_currentView) _canvas->Push(*_currentView);
}

OrvelView* TestOrvelController::CreateView(OrvelCanvas& canvas, OrvelTestType testType) {
    switch (testType) {
    case OrvelTestType::Align: return &TestOrvelAlignView::Create(canvas);
    case OrvelTestType::Layout: return &TestOrvelLayoutView::Create(canvas);
    case OrvelTestType::Scrollers: return &TestOrvelScrollersView::Create(canvas);
    case OrvelTestType::Meters: return &TestOrvelMeterView::Create(canvas);
    case OrvelTestType::Sprites: return &TestOrvelSpriteView::Create(canvas);
    case OrvelTestType::DynamicGrids: return &TestOrvelGridView::Create(canvas);
    case OrvelTestType::Spacing: return &TestOrvelSpacingView::Create(canvas);
    }
    LogWarning("OrvelTestType not supported : " + std::to_string(int(testType)));
    return nullptr;
}

void TestOrvelController::OnUpdate() {
    if (!_currentView.Live() || !DeviceInput::WentDown(KeyCode::Escape)) return;
    _canvas->Pop();
    _currentView = nullptr;
}

}
