// The current light and weather, as one status that the server sets, and the forecast.
#pragma once

#include "common/date_time.h"
#include "engine/component.h"
#include "engine/event.h"
#include "model/wire_enums.h"

namespace tidewake {

struct NetworkMessageMeteoStatusUpdate;

struct WeatherForecast {
    DateTime StartTime; // UTC
    enum MeteoStatus MeteoStatus = MeteoStatus::Day;
};

class EnvironmentManager : public Component {
public:
    Event<MeteoStatus> MeteoStatusChangedEvent;

    MeteoStatus GetCurrentMeteoStatus() const { return _currentMeteoStatus; } // Day until the server has sent a status
    void SetMeteoStatus(MeteoStatus status);
    float FadeSeconds() const { return _isKnown ? 2 : 0; } // the first status from the server applies at once
    void UpdateMeteo(const NetworkMessageMeteoStatusUpdate& message);
    const WeatherForecast* GetForecast(int forecastIndex) const; // null, with a warning, if there is no such forecast
    int ForecastCount() const { return int(_weatherForecasts.size()); }

private:
    MeteoStatus _currentMeteoStatus = MeteoStatus::Day;
    bool _isKnown = false; // true once the server has sent the status
    std::vector<WeatherForecast> _weatherForecasts;
};

}
