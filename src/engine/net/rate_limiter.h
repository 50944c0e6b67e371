// Rate limits for a server: how many clients may connect, and how much each may send and request.
#pragma once

#include "engine/clock.h"

#include <cmath>
#include <map>

namespace tidewake {

// The budget of a caller, which is an address or an account. Everything that the caller sends costs some seconds. A
// caller that spends seconds faster than time passes gets into debt.
class RateBudget {
public:
    explicit RateBudget(double people) : _people(people) {}

    // Charges the caller for a message that costs this many seconds. Returns how many seconds the caller has to wait
    // before the message is handled, or nothing if the debt would get so large that the caller should be disconnected.
    // The wait is never longer than half the message's cost. So a player can catch up after a slow connection, but a
    // client that keeps sending too much soon reaches the maximum debt.
    std::optional<double> Spend(double seconds) {
        // Seconds of debt: beyond FREE the caller has to wait, beyond MOST it is refused.
        constexpr double FREE = 10, MOST = 15;
        double now = Clock::Seconds(), paidUntil = std::max(_paidUntil, now) + seconds / _people;
        if (paidUntil > now + MOST) return {};
        _paidUntil = paidUntil;
        return paidUntil > now + FREE ? seconds / 2 : 0;
    }
    double PaidUntil() const { return _paidUntil; }

    // Records how long the server has worked for this caller, while all other callers had to wait. Afterwards the
    // caller has to rest, which means that its next messages wait. So one account gets at most a twentieth of the
    // server's time. Even that is a hundred times what a player needs. The caller is not disconnected, since it may not
    // be to blame.
    void Work(double seconds) {
        // Seconds of rest: PRICE for each second of work, but never more than MOST.
        constexpr double PRICE = 20, MOST = 10;
        double now = Clock::Seconds();
        _restedUntil = std::min(std::max(_restedUntil, now) + PRICE * seconds / _people, now + MOST);
    }
    // Returns how many seconds the caller still has to rest. The first FREE seconds are waived, since some requests,
    // such as joining a room, cause much work at once.
    double ThrottleDelay() const {
        constexpr double FREE = 5, SHORTEST = 0.001; // seconds; rests shorter than SHORTEST are skipped
        double left = _restedUntil - FREE - Clock::Seconds();
        return left < SHORTEST ? 0 : left;
    }

    // Records how long the server has worked for an address. Many accounts at one address could together keep the
    // server busy, even though each account has to rest after its own requests. So an address that has used more than a
    // thirtieth of the server's time is served after all others.
    void Serve(double seconds) {
        // For each second of work, the address is served PRICE seconds later than others, up to a maximum of MOST
        // seconds.
        constexpr double PRICE = 30, MOST = 60;
        double now = Clock::Seconds();
        _servedUntil = std::min(std::max(_servedUntil, now) + PRICE * seconds, now + MOST);
    }
    double Behind() const { return std::max(0.0, _servedUntil - Clock::Seconds()); }

private:
    double _people; // number of players who share this budget
    double _paidUntil = 0, _restedUntil = 0, _servedUntil = 0;
};

// Remembers all callers that are connected or in debt, so that nobody can get rid of a debt by connecting again.
class RateLimiter {
public:
    static bool IsThisMachine(std::string_view address) { // only programs on this machine have such addresses
        return address.starts_with("127.") || address == "::1";
    }

    // Admits a connection, which keeps its place as long as it holds the returned pointer. Returns null if all places
    // are taken, or if this address has too many connections or opens them too quickly.
    std::shared_ptr<RateBudget> Admit(const std::string& address) {
        constexpr int MOST = 5000;
        // Maximum number of connections from one address, such as a school's. Players use only about a third of their
        // budgets, so the address gets the budget of SCHOOL / 3 players.
        constexpr int SCHOOL = 300;
        constexpr double CALL = 1 / 10.0;
        bool isOwn = IsThisMachine(address);
        auto caller = Find(address, isOwn ? HUGE_VAL : SCHOOL / 3);
        if (_places >= MOST || (!isOwn && caller.use_count() > SCHOOL + 1) || !caller->Spend(CALL)) return nullptr;
        ++_places;
        return {caller.get(), [this, caller](RateBudget*) { --_places; }};
    }
    std::shared_ptr<RateBudget> Account(const std::string& uid) { return Find(uid, 1); }

private:
    std::shared_ptr<RateBudget> Find(const std::string& name, double people) {
        constexpr double MINUTE = 60;
        if (double now = Clock::Seconds(); now > _lookedAt + MINUTE) {
            _lookedAt = now;
            std::erase_if(_known,
                          [=](auto& one) { return one.second.use_count() == 1 && one.second->PaidUntil() < now; });
        }
        auto& known = _known[name];
        if (!known) known = std::make_shared<RateBudget>(people);
        return known;
    }

    std::map<std::string, std::shared_ptr<RateBudget>> _known; // by address or account
    double _lookedAt = 0;
    int _places = 0; // number of admitted connections that are still open
};

}
