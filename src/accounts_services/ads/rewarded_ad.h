// An ad that pays a reward for being watched. No ad network is connected: instead of an ad, the player sees a picture
// of the game and a countdown of a few seconds.
#pragma once

#include "engine/component.h"
#include "engine/event.h"

namespace tidewake {

class SystemContext;

class RewardedAd : public Component {
public:
    RewardedAd& Setup(SystemContext& system, std::string adUnitID);
    void Load();
    bool IsLoaded() const { return _isLoaded; }
    void Show(); // call once after each Load

    Event<> LoadedEvent, OpeningEvent, UserEarnedRewardEvent, ClosedEvent;
    Event<const std::string&> FailedToLoadEvent, FailedToShowEvent; // pass the reason

private:
    SystemContext* _system = nullptr;
    std::string _adUnitID;
    bool _isLoaded = false;
};

}
