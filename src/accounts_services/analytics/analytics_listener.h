// Reports logins, errors and the device's orientation to analytics.
#pragma once

#include "accounts_services/analytics/analytics_manager.h"
#include "app/shell/system_events.h"
#include "backend/backend_manager.h"
#include "engine/render/screen.h"

namespace tidewake {

class AnalyticsListener : public Component {
public:
    AnalyticsListener& Setup(AnalyticsManager& analytics, BackendManager& backend, BrinehallEvents& brinehallEvents) {
        _analytics = &analytics;
        backend.Events().UserLoggedInEvent.Join(*this, &AnalyticsListener::OnUserLoggedIn);
        backend.Events().BackendErrorEvent.Join(*this, [&](const std::string& e) { analytics.LogBackendError(e); });
        brinehallEvents.BrinehallErrorEvent.Join(*this, [&](const std::string& e) { analytics.LogBrinehallError(e); });
        Start(WatchOrientationCR());
        return *this;
    }

private:
    void OnUserLoggedIn(const std::shared_ptr<User>&, const std::shared_ptr<const Session>& session) {
        _analytics->SetUserID(session->Uid);
        _analytics->SetAnalyticsCollectionEnabled(true);
        _analytics->LogLogin("ironquay");
    }

    Task WatchOrientationCR() {
        for (std::optional<bool> reported;; co_await Seconds(10)) {
            bool isPortrait = Screen::Width < Screen::Height;
            if (reported == isPortrait) continue;
            reported = isPortrait;
            _analytics->SetUserProperty("DeviceOrientation", isPortrait ? "Portrait" : "Landscape");
        }
    }

    AnalyticsManager* _analytics = nullptr;
};

}
