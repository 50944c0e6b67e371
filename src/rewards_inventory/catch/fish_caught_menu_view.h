// The catch screen: a photo of the fish with its length, its grade and its value. Selling the fish closes the screen.
#pragma once

#include "engine/render/material.h"
#include "gamedata/fish_database.h"
#include "model/caught_fish.h"
#include "ui/orvel_button.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;
class WidgetParticle;
struct LeaderboardHandle;

class FishCaughtMenuView : public OrvelView {
public:
    // If photo is null, the species' usual picture takes its place.
    static FishCaughtMenuView& Create(GameMenuContext& context, const FishConfig& fish, const FishCatch& caught,
                                      MaterialRef photo);

    OrvelButton* SellButton = nullptr;
    OrvelButton* ShareButton = nullptr;   // hidden until the photo has been saved; null during the XP tutorial
    OrvelWidget* PictureLayout = nullptr; // the part of the screen that is saved as a photo

    Vec3 GetXPIconPosition() const; // where flying experience icons start
    void SetNonPictureWidgetVisible(bool visible);
    void RemoveNonPictureWidgets();
    bool HandleFinger(const FingerRef& finger) override; // takes every touch, so that none reaches what is behind

protected:
    void LayoutImpl(Rect zone) override;
    void LayoutChildsImpl() override;

private:
    OrvelWidget& CreatePicture(MaterialRef photo);
    OrvelWidget& CreatePictureInfo();
    OrvelButton& CreateSellButton();
    bool IsXPTutorialNeeded() const;
    Vec3 BehindPhoto(Vec3 at) const;
    void StartAnimation();
    void Stamp(OrvelWidget& stamp, float from, float seconds, float delay, std::function<void()> whenDown);
    void OnLeaderboardRefreshed(const LeaderboardHandle& handle);

    GameMenuContext* _context = nullptr;
    const FishConfig* _fish = nullptr;
    FishCatch _caught;
    Rating _fishRating = Rating::D;
    bool _isBestFish = false;
    OrvelWidget *_topSpacer = nullptr, *_rankingSpacer = nullptr, *_ratingIcon = nullptr;
    OrvelIcon* _flashOverlay = nullptr;
    WidgetParticle* _shine = nullptr; // behind the photo
    OrvelLabel *_titleLabel = nullptr, *_fishLengthLabel = nullptr, *_fishLengthRankingLabel = nullptr,
               *_xpIcon = nullptr;
    OrvelLabel* _bestLengthLabel = nullptr; // counts up along with the fish's length; null if this fish is no new best
};

}
