// One species in the fish book: how it looks, its best grade, and, where fish can be raised, how far it is.
#pragma once

#include "model/wire_records.h"
#include "rewards_inventory/fish_book/widget_fish_visual.h"
#include "ui/orvel_label.h"
#include "ui/orvel_meter.h"

namespace tidewake {

class PlayerFishBook;
class WidgetParticle;

// Which kind of book the game mode has
struct FishBookKind {
    bool HasUpgrades = false; // species rise by levels
    bool HasPhotos = false;   // tiles show the player's own
};

class WidgetFishBookEntry : public OrvelWidget {
public:
    static WidgetFishBookEntry& Create(const PlayerFishBook& fishBook, const FishConfig& config, FishBookKind kind,
                                       const std::string& pictureName);
    void UpdateFish(const FishBookEntryProfile& profile, bool isNewFish, bool canAffordUpgradeCost);

    static const StyleRef& MeterStyle();
    static constexpr int MAX_LEVEL = 10;

private:
    void UpdateLevel(const FishBookEntryProfile& profile, bool canAffordUpgradeCost);

    const PlayerFishBook* _fishBook = nullptr;
    const FishConfig* _fishConfig = nullptr;
    OrvelWidget *_fishBox = nullptr, *_ratingLayout = nullptr;
    WidgetFishVisual* _fishWidget = nullptr; // none where a photo is shown
    OrvelLabel *_newLabel = nullptr, *_bonusLevelLabel = nullptr, *_bonusLevelMeterLabel = nullptr;
    OrvelMeter* _bonusLevelMeter = nullptr; // none where there are no levels
    WidgetParticle* _upgradableFX = nullptr;
};

}
