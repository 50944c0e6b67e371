#include "benchmarks/bench.h"
#include "engine/log.h"
#include "tests/empty_graphics.h"
#include "ui/orvel_button.h"
#include "ui/orvel_grid.h"
#include "ui/orvel_view.h"

#include <chrono>

namespace tidewake {
namespace {

// The time to lay out ten rows of ten columns of ten widgets, some of fixed and some of flexible size, after the width
// of the view has changed.
const Bench RELAYOUT("ui/relayout-us", "us", [] {
    LogCapture log;
    Scene scene;
    auto& canvas = NewChild<OrvelCanvas>(scene.Root()).Setup();
    auto& view = OrvelView::Create<OrvelView>(canvas);
    auto& rows = view.Add(OrvelLayout::Create(OrvelDirection::Vertical));
    for (int r = 0; r < 10; ++r) {
        auto& columns = rows.Add(OrvelLayout::Create(OrvelDirection::Horizontal));
        for (int c = 0; c < 10; ++c) {
            auto& cell =
                columns.Add(OrvelLayout::Create(c % 2 ? OrvelDirection::Vertical : OrvelDirection::Horizontal));
            for (int i = 0; i < 10; ++i) cell.Add(i % 3 ? OrvelSpacer::Create() : OrvelSpacer::Create(Fixed(0.2f)));
        }
    }
    canvas.Push(view);
    scene.RunFrame(1 / 60.0);
    scene.RunFrame(1 / 60.0);
    float width = 40;
    return SecondsOf([&] { view.Layout({-20, -10, width = 81 - width, 20}); }) * 1e6;
});

// The time to create a screen with 100 buttons and 100 labels, and to draw its first frame.
const Bench OPEN_SCREEN("ui/open-screen-ms", "ms", [] {
    LogCapture log;
    EmptyWindow();
    Scene scene;
    auto& canvas = NewChild<OrvelCanvas>(scene.Root()).Setup();
    double best = INFINITY;
    for (int round = 0; round < 50; ++round) {
        auto start = std::chrono::steady_clock::now();
        auto& view = OrvelView::Create<OrvelView>(canvas);
        auto& grid = view.Add(OrvelGrid::Create(10, 20));
        for (int i = 0; i < 100; ++i) {
            grid.Add(OrvelButton::Create("Button " + std::to_string(i)));
            grid.Add(OrvelLabel::Create("Label " + std::to_string(i)));
        }
        canvas.Push(view);
        scene.RunFrame(1 / 60.0);
        best = std::min(best, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        canvas.Pop();
        scene.RunFrame(1 / 60.0);
    }
    return best * 1e3;
});

}
}
