// Sends analytics events to the backend, starting with the login. The game never waits for a reply, and events that
// don't arrive are lost.
#pragma once

#include "backend/analytics_api.h"
#include "engine/component.h"

#include <map>
#include <variant>

namespace tidewake {

struct AnalyticsParameter {
    const char* Name;
    std::variant<std::string, int64_t, double> Value;
};

struct FishingActivity {
    std::string BaitID, BaitRarity, BaitCostCurrencyID;
    float BaitCostCurrencyAmount = 0;
    int BaitMultiplier = 0;
    std::string FishID, FishRarity, FishRating;
    float FishScale = 0;
    std::string EarnedCurrencyID;
    int EarnedCurrencyAmount = 0;
    std::string Outcome; // "nothing", "break" or "catch"
};

class AnalyticsManager : public Component {
public:
    void Connect(AnalyticsAPI service) { _service.emplace(std::move(service)); }

    void LogBackendError(const std::string& error) { Log("backend_error", {{"error", error}}); }
    void LogBrinehallError(const std::string& error) { Log("brinehall_error", {{"error", error}}); }
    void SetUserID(const std::string& userID) { _userID = userID; }
    void SetAnalyticsCollectionEnabled(bool enabled);
    void LogLogin(const std::string& method) { Log("login", {{"method", method}}); }
    void SetUserProperty(const std::string& name, const std::string& property);
    void SetCurrentScreen(std::string_view screenClass);
    void LogSpendVirtualCurrency(const std::string& itemName, const std::string& virtualCurrencyName, int amount);
    void LogEarnVirtualCurrency(const std::string& virtualCurrencyName, int amount);
    void LogSelectContent(const std::string& contentType, const std::string& itemID);
    void LogLevelUp(int level) { Log("level_up", {{"level", int64_t(level)}}); }
    void LogTutorialBegin() { Log("tutorial_begin", {}); }
    void LogTutorialComplete() { Log("tutorial_complete", {}); }
    void LogFishingActivity(const FishingActivity& args);

private:
    void Log(const std::string& event, const std::vector<AnalyticsParameter>& parameters);

    std::optional<AnalyticsAPI> _service;
    std::string _userID;
    // All properties are sent at each login, because some are set before the login.
    std::map<std::string, std::string> _userProperties;
    bool _isCollecting = false;
};

}
