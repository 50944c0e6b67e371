// What follows a catch of the player: its photo, the catch screen when it is worth one, and the sale, whose coins fly
// into the HUD.
#pragma once

#include "engine/component.h"
#include "engine/render/material.h"
#include "engine/vector.h"
#include "gamedata/fish_database.h"
#include "model/caught_fish.h"

namespace tidewake {

class Entity;
class FishCaughtMenuView;
class GameMenuContext;
class OrvelWidget;
class PictureUIWidget;

class FishCaughtMenuController : public Component {
public:
    FishCaughtMenuController& Setup(GameMenuContext& context);

    // Each calls redeem once its coins or its experience have arrived.
    void HandleFishCollected(const FishCatch& caught, std::function<void()> redeem);
    void HandleXP(int xp, std::function<void()> redeem);
    void ShowFishCaughtMenu(const FishConfig& fish, const FishCatch& caught, std::function<void()> redeem);

    bool CanShowFishCaughtMenu(const CaughtFish& fish) const; // the first photo of it, or the largest
    void TakeGamePicture(Entity& hookedEntity);               // when it comes out of the water
    OrvelWidget* GetXPWidget() const;                         // none while no catch is shown

private:
    std::string GetPictureName(const std::string& fishId) const;
    void OnSellFishButtonClicked(const FishConfig& fish, const FishCatch& caught, std::function<void()> redeem);
    void SellFishAndCloseView(const FishConfig& fish, const FishCatch& caught, std::function<void()> redeem);
    void SellFish(const FishConfig& fish, const FishCatch& caught, const std::function<void()>& redeem);
    void AnimatePicture();
    void OnFishCaughtPictureReady(const std::string& fishId, int xpIncrease);
    Vec3 RodTipOnCanvas() const;

    GameMenuContext* _context = nullptr;
    Weak<FishCaughtMenuView> _fishCaughtMenuView; // while it is open
    PictureUIWidget* _sharingWidget = nullptr;
    MaterialRef _lastPictureMat;
    Vec3 _xpSpawnPosition;
    bool _pictureTaken = false;            // the photo of the open screen is kept
    std::function<void()> _onPictureTaken; // a sale that waits for it
};

}
