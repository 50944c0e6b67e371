#include "ui/demo/test_orvel_align_view.h"

#include "common/enum_util.h"
#include "common/text_format.h"
#include "ui/demo/test_orvel_styles.h"
#include "ui/orvel_button.h"
#include "ui/orvel_grid.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_slice9_renderer.h"

namespace tidewake {

static OrvelIcon& Small(OrvelRenderer& renderer) {
    renderer.SetSize(3, 3);
    return OrvelIcon::Create(TestOrvelStyles::Get().TestBackground, renderer);
}

TestOrvelAlignView& TestOrvelAlignView::Create(OrvelCanvas& canvas) {
    auto& view = OrvelView::Create<TestOrvelAlignView>(canvas);
    const auto& styles = TestOrvelStyles::Get();
    auto& sprite = OrvelSpriteRenderer::Create(OrvelSettings::IconRedX).SetStretch(OrvelStretch::None);
    auto& slice = OrvelSlice9Renderer::Create(canvas.MaterialCache(), OrvelSettings::Slice9Background);
    view._tested = {&OrvelLabel::Create(styles.TestBackground, "Test"), &Small(sprite), &Small(slice),
                    &Small(OrvelQuadRenderer::Create(TestOrvelStyles::Red))};

    auto& cells = OrvelGrid::Create(2, 2);
    const char* captions[] = {"Label", "Sprite", "Slice 9", "Quad"};
    for (size_t i = 0; i < view._tested.size(); ++i)
        cells.Add(Column(view._tested[i]->SetSize(Fluid(8)), OrvelLabel::Create(captions[i])))
            .SetMargin(Fixed(OrvelSettings::DefaultSpacing));

    auto& buttons = OrvelGrid::Create(styles.Grid, 3, 3);
    using enum OrvelAlign;
    for (OrvelAlign align : {TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight}) {
        auto name = StringUtil::SplitWithSpacesOnUppercase(EnumUtil::Name(align));
        buttons.Add(OrvelButton::Create(styles.LayoutButton, name)).AddCallback([&view, align] { view.Change(align); });
    }
    buttons.SetConstraint(OrvelConstraint::Square).SetSize(Fluid(5));

    auto& root = canvas.IsLandscape() ? Row() : Column();
    root.Add(cells.SetSize(Fluid(4)));
    root.Add(Column(Column(OrvelLabel::Create("Alignment"), buttons).SetSize(Fluid(2.5f))).SetSize(Fluid(6)));
    view.Add(root);
    view.Change(Center);
    return view;
}

void TestOrvelAlignView::Change(OrvelAlign alignment) {
    _currentAlignment = alignment;
    for (OrvelWidget* widget : _tested) {
        widget->SetStyle(TestOrvelStyles::Get().Align(alignment));
        widget->SetAlignment(alignment); // a style sets the alignment only if the widget has none yet
    }
}

}
