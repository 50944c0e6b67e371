// Rate limits: who may speak to a server, how many at a time, and how much.
#pragma once

#include "engine/clock.h"

#include <cmath>
#include <map>

namespace tidewake {

// The budget of a caller: all that he says costs seconds. Who spends more than pass falls into debt.
class Pace {
public:
    explicit Pace(double people) : _people(people) {}

    // How long he has to wait until he is heard; none when he has gone too far. In debt he is still heard at twice his
    // pace: whoever sends much at once after a bad line catches up, and a flood comes to its end.
    std::optional<double> Spend(double seconds) {
        constexpr double FREE = 10, MOST = 15; // seconds of debt
        double now = Clock::Seconds(), paidUntil = std::max(_paidUntil, now) + seconds / _people;
        if (paidUntil > now + MOST) return {};
        _paidUntil = paidUntil;
        return paidUntil > now + FREE ? seconds / 2 : 0;
    }
    double PaidUntil() const { return _paidUntil; }

    // All wait while one is served. Who keeps them waiting rests until that was a twentieth of the time, a hundred
    // times what a player needs. It may be no fault of his, so he is not sent away for it.
    void Work(double seconds) {
        constexpr double PRICE = 20, MOST = 10; // seconds of rest, for one of work and in all
        double now = Clock::Seconds();
        _restedUntil = std::min(std::max(_restedUntil, now) + PRICE * seconds / _people, now + MOST);
    }
    // That is left, until he is served again. Much may come at once, as when somebody enters.
    double Rest() const {
        constexpr double FREE = 5, SHORTEST = 0.001; // seconds
        double left = _restedUntil - FREE - Clock::Seconds();
        return left < SHORTEST ? 0 : left;
    }

    // Of an address: a hundred accounts there that rest in between keep all waiting, too. Once it has had more than a
    // thirtieth of the time, it stands behind the others.
    void Serve(double seconds) {
        constexpr double PRICE = 30, MOST = 60; // seconds behind, for one of work and in all
        double now = Clock::Seconds();
        _servedUntil = std::min(std::max(_servedUntil, now) + PRICE * seconds, now + MOST);
    }
    double Behind() const { return std::max(0.0, _servedUntil - Clock::Seconds()); }

private:
    double _people; // who share it
    double _paidUntil = 0, _restedUntil = 0, _servedUntil = 0;
};

// Remembers who is here or in debt: it helps nobody to hang up and call again.
class Callers {
public:
    static bool IsThisMachine(std::string_view address) { // no stranger calls from there
        return address.starts_with("127.") || address == "::1";
    }

    // A place for as long as somebody holds it; none when all are taken, or when this address calls without end.
    std::shared_ptr<Pace> Admit(const std::string& address) {
        constexpr int MOST = 5000;
        constexpr int SCHOOL = 300; // may share an address; each player takes a third of a budget
        constexpr double CALL = 1 / 10.0;
        bool isOwn = IsThisMachine(address);
        auto caller = Find(address, isOwn ? HUGE_VAL : SCHOOL / 3);
        if (_places >= MOST || (!isOwn && caller.use_count() > SCHOOL + 1) || !caller->Spend(CALL)) return nullptr;
        ++_places;
        return {caller.get(), [this, caller](Pace*) { --_places; }};
    }
    std::shared_ptr<Pace> Account(const std::string& uid) { return Find(uid, 1); }

private:
    std::shared_ptr<Pace> Find(const std::string& name, double people) {
        constexpr double MINUTE = 60;
        if (double now = Clock::Seconds(); now > _lookedAt + MINUTE) {
            _lookedAt = now;
            std::erase_if(_known,
                          [=](auto& one) { return one.second.use_count() == 1 && one.second->PaidUntil() < now; });
        }
        auto& known = _known[name];
        if (!known) known = std::make_shared<Pace>(people);
        return known;
    }

    std::map<std::string, std::shared_ptr<Pace>> _known; // by address or account
    double _lookedAt = 0;
    int _places = 0; // taken
};

}
