// Analytics and crash reports, which clients send without a login.

#include "server/rest/attempt_limiter.h"
#include "server/rest/routes.h"

namespace tidewake::server {

void AddTelemetry(Router& router, Backend& backend) {
    Store& store = backend.Data;

    // Maximum number of events per address and day. An hour of fishing sends 900.
    auto events = std::make_shared<AttemptLimiter>(10000, 86400);
    router.Add("POST", "/analytics/log/generic", Access::Anybody, [=, &store](const Call& call) {
        constexpr size_t LARGEST = 500; // bytes; a catch, the largest event, takes 430
        if (call.Body.size() > LARGEST || !JsonDocument(call.Body).Root().IsRecord()) return Status(400);
        if (!events->Take(call.Caller)) return Status(429);
        store.Change("INSERT INTO analytics (event) VALUES (?)", {call.Body});
        store.Change("DELETE FROM analytics WHERE id <= (SELECT MAX(id) FROM analytics) - 100000");
        return Status(200);
    });

    auto crashes = std::make_shared<AttemptLimiter>(10, 86400);
    router.Add("POST", "/crash/report", Access::Anybody, [=, &store](const Call& call) {
        constexpr size_t LONGEST = 16384; // bytes; what comes later says little about the crash
        // Limit the reports per address. Only the latest 1000 are kept, so one caller could otherwise push out all
        // others.
        if (!crashes->Take(call.Caller)) return Status(429);
        std::string report = call.Body.substr(0, LONGEST);
        // Reports are read in a terminal, so replace the characters that could control it.
        std::ranges::replace_if(report, [](char c) { return c != '\n' && (c < ' ' || c > '~'); }, '?');
        store.Change("INSERT INTO crashes (time, report) VALUES (?, ?)", {DateTime::UtcNow().UnixSeconds(), report});
        store.Change("DELETE FROM crashes WHERE id <= (SELECT MAX(id) FROM crashes) - 1000");
        return Status(200);
    });
}

}
