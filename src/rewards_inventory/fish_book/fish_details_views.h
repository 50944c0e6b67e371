// Details of one species in the fish book: its next upgrade, its picture, or the player's photo of it.
#pragma once

#include "gamedata/fish_database.h"
#include "model/goods_inventory.h"
#include "ui/orvel_button.h"
#include "ui/orvel_meter.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;
class WidgetFishVisual;
class WidgetPopup;

class FishBookUpgradeMenuView : public OrvelView {
public:
    static FishBookUpgradeMenuView& Create(GameMenuContext& context, const FishConfig& fishConfig);
    const FishConfig& Fish() const { return *_fishConfig; }
    OrvelButton* UpgradeButton = nullptr;

protected:
    // Updates the upgrade button, because the reply to an upgrade may come at any time, or never.
    void OnUpdate() override;

private:
    void RefreshFish(bool animate);

    GameMenuContext* _context = nullptr;
    const FishConfig* _fishConfig = nullptr;
    WidgetPopup* _popup = nullptr;
    OrvelMeter* _bonusLevelMeter = nullptr;
    WidgetFishVisual* _visual = nullptr;
    int _level = 0;                  // the fish's level that is displayed
    OrvelWidget* _crown = nullptr;   // on the button if the fish has reached the highest level
    OrvelWidget* _rewards = nullptr; // what the next level gives
    OrvelLabel *_bonusLevelMeterLabel = nullptr, *_fishSizeBonusLabel = nullptr, *_missingFishAmountLabel = nullptr;
};

// Shown if fish have no levels in this game mode and there is no photo of the fish.
class FishBookFishDetailsView : public OrvelView {
public:
    static FishBookFishDetailsView& Create(GameMenuContext& context, const FishConfig& fishConfig);
};

class FishBookPhotoDetailsView : public OrvelView {
public:
    static FishBookPhotoDetailsView& Create(GameMenuContext& context, const FishConfig& fishConfig,
                                            const std::string& pictureName);
    OrvelButton* ShareButton = nullptr;                  // null if the photo can't be loaded
    bool HandleFinger(const FingerRef& finger) override; // a touch outside the buttons closes the screen

protected:
    void LayoutImpl(Rect zone) override;

private:
    OrvelWidget* _pictureLayout = nullptr;
};

}
