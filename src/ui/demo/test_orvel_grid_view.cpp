#include "ui/demo/test_orvel_grid_view.h"

#include "engine/random.h"
#include "ui/demo/test_orvel_styles.h"
#include "ui/orvel_button.h"
#include "ui/orvel_scroller.h"
#include "ui/orvel_viewport.h"

namespace tidewake {

OrvelWidget& TestOrvelGridView::NewSection(OrvelDirection direction) {
    const auto& styles = TestOrvelStyles::Get();
    auto& viewport = OrvelViewport::Create(styles.Viewport);
    _grids.push_back(&viewport.Add(OrvelScroller::Create(styles.Scroller, direction, 1))
                          .Add(OrvelDynamicGrid::Create(direction, 3, 2)));
    return viewport.SetSize(Fluid(3));
}

TestOrvelGridView& TestOrvelGridView::Create(OrvelCanvas& canvas) {
    auto& view = OrvelView::Create<TestOrvelGridView>(canvas);
    view.Add(Column(view.NewSection(OrvelDirection::Horizontal), view.NewSection(OrvelDirection::Vertical),
                    Row(OrvelButton::Create("Add Item").AddCallback([&view] { view.AddItem(); }),
                        OrvelButton::Create("Remove Item").AddCallback([&view] { view.RemoveItem(); }))));
    return view;
}

void TestOrvelGridView::AddItem() {
    for (auto* grid : _grids) grid->Add(OrvelLabel::Create(TestOrvelStyles::Get().FixedLayout, std::to_string(_index)));
    ++_index;
}

void TestOrvelGridView::RemoveItem() {
    for (auto* grid : _grids)
        if (!grid->IsEmpty())
            grid->GetChilds()[size_t(Random::Global().Int(0, int(grid->GetChilds().size())))]->Destroy();
}

}
