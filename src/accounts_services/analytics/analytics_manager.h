// Tells the analytics service what players do. On a computer there is none: the events go to whoever listens here.
#pragma once

#include "engine/component.h"
#include "engine/event.h"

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
    using Parameters = std::vector<AnalyticsParameter>;
    static inline Event<const std::string&, const Parameters&> Service; // name of the event, user property or screen

    void LogBackendError(const std::string& error) { Log("backend_error", {{"error", error}}); }
    void LogBrinehallError(const std::string& error) { Log("brinehall_error", {{"error", error}}); }
    void SetUserID(const std::string& userID) { Log("user_id", {{"value", userID}}); }
    void SetAnalyticsCollectionEnabled(bool enabled) { Log("collection", {{"value", int64_t(enabled)}}); }
    void LogLogin(const std::string& method) { Log("login", {{"method", method}}); }
    void SetUserProperty(const std::string& name, const std::string& property) {
        Log("user_property", {{"name", name}, {"value", property}});
    }
    void SetCurrentScreen(std::string_view screenClass);
    void LogSpendVirtualCurrency(const std::string& itemName, const std::string& virtualCurrencyName, int amount);
    void LogEarnVirtualCurrency(const std::string& virtualCurrencyName, int amount);
    void LogSelectContent(const std::string& contentType, const std::string& itemID);
    void LogLevelUp(int level) { Log("level_up", {{"level", int64_t(level)}}); }
    void LogTutorialBegin() { Log("tutorial_begin", {}); }
    void LogTutorialComplete() { Log("tutorial_complete", {}); }
    void LogFishingActivity(const FishingActivity& args);

private:
    void Log(const std::string& event, const Parameters& parameters) { Service.Raise(event, parameters); }
};

}
