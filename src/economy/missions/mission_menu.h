// Missions on the screen: all of them in a list, the one of the tutorial beside the sea, and a notice for each tier
// that can be claimed.
#pragma once

#include "economy/missions/mission_manager.h"
#include "ui/orvel_label.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_meter.h"
#include "ui/orvel_scroller.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;
class ToastNotificationController;

class MissionBoxWidget : public OrvelWidget {
public:
    static MissionBoxWidget& Create(GameMenuContext& context, Mission& mission);
    void ShowRedeemPointer(); // whenever there is something to claim

private:
    void RefreshMission();
    void Redeem(Vec3 place);

    GameMenuContext* _context = nullptr;
    Mission* _mission = nullptr;
    OrvelWidget* _rewardHolder = nullptr;
    OrvelMeter* _meter = nullptr;
    OrvelLabel *_meterProgressLabel = nullptr, *_descriptionLabel = nullptr;
    bool _showRedeemPointer = false;
    std::optional<std::pair<int, int>> _shown; // redeemed level and progress
};

class MissionMenuView : public OrvelView {
public:
    static void Show(GameMenuContext& context);
    void OnFocus() override;

private:
    void RefreshMissions();
    bool HasRedeemableInSight() const;
    void ScrollToRedeemable();

    GameMenuContext* _context = nullptr;
    OrvelScroller* _scroller = nullptr;
    std::map<const Mission*, MissionBoxWidget*> _missionBoxes;
    const Mission* _next = nullptr; // to be claimed
};

class ToastNotificationMissionController : public Component {
public:
    ToastNotificationMissionController& Setup(GameMenuContext& context, ToastNotificationController& toastController);

private:
    void OnMissionsUpdated(const std::vector<Mission*>& missions);

    GameMenuContext* _context = nullptr;
    ToastNotificationController* _toastController = nullptr;
    std::map<const Mission*, int> _toastSeen; // the tier that was announced
    bool _isFirstUpdateDone = false;          // what could be claimed before is no news
};

}
