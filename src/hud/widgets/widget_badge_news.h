// A badge that is visible only while there is news for the player.
#pragma once

#include "hud/widgets/widget_badge.h"

namespace tidewake {

class WidgetBadgeNews : public OrvelWidget {
public:
    // news returns a short text for the badge, such as a count, or an empty one if there is no news.
    static WidgetBadgeNews& Create(std::function<std::string()> news);
    template<class... Args> WidgetBadgeNews& Watch(Event<Args...>& changes) {
        changes.Join(*this, [this](Args...) { UpdateVisibility(); });
        return *this;
    }
    void UpdateVisibility(); // shows the badge if there is news, even if a touch had hidden it
    WidgetBadge& Badge() const { return *_badge; }

private:
    std::function<std::string()> _news;
    WidgetBadge* _badge = nullptr;
};

}
