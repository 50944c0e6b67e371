#include "rewards_inventory/catch/fish_caught_menu_controller.h"

#include "app/session/entities/entity_manager.h"
#include "app/session/game_camera_controller.h"
#include "app/session/game_context.h"
#include "app/session/gameplay_manager.h"
#include "app/session/player_context.h"
#include "common/file_util.h"
#include "engine/random.h"
#include "engine/render/renderer.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/effects/game_special_fx_manager.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/fish_book/player_fish_book.h"
#include "fishing/fisher/fisher_controller.h"
#include "fishing/hook/hook_entity.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "hud/game_hud_view.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/sharing_util.h"
#include "rewards_inventory/catch/fish_caught_menu_view.h"
#include "rewards_inventory/catch/picture_camera.h"
#include "rewards_inventory/rewards/reward_menu_controller.h"

namespace tidewake {

FishCaughtMenuController& FishCaughtMenuController::Setup(GameMenuContext& context) {
    _context = &context;
    _xpSpawnPosition.X = context.Canvas().Camera().Middle();
    _sharingWidget = &NewChild<PictureUIWidget>(*this).Setup();
    context.Game().EntityManager().Events().EntityMessageEvent.Join(*this, [this](const EntityMessage& message) {
        auto* collected = message.As<EMHookCollected>();
        if (Entity* fish = collected ? collected->Hook->HookedEntity() : nullptr) TakeGamePicture(*fish);
    });
    context.Events.FishCaughtPictureReadyEvent.Join(*this, &FishCaughtMenuController::OnFishCaughtPictureReady);
    return *this;
}

std::string FishCaughtMenuController::GetPictureName(const std::string& fishId) const {
    return PlayerFishBook::GetFishPictureName(_context->Game().GameParameters().GameModeConfig, fishId);
}

OrvelWidget* FishCaughtMenuController::GetXPWidget() const {
    return _fishCaughtMenuView.Live() ? _fishCaughtMenuView->SellButton : nullptr;
}

void FishCaughtMenuController::TakeGamePicture(Entity& hookedEntity) {
    BoatEntity* boat = _context->Game().GameplayManager().PlayerBoat();
    if (!boat) return;
    auto* fish = dynamic_cast<FishEntity*>(&hookedEntity);
    if (fish) _context->Game().GameFXManager().HideFishFightFX(*fish);
    _context->PictureCamera().TakePicture(
        [this, fish = Weak<FishEntity>(fish)](MaterialRef picture) {
            SetFishInPhotos(true);
            if (fish.Live()) fish->EndPhotoPose();
            _lastPictureMat = std::move(picture);
        },
        [this, hooked = Weak(hookedEntity), boat = Weak(*boat)] {
            if (hooked.Live() && boat.Live()) ArrangePhoto(*hooked, *boat);
        });
}

void FishCaughtMenuController::SetFishInPhotos(bool isIn) {
    for (auto* fish : _context->Game().EntityManager().GetEntitiesByType<FishEntity>()) fish->SetInPhotos(isIn);
}

// Fits the fisher, the rod and the fish into the photo, without any other fish. Zoom and tilt vary a little.
void FishCaughtMenuController::ArrangePhoto(Entity& hookedEntity, BoatEntity& boat) {
    FisherController* fisher = boat.Fisher();
    Vec2 head = (fisher ? fisher->HeadAnchor() : boat.Object()).WorldPosition().XY();
    SetFishInPhotos(false);
    auto* fish = dynamic_cast<FishEntity*>(&hookedEntity);
    constexpr Vec2 REACH = {6.5f, 2.1f}; // from the fisher's head to the side and down; a fish may be cut off beyond it
    constexpr float LARGE = 3.6f;        // a large fish stays at least this wide, even if its tail is outside the photo
    if (fish) {
        float mouth = fish->MouthPivot().WorldPosition().X - head.X;
        fish->PoseForPhoto(mouth < 0, std::max(LARGE, REACH.X - std::abs(mouth)));
    }
    Bounds all = BoundsBelow(hookedEntity.Object());
    constexpr Vec2 HAT = {0.9f, 0.9f}, BOAT = {1.1f, 1.7f}; // from the head to the upper right and the lower left
    float corner = 0.08f * all.Size().Y; // height of the empty corners at the top and bottom of a tilted picture
    all.Min = {std::max(all.Min.X, head.X - REACH.X), std::max(all.Min.Y + corner, head.Y - REACH.Y)};
    all.Max = {std::min(all.Max.X, head.X + REACH.X), all.Max.Y - corner};
    all.Add(head + HAT);
    all.Add(head - BOAT);
    if (fisher && fisher->RodTip()) all.Add(fisher->RodTip()->WorldPosition().XY());
    constexpr Color WATER = {0.1f, 0.63f, 0.86f, 1};
    PictureCamera& camera = _context->PictureCamera();
    // The shares of the photo's height that are covered by texts and by the lower part of the frame
    constexpr float TEXTS = 0.23f, FRAME = 0.15f, FREE = 1 - TEXTS - FRAME;
    float size = std::max({1.6f, all.Size().X / 2, all.Size().Y / 2 / FREE}) * Random::Global().Float(1, 1.1f);
    camera.SetPos({all.Center().X, all.Center().Y + size * (TEXTS - FRAME)});
    camera.SetCameraSize(size);
    camera.SetRotation(Random::Global().Float(-5, 2));
    camera.SetBackgroundColor(WATER);
}

bool FishCaughtMenuController::CanShowFishCaughtMenu(const CaughtFish& fish) const {
    const FishConfig* config = _context->Game().Databases().FishDB().GetConfigByHashedId(fish.HashedId);
    return config && (!FileUtil::HasTexture(GetPictureName(config->Id)) ||
                      _context->Game().Player().FishBook().IsBestFish(fish.HashedId, fish.ScaleFactor));
}

void FishCaughtMenuController::HandleFishCollected(const FishCatch& caught, std::function<void()> redeem) {
    const FishConfig* fish = _context->Game().Databases().FishDB().GetConfigByHashedId(caught.Fish.HashedId);
    if (!fish) return redeem();
    if (CanShowFishCaughtMenu(caught.Fish) && !_fishCaughtMenuView.Live())
        ShowFishCaughtMenu(*fish, caught, std::move(redeem));
    else
        SellFish(*fish, caught, redeem);
}

void FishCaughtMenuController::ShowFishCaughtMenu(const FishConfig& fish, const FishCatch& caught,
                                                  std::function<void()> redeem) {
    auto& view = FishCaughtMenuView::Create(*_context, fish, caught, _lastPictureMat);
    view.SellButton->AddCallback(
        [this, &fish, caught, redeem = std::move(redeem)] { OnSellFishButtonClicked(fish, caught, redeem); });
    if (view.ShareButton)
        view.ShareButton->AddCallback([this, &fish] {
            SharingUtil::ShareImage(_context->Canvas(), FileUtil::GetDefaultTexturePath(GetPictureName(fish.Id)));
        });
    _fishCaughtMenuView = view;
    _pictureTaken = false;
    _onPictureTaken = {};
    _context->Canvas().Push(view);
}

void FishCaughtMenuController::OnFishCaughtPictureReady(const std::string& fishId, int) {
    if (!_fishCaughtMenuView.Live()) return;
    _sharingWidget->TakePicture(GetPictureName(fishId), *_fishCaughtMenuView->PictureLayout, [this] {
        _pictureTaken = true;
        if (_fishCaughtMenuView.Live()) _fishCaughtMenuView->SetNonPictureWidgetVisible(true);
        if (auto sale = std::exchange(_onPictureTaken, {})) sale();
    });
}

void FishCaughtMenuController::OnSellFishButtonClicked(const FishConfig& fish, const FishCatch& caught,
                                                       std::function<void()> redeem) {
    if (_pictureTaken) return SellFishAndCloseView(fish, caught, std::move(redeem));
    _onPictureTaken = [this, &fish, caught, redeem = std::move(redeem)] { SellFishAndCloseView(fish, caught, redeem); };
    _fishCaughtMenuView->SellButton->SetVisible(false);
}

void FishCaughtMenuController::SellFishAndCloseView(const FishConfig& fish, const FishCatch& caught,
                                                    std::function<void()> redeem) {
    FishCaughtMenuView* view = _fishCaughtMenuView.Live();
    if (!view) return;
    if (_context->Canvas().Peek() != view) { // another screen, such as a leaderboard, is on top
        view->SellButton->SetVisible(true);
        return;
    }
    SellFish(fish, caught, redeem);
    AnimatePicture();
    _context->Canvas().Close(*view);
}

// Returns the tip of the rod, where the fish hangs, in the menus' coordinates.
Vec3 FishCaughtMenuController::RodTipOnCanvas() const {
    GameContext& game = _context->Game();
    BoatEntity* boat = game.GameplayManager().PlayerBoat();
    if (!boat) return {};
    SceneObject* tip = boat->Fisher() ? boat->Fisher()->RodTip() : nullptr;
    Vec3 at = tip ? tip->WorldPosition() : boat->Object().WorldPosition();
    return _context->Canvas().Camera().Camera().ScreenToWorld(game.GameCamera().Camera().WorldToScreen(at));
}

void FishCaughtMenuController::SellFish(const FishConfig& fish, const FishCatch& caught,
                                        const std::function<void()>& redeem) {
    GameHudView& hud = _context->HudView();
    RewardMenuController& rewards = _context->Reward();
    Vec3 start = RodTipOnCanvas();
    // The photo flies at the same time. Coins and fish start in front of it.
    if (_fishCaughtMenuView.Live()) start.Z = _fishCaughtMenuView->PictureLayout->Object().WorldPosition().Z - 3;
    SceneObject* counter = hud.GetGoodsItemInventoryTransform(LootItem{LootID::Coin, 1});
    if (!counter ||
        !rewards.SpawnLoot(LootID::Coin, caught.GetTotalCoins(),
                           {.StartPos = start, .EndPos = counter->WorldPosition(), .OnEndPosReached = {redeem}}))
        redeem();
    if (_context->Game().GameParameters().GameModeConfig.FishUpgrade) {
        OrvelButton& book = *hud.FishbookButton;
        rewards.SpawnFish(fish,
                          {.StartPos = start,
                           .EndPos = book.Object().WorldPosition(),
                           .OnEndPosReached = {[&book] { book.Berp(1.2f, 1, 0.25f); }},
                           .VelocityMin = -2,
                           .VelocityMax = 2,
                           .PullForce = 50},
                          caught.Multiplier);
    }
    if (_fishCaughtMenuView.Live()) _xpSpawnPosition = _fishCaughtMenuView->GetXPIconPosition();
    _context->Events.FishSoldEvent.Raise();
}

void FishCaughtMenuController::AnimatePicture() {
    _fishCaughtMenuView->RemoveNonPictureWidgets();
    OrvelWidget& picture = *_fishCaughtMenuView->PictureLayout;
    OrvelButton& book = *_context->HudView().FishbookButton;
    Vec3 start = picture.Object().WorldPosition();
    picture.Parent()->Remove(picture);
    _context->Reward().Animate(picture.Object(), {.StartPos = start,
                                                  .EndPos = book.Object().WorldPosition(),
                                                  .OnEndPosReached = {[this, &book] {
                                                      _context->Events.PhotoSentToFishbookEvent.Raise();
                                                      book.Berp(1.2f, 1, 0.25f);
                                                  }},
                                                  .EndScale = 0.2f,
                                                  .VelocityMin = -4,
                                                  .VelocityMax = 4,
                                                  .PullForce = 75});
}

void FishCaughtMenuController::HandleXP(int, std::function<void()> redeem) {
    if (!_context->Reward().SpawnXP(_xpSpawnPosition, 3, redeem)) redeem();
}

}
