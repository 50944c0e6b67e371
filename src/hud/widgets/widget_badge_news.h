// A badge that shows itself while something waits for the player.
#pragma once

#include "hud/widgets/widget_badge.h"

namespace tidewake {

class WidgetBadgeNews : public OrvelWidget {
public:
    // The news is a short text such as a count; while it is empty nothing waits.
    static WidgetBadgeNews& Create(std::function<std::string()> news);
    template<class... Args> WidgetBadgeNews& Watch(Event<Args...>& changes) {
        changes.Join(*this, [this](Args...) { UpdateVisibility(); });
        return *this;
    }
    void UpdateVisibility(); // also after it was hidden by a touch
    WidgetBadge& Badge() const { return *_badge; }

private:
    std::function<std::string()> _news;
    WidgetBadge* _badge = nullptr;
};

}
