#include "ui/demo/test_orvel_scrollers_view.h"

#include "ui/demo/test_orvel_styles.h"
#include "ui/orvel_button.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_viewport.h"

namespace tidewake {

using enum OrvelDirection;

OrvelWidget& TestOrvelScrollersView::NewScroller(OrvelDirection direction) {
    const auto& styles = TestOrvelStyles::Get();
    auto& scroller = OrvelScroller::Create(styles.MediumPadding, direction, 3.5f);
    for (int number = 1; number <= _cpt; ++number) scroller.Add(NewEntry(number, direction));
    (direction == Vertical ? _scrollerVertical : _scrollerHorizontal) = &scroller;

    auto& block = OrvelSpacer::Create(styles.Viewport);
    block.Add(OrvelViewport::Create(styles.Scroller)).Add(scroller);
    return block;
}

OrvelWidget& TestOrvelScrollersView::NewEntry(int number, OrvelDirection direction) {
    const auto& styles = TestOrvelStyles::Get();
    auto& slice = OrvelSlice9Renderer::Create(Canvas()->MaterialCache(), OrvelSettings::Slice9Background);
    auto icon = [](OrvelIcon& shown, const char* caption) -> OrvelLayout& {
        return Column(shown.SetSize(Fluid(6)), OrvelLabel::Create(caption));
    };
    auto& content = direction == Vertical ? Row() : Column();
    content.Add(OrvelLabel::Create("Label #" + std::to_string(number)));
    content.Add(icon(OrvelIcon::Create(OrvelSettings::IconRedX), "Sprite"));
    content.Add(icon(OrvelIcon::Create(styles.MediumPadding, slice), "Slice9"));
    content.Add(icon(OrvelIcon::Create(styles.MediumPadding, OrvelQuadRenderer::Create(TestOrvelStyles::Red)), "Quad"));

    auto& entry = OrvelSpacer::Create(styles.ScrollerItem);
    entry.Add(content.SetStyle(styles.MediumPadding));
    return entry;
}

TestOrvelScrollersView& TestOrvelScrollersView::Create(OrvelCanvas& canvas) {
    auto& view = OrvelView::Create<TestOrvelScrollersView>(canvas);
    auto button = [](const char* caption, auto action) -> OrvelButton& {
        auto& made = OrvelButton::Create(TestOrvelStyles::Get().MediumPadding, caption).AddCallback(action);
        made.Label()->SetWordWrapping(true);
        return made;
    };
    auto& lists = OrvelLayout::Create(canvas.IsLandscape() ? Horizontal : Vertical);
    lists.Add(view.NewScroller(Horizontal));
    lists.Add(view.NewScroller(Vertical));
    view.Add(Column(lists, Row(button("Remove first entry", [&view] { view.RemoveFirst(); }),
                               button("Add last entry", [&view] { view.AddLast(); }),
                               button("Go to 32", [&view] { view.GoTo(31, 0); }),
                               button("Slide to 21", [&view] { view.GoTo(20, 0.5f); }))
                               .SetSize(Fixed(5))));
    return view;
}

void TestOrvelScrollersView::AddLast() {
    ++_cpt;
    _scrollerHorizontal->Add(NewEntry(_cpt, Horizontal));
    _scrollerVertical->Add(NewEntry(_cpt, Vertical));
}

void TestOrvelScrollersView::RemoveFirst() {
    for (auto* scroller : {_scrollerHorizontal, _scrollerVertical})
        if (!scroller->GetChilds().empty()) scroller->GetChilds()[0]->Destroy();
}

void TestOrvelScrollersView::GoTo(int index, float duration) {
    for (auto* scroller : {_scrollerHorizontal, _scrollerVertical})
        if (index >= 1 && index < int(scroller->GetChilds().size()))
            scroller->ScrollToOverTime(*scroller->GetChilds()[size_t(index)], OrvelScrollerScrollBehavior::First,
                                       duration);
}

}
