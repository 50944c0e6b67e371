// What happens after the player's catch: a photo; the catch screen, for a species' first photo or a new record; and the
// sale, with coins that fly to the HUD.
#pragma once

#include "engine/component.h"
#include "engine/render/material.h"
#include "engine/vector.h"
#include "gamedata/fish_database.h"
#include "model/caught_fish.h"

namespace tidewake {

class BoatEntity;
class Entity;
class FishCaughtMenuView;
class GameMenuContext;
class OrvelWidget;
class PictureUIWidget;

class FishCaughtMenuController : public Component {
public:
    FishCaughtMenuController& Setup(GameMenuContext& context);

    // redeem is called when the coins or the experience have reached the HUD.
    void HandleFishCollected(const FishCatch& caught, std::function<void()> redeem);
    void HandleXP(int xp, std::function<void()> redeem);
    void ShowFishCaughtMenu(const FishConfig& fish, const FishCatch& caught, std::function<void()> redeem);

    bool CanShowFishCaughtMenu(const CaughtFish& fish) const; // true for a species' first photo and for a new record
    void TakeGamePicture(Entity& hookedEntity);               // call this when a fish has been reeled in
    OrvelWidget* GetXPWidget() const;                         // null if the catch screen is closed

private:
    std::string GetPictureName(const std::string& fishId) const;
    void OnSellFishButtonClicked(const FishConfig& fish, const FishCatch& caught, std::function<void()> redeem);
    void SellFishAndCloseView(const FishConfig& fish, const FishCatch& caught, std::function<void()> redeem);
    void SellFish(const FishConfig& fish, const FishCatch& caught, const std::function<void()>& redeem);
    void SetFishInPhotos(bool isIn);
    void ArrangePhoto(Entity& hookedEntity, BoatEntity& boat);
    void AnimatePicture();
    void OnFishCaughtPictureReady(const std::string& fishId, int xpIncrease);
    Vec3 RodTipOnCanvas() const;

    GameMenuContext* _context = nullptr;
    Weak<FishCaughtMenuView> _fishCaughtMenuView; // null if the catch screen is closed
    PictureUIWidget* _sharingWidget = nullptr;
    MaterialRef _lastPictureMat;
    Vec3 _xpSpawnPosition;
    bool _pictureTaken = false;            // true once the catch screen's photo has been saved
    std::function<void()> _onPictureTaken; // a sale that waits for the photo
};

}
