// The mission menu; the box for a single mission, which the tutorial also shows in the HUD; and the toasts that appear
// when the next reward of a mission can be claimed.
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
    void ShowRedeemPointer(); // from now on, points at the reward whenever it can be claimed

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
    const Mission* _next = nullptr; // the first mission with a reward to claim
};

class ToastNotificationMissionController : public Component {
public:
    ToastNotificationMissionController& Setup(GameMenuContext& context, ToastNotificationController& toastController);

private:
    void OnMissionsUpdated(const std::vector<Mission*>& missions);

    GameMenuContext* _context = nullptr;
    ToastNotificationController* _toastController = nullptr;
    // The RedeemedLevel at which a mission's last toast was shown or skipped. Its next toast needs a higher level.
    std::map<const Mission*, int> _toastSeen;
    bool _isFirstUpdateDone = false; // the first update shows no toasts, because its rewards may be old
};

}
