// A callback for a reply that arrives later. If the object that asked has been destroyed by then, nothing is called.
//
//     api.GetFriends(session, {*this, &FriendsMenu::OnFriends},
//                    {*this, [this](const BackendRequest&) { ShowError(); }});
#pragma once

#include "engine/tracked.h"

namespace tidewake {

template<class... Args> class Callback {
public:
    Callback() = default; // for callers that don't need the reply

    template<class Function>
        requires std::is_invocable_v<Function, Args...>
    Callback(const Tracked& asker, Function function) : _asker(asker)
                                                      , _tell(std::move(function)) {}

    template<class Asker, class Class, class Result, class... Takes>
        requires std::derived_from<Asker, Class>
    Callback(Asker& asker, Result (Class::*member)(Takes...))
        : _asker(asker)
        , _tell([&asker, member](Args... args) { (asker.*member)(args...); }) {}

    void operator()(Args... args) const {
        if (_asker.Live()) _tell(args...);
    }

private:
    Weak<const Tracked> _asker;
    std::function<void(Args...)> _tell;
};

}
