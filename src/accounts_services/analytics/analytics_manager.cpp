#include "accounts_services/analytics/analytics_manager.h"

#include "common/localization.h"

namespace tidewake {

namespace {

struct Values {
    const std::vector<AnalyticsParameter>& All;
    void Fields(auto& field) const {
        for (auto& [name, value] : All) std::visit([&field, name](const auto& plain) { field(name, plain); }, value);
    }
};

struct Report {
    std::string Event, UserID, Time;
    Values Parameters;
    void Fields(auto& field) {
        field("Event", Event);
        field("UserID", UserID);
        field("Time", Time);
        field("Parameters", Parameters);
    }
};

}

void AnalyticsManager::Log(const std::string& event, const std::vector<AnalyticsParameter>& parameters) {
    if (!_service || !_isCollecting) return;
    _service->LogGenericEvent(ToJson(Report{event, _userID, TimeUtil::Format(DateTime::UtcNow()), {parameters}}));
}

void AnalyticsManager::SetAnalyticsCollectionEnabled(bool enabled) {
    _isCollecting = enabled;
    for (auto& [name, property] : _userProperties) Log("user_property", {{"name", name}, {"value", property}});
}

void AnalyticsManager::SetUserProperty(const std::string& name, const std::string& property) {
    _userProperties[name] = property;
    Log("user_property", {{"name", name}, {"value", property}});
}

void AnalyticsManager::SetCurrentScreen(std::string_view screenClass) {
    size_t dot = screenClass.rfind('.');
    Log("screen_view", {{"screen_name", std::string(screenClass.substr(dot == screenClass.npos ? 0 : dot + 1))},
                        {"screen_class", std::string(screenClass)}});
}

void AnalyticsManager::LogSpendVirtualCurrency(const std::string& itemName, const std::string& virtualCurrencyName,
                                               int amount) {
    Log("spend_virtual_currency",
        {{"item_name", itemName}, {"virtual_currency_name", virtualCurrencyName}, {"value", int64_t(amount)}});
}

void AnalyticsManager::LogEarnVirtualCurrency(const std::string& virtualCurrencyName, int amount) {
    Log("earn_virtual_currency", {{"virtual_currency_name", virtualCurrencyName}, {"value", int64_t(amount)}});
}

void AnalyticsManager::LogSelectContent(const std::string& contentType, const std::string& itemID) {
    Log("select_content", {{"content_type", contentType}, {"item_id", itemID}});
}

void AnalyticsManager::LogFishingActivity(const FishingActivity& args) {
    Log("fishing_activityV2", {{"bait_id", args.BaitID},
                               {"bait_rarity", args.BaitRarity},
                               {"bait_cost_currency_id", args.BaitCostCurrencyID},
                               {"bait_cost_currency_amount", double(args.BaitCostCurrencyAmount)},
                               {"bait_multiplier", int64_t(args.BaitMultiplier)},
                               {"fish_id", args.FishID},
                               {"fish_rarity", args.FishRarity},
                               {"fish_rating", args.FishRating},
                               {"fish_scale", double(args.FishScale)},
                               {"earned_currency_id", args.EarnedCurrencyID},
                               {"earned_currency_amount", int64_t(args.EarnedCurrencyAmount)},
                               {"outcome", args.Outcome}});
}

}
