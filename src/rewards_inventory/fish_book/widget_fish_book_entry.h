// One species in the fish book: its picture, its best grade and, if the game mode has upgrades, its level and progress.
#pragma once

#include "model/wire_records.h"
#include "rewards_inventory/fish_book/widget_fish_visual.h"
#include "ui/orvel_label.h"
#include "ui/orvel_meter.h"

namespace tidewake {

class PlayerFishBook;
class WidgetParticle;

// What the fish book shows in the current game mode
struct FishBookKind {
    bool HasUpgrades = false; // species have levels
    bool HasPhotos = false;   // entries show the player's own photos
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
    void Highlight(); // puts light behind the tile of a new fish, or of one that levels up while the book is open

    const PlayerFishBook* _fishBook = nullptr;
    const FishConfig* _fishConfig = nullptr;
    OrvelWidget *_fishBox = nullptr, *_ratingLayout = nullptr;
    WidgetFishVisual* _fishWidget = nullptr; // null if a photo is shown instead
    OrvelWidget* _mystery = nullptr;         // behind a fish that isn't caught yet; null like _fishWidget
    OrvelLabel *_newLabel = nullptr, *_bonusLevelLabel = nullptr, *_bonusLevelMeterLabel = nullptr;
    OrvelMeter* _bonusLevelMeter = nullptr;  // null if fish have no levels
    OrvelWidget* _upgradableFrame = nullptr; // null like _bonusLevelMeter
    OrvelWidget* _upgradeArrow = nullptr;    // null like _bonusLevelMeter
    OrvelWidget* _crown = nullptr;           // instead of the meter at the highest level; null like _bonusLevelMeter
    OrvelWidget* _light = nullptr;           // null until the fish is highlighted
    int _level = MAX_LEVEL;                  // the level that is displayed
    WidgetParticle* _upgradableFX = nullptr;
};

}
