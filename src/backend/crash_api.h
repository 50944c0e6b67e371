// Sends crash reports to the backend.
#pragma once

#include "backend/backend_api.h"

namespace tidewake {

class CrashAPI : public BackendAPI {
public:
    using BackendAPI::BackendAPI;
    std::string_view GetModuleName() const override { return "crash"; }

    void SendReport(const std::string& report, std::function<void()> onKept) const {
        Send({.Method = "POST", .Path = "/report", .Body = report}, {}, NeedsNoBody(std::move(onKept)));
    }
};

}
