// Sends analytics events to the backend. The results are ignored.
#pragma once

#include "backend/backend_api.h"

namespace tidewake {

class AnalyticsAPI : public BackendAPI {
public:
    using BackendAPI::BackendAPI;
    std::string_view GetModuleName() const override { return "analytics"; }

    void LogRunEvent(const std::string& evtJson) const { Log("/log/run", evtJson); }
    void LogGenericEvent(const std::string& evtJson) const { Log("/log/generic", evtJson); }

private:
    void Log(const char* path, const std::string& evtJson) const {
        Send({.Method = "POST", .Path = path, .Body = evtJson}, {}, NeedsNoBody([] {}));
    }
};

}
