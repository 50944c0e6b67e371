// Multicast callbacks whose subscriptions end with their owner.
#pragma once

#include "engine/tracked.h"

namespace tidewake {

// Raise calls the handlers immediately, in the order in which they joined. If a handler joins or leaves during a Raise,
// the change takes effect at the next Raise. A handler whose owner has been released is skipped. The event and the
// owners may be destroyed in either order.
template<class... Args> class Event {
public:
    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;
    ~Event() { Drop(); }

    // event.Join(*this, &Hud::OnFish): calls this member function until its owner is released.
    template<class Owner, class Class, class Result, class... Takes>
        requires std::derived_from<Owner, Class>
    void Join(Owner& owner, Result (Class::*member)(Takes...)) {
        Add({owner, Key(member), [&owner, member](Args... args) { (owner.*member)(args...); }});
    }

    // event.Join(*this, [this](const Fish& fish) { … }): the handler stays until its owner is released. An empty
    // function is ignored.
    template<class Function>
        requires std::is_invocable_v<Function, Args...>
    void Join(Tracked& owner, Function function) {
        Add({owner, {}, std::move(function)});
    }

    // Ends the latest subscription of this handler. Does nothing if it hasn't joined.
    template<class Owner, class Class, class Result, class... Takes>
    void Leave(Owner& owner, Result (Class::*member)(Takes...)) {
        if (!_list) return;
        auto& handlers = Changeable().Handlers;
        MemberKey key = Key(member);
        for (size_t i = handlers.size(); i-- > 0;)
            if (handlers[i].Owner == &owner && handlers[i].Member == key) {
                handlers.erase(handlers.begin() + long(i));
                return;
            }
    }

    void Raise(Args... args) const {
        if (!_list) return;
        Walk walk(_list);
        for (const Handler& handler : walk.Over->Handlers)
            if (handler.Owner) handler.Call(args...);
    }

private:
    using MemberKey = std::array<unsigned char, 2 * sizeof(void*)>;

    struct Handler {
        Weak<const Tracked> Owner;
        MemberKey Member; // the bytes of the member pointer, by which Leave finds the handler
        std::function<void(Args...)> Call;
    };

    struct List {
        std::vector<Handler> Handlers;
        int Raises = 0;        // calls of Raise that are going through this list now
        bool Replaced = false; // the event has dropped this list; the last Raise in progress deletes it
    };

    struct Walk { // a Raise in progress; it ends even if a handler throws
        explicit Walk(List* list) : Over(list) { ++list->Raises; }
        ~Walk() {
            if (--Over->Raises == 0 && Over->Replaced) delete Over;
        }
        List* Over;
    };

    template<class Member> static MemberKey Key(Member member) {
        static_assert(sizeof(Member) <= sizeof(MemberKey));
        MemberKey key{};
        std::memcpy(key.data(), &member, sizeof member);
        return key;
    }

    void Add(Handler handler) {
        if (!handler.Call) return;
        auto& handlers = Changeable().Handlers;
        std::erase_if(handlers, [](const Handler& old) { return !old.Owner; });
        handlers.push_back(std::move(handler));
    }

    // Returns a list that may be changed: a copy, if a Raise is going through the current one.
    List& Changeable() {
        if (!_list) return *(_list = new List);
        if (_list->Raises) {
            List* copy = new List{_list->Handlers};
            _list->Replaced = true;
            _list = copy;
        }
        return *_list;
    }

    void Drop() {
        if (!_list) return;
        if (_list->Raises)
            _list->Replaced = true;
        else
            delete _list;
    }

    List* _list = nullptr; // null until the first handler joins
};

}
