#include "hud/widgets/widget_fader.h"

#include "ui/orvel_extension.h"

namespace tidewake {

WidgetFader& WidgetFader::Create() {
    auto& fader = OrvelUtil::Create<WidgetFader>(OrvelSettings::DefaultStyle());
    fader.SetVisible(false);
    return fader;
}

void WidgetFader::LayoutChildsImpl() {
    OrvelWidget::LayoutChildsImpl();
    if (std::exchange(_firstLayout, false)) Start(FadeInCR());
}

Task WidgetFader::FadeInCR() {
    DoFadeChildren(*this, 0, 0);
    co_await NextFrame();
    SetVisible(true);
    if (_fadeDelay > 0) co_await Seconds(_fadeDelay);
    DoFadeChildren(*this, 1, _fadeDuration);
    co_await Seconds(_fadeDuration);
    if (_onFadeInCompletion) _onFadeInCompletion();
}

}
