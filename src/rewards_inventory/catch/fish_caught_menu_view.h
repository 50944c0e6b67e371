// The catch as a photo with its length, its grade and what it is worth. The button that sells it is the way out.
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
struct LeaderboardHandle;

class FishCaughtMenuView : public OrvelView {
public:
    // Without a photo the species' own picture stands in for it.
    static FishCaughtMenuView& Create(GameMenuContext& context, const FishConfig& fish, const FishCatch& caught,
                                      MaterialRef photo);

    OrvelButton* SellButton = nullptr;
    OrvelButton* ShareButton = nullptr;   // hidden until the photo is kept
    OrvelWidget* PictureLayout = nullptr; // all of it is in the photo that is kept

    Vec3 GetXPIconPosition() const; // where its experience flies from
    void SetNonPictureWidgetVisible(bool visible);
    void RemoveNonPictureWidgets();
    bool HandleFinger(const FingerRef& finger) override; // nothing behind it is touched

protected:
    void LayoutImpl(Rect zone) override;
    void LayoutChildsImpl() override;

private:
    OrvelWidget& CreatePicture(MaterialRef photo);
    OrvelWidget& CreatePictureInfo();
    OrvelButton& CreateSellButton();
    bool IsXPTutorialNeeded() const;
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
    OrvelLabel *_titleLabel = nullptr, *_fishLengthLabel = nullptr, *_fishLengthRankingLabel = nullptr,
               *_xpIcon = nullptr;
};

}
