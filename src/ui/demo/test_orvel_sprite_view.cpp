#include "ui/demo/test_orvel_sprite_view.h"

#include "common/enum_util.h"
#include "common/text_format.h"
#include "ui/demo/test_orvel_styles.h"
#include "ui/orvel_button.h"
#include "ui/orvel_icon.h"

namespace tidewake {

TestOrvelSpriteView& TestOrvelSpriteView::Create(OrvelCanvas& canvas) {
    auto& view = OrvelView::Create<TestOrvelSpriteView>(canvas);
    const auto& styles = TestOrvelStyles::Get();
    view._sprite = &OrvelSpriteRenderer::Create(OrvelSettings::IconRedX).SetStretch(view._stretch);
    view._sprite->SetSize(3, 3);

    auto& buttons = Column();
    for (int i = 0; i <= int(OrvelStretch::FullRatio); ++i) {
        auto stretch = OrvelStretch(i);
        buttons.Add(OrvelButton::Create(StringUtil::SplitWithSpacesOnUppercase(EnumUtil::Name(stretch))))
            .AddCallback([&view, stretch] {
                if (std::exchange(view._stretch, stretch) != stretch) view._sprite->SetStretch(stretch);
            });
    }
    auto& root = canvas.IsLandscape() ? Row() : Column();
    root.Add(OrvelIcon::Create(styles.PaddedIcon, *view._sprite));
    root.Add(Column(buttons).SetStyle(styles.LargePadding));
    view.Add(root);
    return view;
}

}
