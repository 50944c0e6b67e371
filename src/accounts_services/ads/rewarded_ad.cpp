#include "accounts_services/ads/rewarded_ad.h"

#include "accounts_services/sign_in/registration_styles.h"
#include "app/shell/system_context.h"
#include "common/localization.h"
#include "protocol/web_socket_client.h"
#include "ui/orvel_button.h"

namespace tidewake {

namespace {

constexpr int AD_SECONDS = 5;
constexpr float LOADING = 0.5f; // seconds until an ad counts as loaded
constexpr double PATIENCE = 5;  // seconds to wait for a message from the server, which usually sends ten per second

class AdView : public OrvelView {
public:
    static AdView& Create(OrvelCanvas& canvas) {
        auto& view = OrvelView::Create<AdView>(canvas);
        auto& column = RegistrationLook::AddScreen(view);
        view._note = &column.Add(OrvelLabel::Create(""));
        // The text starts below the white wave crest in the backdrop.
        view._note->SetMargin({Fixed(3), Fixed(0), Fixed(0), Fixed(0)}).SetSize(Fixed(6));
        column.Add(OrvelSpacer::Create()); // puts the button on the sand, below the fish in the backdrop
        view._close = &column.Add(OrvelButton::Create("txt_adClose"));
        view._close->SetMargin(Fluid(0.2f), OrvelSize::Default()).SetSize(Fixed(4));
        view._close->SetVisible(false);
        return view;
    }
    Task PlayCR(RewardedAd& ad, Weak<WebSocketClient> server) { // weak, because the session may end during the ad
        for (int left = AD_SECONDS; left > 0; --left) {
            _note->SetText("txt_adSecondsLeft", {left});
            co_await RealSeconds(1);
        }
        // Before paying the reward, wait until the server sends a message. The reward is requested over the game's
        // connection. If the connection is lost, the ad would count as watched but pay nothing.
        if (server) server->MessageReceivedEvent.Join(*this, [this](const NetworkMessage&) { _serverResponds = true; });
        co_await Until{[this, end = Clock::Seconds() + PATIENCE] { return _serverResponds || Clock::Seconds() > end; }};
        if (!_serverResponds) {
            std::string reason = Canvas()->LocalizationManager()->GetString("txt_errorCloudAuthConnectionDesc");
            Canvas()->Close(*this);
            co_return ad.FailedToShowEvent.Raise(reason);
        }
        _note->SetText("txt_adThanks");
        _close->SetVisible(true);
        _close->AddCallback([this, &ad] {
            Canvas()->Close(*this);
            ad.ClosedEvent.Raise();
        });
        ad.UserEarnedRewardEvent.Raise();
    }
    bool HandleFinger(const FingerRef& finger) override { // takes all touches, so that nothing behind the ad gets any
        OrvelView::HandleFinger(finger);
        return true;
    }

private:
    OrvelLabel* _note = nullptr;
    OrvelButton* _close = nullptr;
    bool _serverResponds = false; // true once the server has sent a message after the ad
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
    view.Start(view.PlayCR(*this, _system->Object().GetBelow<WebSocketClient>()));
}

}
