// The weather and the time of day, as one value that the server decides, and what comes next.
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

    MeteoStatus GetCurrentMeteoStatus() const { return _currentMeteoStatus; } // Day until the server says otherwise
    void SetMeteoStatus(MeteoStatus status);
    float FadeSeconds() const { return _isKnown ? 2 : 0; } // who arrives finds the light of the hour
    void UpdateMeteo(const NetworkMessageMeteoStatusUpdate& message);
    const WeatherForecast* GetForecast(int forecastIndex) const; // none, with a warning, beyond the last one
    int ForecastCount() const { return int(_weatherForecasts.size()); }

private:
    MeteoStatus _currentMeteoStatus = MeteoStatus::Day;
    bool _isKnown = false; // the server has told it
    std::vector<WeatherForecast> _weatherForecasts;
};

}
