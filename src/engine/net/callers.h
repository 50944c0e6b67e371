// Who may speak to a server: how many at a time, and how much.
#pragma once

#include "engine/clock.h"

#include <map>

namespace tidewake {

// The budget of a caller: all that he says costs seconds. Who spends more than pass falls into debt.
class Pace {
public:
    // How long he has to wait until he is heard again; none when he has gone too far. In debt he is still heard at
    // twice his pace: whoever sends much at once after a bad line catches up, and a flood comes to its end.
    std::optional<double> Spend(double seconds) {
        constexpr double FREE = 10, MOST = 15; // seconds of debt
        double now = Clock::Seconds(), paidUntil = std::max(_paidUntil, now) + seconds;
        if (paidUntil > now + MOST) return {};
        _paidUntil = paidUntil;
        return paidUntil > now + FREE ? seconds / 2 : 0;
    }
    bool IsInDebt() const { return _paidUntil > Clock::Seconds(); }

private:
    double _paidUntil = 0;
};

class Callers {
public:
    explicit Callers(int mostOfAddress) : _mostOfAddress(mostOfAddress) {}

    // A place for as long as somebody holds it; none when all are taken, or when this address calls without end.
    std::shared_ptr<void> Admit(const std::string& address) {
        constexpr int MOST = 5000;
        constexpr double CALL = 1 / 200.0; // seconds of an address's budget: many players may share it
        std::erase_if(_byAddress, [](auto& one) { return !one.second.Connections && !one.second.Calls.IsInDebt(); });
        if (_connections >= MOST) return nullptr;
        Caller& caller = _byAddress[address];
        if (_mostOfAddress && (caller.Connections >= _mostOfAddress || !caller.Calls.Spend(CALL))) return nullptr;
        ++_connections;
        ++caller.Connections;
        return {&caller, [this](Caller* caller) {
                    --_connections;
                    --caller->Connections;
                }};
    }

private:
    struct Caller {
        int Connections = 0;
        Pace Calls;
    };
    int _mostOfAddress; // 0: any number
    int _connections = 0;
    std::map<std::string, Caller> _byAddress;
};

}
