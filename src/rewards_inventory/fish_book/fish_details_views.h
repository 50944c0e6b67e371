// One species of the fish book, near: the way to its next level, or the photo that the player keeps.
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
    void OnUpdate() override; // the answer to an upgrade comes at any time, or never

private:
    void RefreshFish(bool animate);

    GameMenuContext* _context = nullptr;
    const FishConfig* _fishConfig = nullptr;
    WidgetPopup* _popup = nullptr;
    OrvelMeter* _bonusLevelMeter = nullptr;
    WidgetFishVisual* _visual = nullptr;
    int _level = 0;                  // as shown
    OrvelWidget* _rewards = nullptr; // of the next level
    OrvelLabel *_bonusLevelMeterLabel = nullptr, *_fishSizeBonusLabel = nullptr, *_missingFishAmountLabel = nullptr;
};

// Where fish have no levels
class FishBookFishDetailsView : public OrvelView {
public:
    static FishBookFishDetailsView& Create(GameMenuContext& context, const FishConfig& fishConfig);
};

class FishBookPhotoDetailsView : public OrvelView {
public:
    static FishBookPhotoDetailsView& Create(GameMenuContext& context, const FishConfig& fishConfig,
                                            const std::string& pictureName);
    OrvelButton* ShareButton = nullptr;                  // none when the photo cannot be shown
    bool HandleFinger(const FingerRef& finger) override; // a touch beside its buttons closes it

protected:
    void LayoutImpl(Rect zone) override;

private:
    OrvelWidget* _pictureLayout = nullptr;
};

}
