#include "accounts_services/ads/rewarded_ad.h"

#include "app/shell/system_context.h"
#include "hud/widgets/menu_styles.h"
#include "ui/orvel_button.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_view.h"

namespace tidewake {

namespace {

constexpr int FILM = 5;         // seconds
constexpr float LOADING = 0.5f; // seconds

const StyleRef ScreenStyle =
    MenuStyles::Box({.Background = Sprite("Menu/menuBackgroundPrefab", WHITE, OrvelStretch::Full)});

class AdView : public OrvelView {
public:
    static AdView& Create(OrvelCanvas& canvas) {
        auto& view = OrvelView::Create<AdView>(canvas);
        view.SetStyle(ScreenStyle);
        auto& logo = OrvelIcon::Create("Menu/menuLogoPrefab");
        logo.SetMargin(Fluid(0.1f)).SetSize(Fluid(2.5f)); // above the fisher in the picture
        view._note = &OrvelLabel::Create("");
        view._note->SetSize(Fixed(3));
        view._close = &OrvelButton::Create("txt_adClose");
        view._close->SetMargin(Fluid(0.25f), OrvelSize::Default()).SetSize(Fixed(4));
        view._close->SetVisible(false);
        view.Add(Column(logo, OrvelSpacer::Create(), *view._note, *view._close, OrvelSpacer::Create()));
        return view;
    }
    Task PlayCR(RewardedAd& ad) {
        for (int left = FILM; left > 0; --left) {
            _note->SetText("txt_adSecondsLeft", {left});
            co_await RealSeconds(1);
        }
        _note->SetText("txt_adThanks");
        _close->SetVisible(true);
        _close->AddCallback([this, &ad] {
            Canvas()->Close(*this);
            ad.ClosedEvent.Raise();
        });
        ad.UserEarnedRewardEvent.Raise();
    }
    bool HandleFinger(const FingerRef& finger) override { // nothing behind it may be touched
        OrvelView::HandleFinger(finger);
        return true;
    }

private:
    OrvelLabel* _note = nullptr;
    OrvelButton* _close = nullptr;
};

}

RewardedAd& RewardedAd::Setup(SystemContext& system, std::string adUnitID) {
    _system = &system;
    _adUnitID = std::move(adUnitID);
    return *this;
}

void RewardedAd::Load() {
    After(RealSeconds(LOADING), [this] {
        if (_adUnitID.empty()) return FailedToLoadEvent.Raise("No ad for this place");
        _isLoaded = true;
        LoadedEvent.Raise();
    });
}

void RewardedAd::Show() {
    if (!std::exchange(_isLoaded, false)) return FailedToShowEvent.Raise("The ad has not been loaded");
    auto& view = AdView::Create(_system->Canvas());
    _system->Canvas().Push(view);
    OpeningEvent.Raise();
    view.Start(view.PlayCR(*this));
}

}
