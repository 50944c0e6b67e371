// One film that pays for being watched. No ads network is connected: the film is a picture of the game itself, shown
// for as long as an ad takes.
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
    void Show(); // once

    Event<> LoadedEvent, OpeningEvent, UserEarnedRewardEvent, ClosedEvent;
    Event<const std::string&> FailedToLoadEvent, FailedToShowEvent; // the reason

private:
    SystemContext* _system = nullptr;
    std::string _adUnitID;
    bool _isLoaded = false;
};

}
