#include "accounts_services/ads/rewarded_ad.h"

#include "accounts_services/sign_in/registration_styles.h"
#include "app/shell/system_context.h"
#include "common/localization.h"
#include "protocol/web_socket_client.h"
#include "ui/orvel_button.h"

namespace tidewake {

namespace {

constexpr int FILM = 5;         // seconds
constexpr float LOADING = 0.5f; // seconds
constexpr double PATIENCE = 5;  // seconds with a server that says nothing; at sea it speaks ten times a second

class AdView : public OrvelView {
public:
    static AdView& Create(OrvelCanvas& canvas) {
        auto& view = OrvelView::Create<AdView>(canvas);
        auto& column = RegistrationLook::AddScreen(view);
        view._note = &column.Add(OrvelLabel::Create(""));
        view._note->SetMargin({Fixed(3), Fixed(0), Fixed(0), Fixed(0)}).SetSize(Fixed(6)); // clear of the white crest
        view._close = &column.Add(OrvelButton::Create("txt_adClose"));
        view._close->SetMargin(Fluid(0.2f), OrvelSize::Default()).SetSize(Fixed(4));
        view._close->SetVisible(false);
        column.Add(OrvelSpacer::Create());
        return view;
    }
    Task PlayCR(RewardedAd& ad, Weak<WebSocketClient> server) { // the session may end during the film
        for (int left = FILM; left > 0; --left) {
            _note->SetText("txt_adSecondsLeft", {left});
            co_await RealSeconds(1);
        }
        // The reward is asked for over the same line: on a dead one the film would count and pay nothing.
        if (server) server->MessageReceivedEvent.Join(*this, [this](const NetworkMessage&) { _isHeard = true; });
        co_await Until{[this, end = Clock::Seconds() + PATIENCE] { return _isHeard || Clock::Seconds() > end; }};
        if (!_isHeard) {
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
    bool HandleFinger(const FingerRef& finger) override { // nothing behind it may be touched
        OrvelView::HandleFinger(finger);
        return true;
    }

private:
    OrvelLabel* _note = nullptr;
    OrvelButton* _close = nullptr;
    bool _isHeard = false; // the server, since the film's end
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
