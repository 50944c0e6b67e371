#include "ui/demo/test_orvel_view_basic.h"

#include "engine/log.h"
#include "ui/demo/test_orvel_styles.h"
#include "ui/orvel_label.h"

namespace tidewake {

static OrvelSpacer& Band(Color color, OrvelLabel& label) {
    auto& band =
        OrvelSpacer::Create(OrvelStyle::On(OrvelSettings::DefaultStyle(), [=](OrvelStyleData& data, const auto&) {
            data.BackgroundRendererDescriptor = Plain(color);
        }));
    band.Add(label);
    return band;
}

TestOrvelViewBasic& TestOrvelViewBasic::Create(OrvelCanvas& canvas) {
    auto& view = OrvelView::Create<TestOrvelViewBasic>(canvas);
    view.Add(Column(Band(TestOrvelStyles::Red, OrvelLabel::Create("Top")),
                    Keep(view._middle, Band(TestOrvelStyles::Green, OrvelLabel::Create("Middle"))),
                    Band(TestOrvelStyles::Blue, Keep(view._bottomLabel, OrvelLabel::Create("Bottom")))));
    view.Start(view.ChangeCR());
    return view;
}

Task TestOrvelViewBasic::ChangeCR() {
    LogInformation("PHASE 1");
    co_await Seconds(0.5f);
    LogInformation("PHASE 2");
    _middle->Destroy();
    co_await Seconds(0.5f);
    LogInformation("PHASE 3");
    _bottomLabel->SetStyle(OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const auto&) {
        data.FontName = OrvelSettings::FontHugeLabel;
        data.FontColor = TestOrvelStyles::Green;
    }));
}

}
