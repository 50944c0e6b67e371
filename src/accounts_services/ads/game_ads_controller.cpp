#include "accounts_services/ads/game_ads_controller.h"

#include "app/session/client_context.h"
#include "app/session/game_context.h"
#include "gamedata/game_databases.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/popups.h"
#include "hud/widgets/widget_loading.h"

namespace tidewake {

namespace {

// A popup that is open while an ad is loading. If loading fails, the popup shows the reason.
class AdLoadingMenuView : public OrvelView {
public:
    static AdLoadingMenuView& Create(OrvelCanvas& canvas) {
        auto& view = OrvelView::Create<AdLoadingMenuView>(canvas);
        auto& popup = view.Add(WidgetPopup::Create(canvas, "txt_adLoadingMenuTitle", WidgetPopup::POPUP_SIZE_BIG));
        view._pleaseWait = &OrvelLabel::Create(WidgetPopup::ContentStyle(), "txt_adLoadingPleaseWait");
        view._place = &OrvelSpacer::Create(3);
        view._place->Add(WidgetLoading::Create(4));
        auto& cancel = OrvelButton::Create(OrvelSettings::ButtonNegativeStyle(), "txt_adLoadingCancel");
        cancel.AddCallback([&view] { view.Canvas()->Close(view); }).SetSize(Fixed(MenuConstants::BigButtonHeight));
        popup.Add(Column(*view._pleaseWait, *view._place, cancel));
        return view;
    }
    void ShowLoadingError(const std::string& errorMessage) {
        _pleaseWait->SetText("<color=red>" + errorMessage + "</color>");
        _place->Clear();
        _place->Add(OrvelLabel::Create(WidgetPopup::ContentStyle(), "txt_adLoadingFailure"));
    }

private:
    OrvelLabel* _pleaseWait = nullptr;
    OrvelWidget* _place = nullptr;
};

}

GameAdsController& GameAdsController::Setup(GameMenuContext& menuContext, RewardedAdManager& rewardedAdManager) {
    _menuContext = &menuContext;
    _rewardedAdManager = &rewardedAdManager;
    Events().UserEarnedRewardEvent.Join(*this, [this](const std::string&) {
        if (auto earned = std::exchange(_onRewardEarned, {})) earned();
    });
    Events().AdFailedToShowEvent.Join(*this, [this](const std::string&, const std::string& reason) {
        _onRewardEarned = {};
        _menuContext->ShowAnswer([this, reason] {
            AlertPopup::Show(_menuContext->Canvas(), "txt_adShowFailed",
                             _menuContext->Game().Localization().GetString("txt_adShowFailedDesc", {reason}),
                             "txt_adShowFailedOK");
        });
    });
    return *this;
}

void GameAdsController::ShowPlacement(const std::string& id, uint16_t rewardProductHashedID) {
    ShowPlacement(id, [this, placement = CRC::CRC16(id), rewardProductHashedID] {
        _menuContext->Game().ClientContext().SendAdRewardRequest(placement, rewardProductHashedID);
    });
}

void GameAdsController::ShowPlacementForSlot(const std::string& id, int slotIndex) {
    ShowPlacement(id, [this, placement = CRC::CRC16(id), slotIndex] {
        _menuContext->Game().ClientContext().SendAdRewardOpenSlotRequest(placement, slotIndex);
    });
}

void GameAdsController::ShowPlacement(const std::string& id, std::function<void()> onRewardEarned) {
    if (GetRemainingView(id) <= 0)
        return MessagePopup::Show(_menuContext->Canvas(), "txt_adWatchLimitReachedTitle",
                                  "txt_adWatchLimitReachedMessage");
    _onRewardEarned = onRewardEarned;
    if (!_rewardedAdManager->ShowAd(id)) ShowAdLoadingPopup(id, std::move(onRewardEarned));
}

void GameAdsController::ShowAdLoadingPopup(const std::string& id, std::function<void()> onRewardEarned) {
    auto& view = AdLoadingMenuView::Create(_menuContext->Canvas());
    Events().AdLoadedEvent.Join(view, [this, id, &view, onRewardEarned](const std::string& loaded) {
        if (loaded != id) return;
        _menuContext->Canvas().Close(view);
        ShowPlacement(id, onRewardEarned);
    });
    Events().AdFailedToLoadEvent.Join(view, [id, &view](const std::string& failed, const std::string& reason) {
        if (failed == id) view.ShowLoadingError(reason);
    });
    _menuContext->Canvas().Push(view);
}

}
