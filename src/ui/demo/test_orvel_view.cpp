#include "ui/demo/test_orvel_view.h"

#include "common/enum_util.h"
#include "common/text_format.h"
#include "ui/orvel_button.h"

namespace tidewake {

TestOrvelView& TestOrvelView::Create(OrvelCanvas& canvas, std::function<void(OrvelTestType)> onButtonClicked) {
    auto& view = OrvelView::Create<TestOrvelView>(canvas);
    auto& buttons = Column();
    for (int i = 0; i <= int(OrvelTestType::Spacing); ++i) {
        auto type = OrvelTestType(i);
        buttons.Add(OrvelButton::Create(StringUtil::SplitWithSpacesOnUppercase(EnumUtil::Name(type))))
            .AddCallback([=] { onButtonClicked(type); })
            .SetSize(Fixed(4.5f))
            .SetMargin(Fixed(OrvelSettings::DefaultSpacing));
    }
    view.Add(Column(buttons, OrvelLabel::Create("Press ESC to come back to this screen").SetSize(Fixed(3))));
    return view;
}

void TestOrvelView::OnFocus() {
    OrvelView::OnFocus();
    SetVisible(true);
}

void TestOrvelView::OnBlur() {
    OrvelView::OnBlur();
    SetVisible(false);
}

}
