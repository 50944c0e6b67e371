// A container whose contents fade in when they are first laid out.
#pragma once

#include "ui/orvel_widget.h"

namespace tidewake {

class WidgetFader : public OrvelWidget {
public:
    static WidgetFader& Create();
    // Call the setters before the first layout, which starts the fading.
    void SetFadeDuration(float seconds) { _fadeDuration = seconds; }
    void SetFadeDelay(float seconds) { _fadeDelay = seconds; }
    void SetOnFadeInCompletion(std::function<void()> action) { _onFadeInCompletion = std::move(action); }

protected:
    void LayoutChildsImpl() override;

private:
    Task FadeInCR();

    float _fadeDuration = 0.15f, _fadeDelay = 0;
    std::function<void()> _onFadeInCompletion;
    bool _firstLayout = true;
};

}
