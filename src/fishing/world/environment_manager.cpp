#include "fishing/world/environment_manager.h"

#include "common/text_format.h"
#include "engine/log.h"
#include "protocol/fishing_messages.h"

namespace tidewake {

void EnvironmentManager::SetMeteoStatus(MeteoStatus status) {
    if (status == _currentMeteoStatus) return;
    _currentMeteoStatus = status;
    MeteoStatusChangedEvent.Raise(status);
}

void EnvironmentManager::UpdateMeteo(const NetworkMessageMeteoStatusUpdate& message) {
    SetMeteoStatus(message.MeteoStatus);
    _isKnown = true;
    _weatherForecasts.clear();
    auto add = [this](MeteoStatus status, uint32_t start) {
        if (start) _weatherForecasts.push_back({DateTime::FromUnixSeconds(start), status});
    };
    add(message.MeteoStatusUpcoming1, message.MeteoStatusUpcoming1StartTime);
    add(message.MeteoStatusUpcoming2, message.MeteoStatusUpcoming2StartTime);
}

const WeatherForecast* EnvironmentManager::GetForecast(int forecastIndex) const {
    if (forecastIndex >= 0 && forecastIndex < ForecastCount()) return &_weatherForecasts[size_t(forecastIndex)];
    LogWarning(FormatText("Invalid forcast index ({0}) while forecast count is {1}", {forecastIndex, ForecastCount()}));
    return nullptr;
}

}
