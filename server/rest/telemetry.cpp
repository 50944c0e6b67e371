// What clients tell of themselves, without a login: analytics and crash reports.

#include "server/rest/allowance.h"
#include "server/rest/routes.h"

namespace tidewake::server {

void AddTelemetry(Router& router, Backend& backend) {
    Store& store = backend.Data;

    auto events = std::make_shared<Allowance>(10000, 86400); // an hour of fishing takes 900
    router.Add("POST", "/analytics/log/generic", Access::Anybody, [=, &store](const Call& call) {
        constexpr size_t LARGEST = 500; // a catch, which has most to tell, takes 430
        if (call.Body.size() > LARGEST || !JsonDocument(call.Body).Root().IsRecord()) return Status(400);
        if (!events->Take(call.Caller)) return Status(429);
        store.Change("INSERT INTO analytics (event) VALUES (?)", {call.Body});
        store.Change("DELETE FROM analytics WHERE id <= (SELECT MAX(id) FROM analytics) - 100000");
        return Status(200);
    });

    auto crashes = std::make_shared<Allowance>(10, 86400);
    router.Add("POST", "/crash/report", Access::Anybody, [=, &store](const Call& call) {
        constexpr size_t LONGEST = 16384;                    // the rest is far from the fault
        if (!crashes->Take(call.Caller)) return Status(429); // a stranger would push out the others'
        std::string report = call.Body.substr(0, LONGEST);
        // It is read in a terminal, which would obey the rest.
        std::ranges::replace_if(report, [](char c) { return c != '\n' && (c < ' ' || c > '~'); }, '?');
        store.Change("INSERT INTO crashes (time, report) VALUES (?, ?)", {DateTime::UtcNow().UnixSeconds(), report});
        store.Change("DELETE FROM crashes WHERE id <= (SELECT MAX(id) FROM crashes) - 1000");
        return Status(200);
    });
}

}
