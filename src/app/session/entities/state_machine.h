// A state machine with two states: what the entity is doing now, and a global state, such as who simulates it. All
// entities of a kind share the same state objects, so these hold no data of a single entity.
#pragma once

#include "common/text_format.h"
#include "engine/log.h"
#include "engine/scene.h"

namespace tidewake {

template<class T, class Message> class State {
public:
    virtual ~State() = default;
    virtual void OnEnter(T& entity) const {}
    virtual void OnExecute(T& entity) const {} // called every fixed step
    virtual void OnExit(T& entity) const {}
    virtual bool HandleMessage(T& entity, const Message& msg) const { return false; } // true if the message is handled
    virtual const char* Name() const = 0;                                             // for the log
};

template<class T, class Message> class StateMachine {
public:
    using StateRef = const State<T, Message>*;
    explicit StateMachine(T& entity) : _entity(entity) {}

    bool EnableLog = false;

    void ChangeState(const State<T, Message>& state) {
        Change(_current, state, "Changing state {0} to {1} at frame {2}");
    }
    void ChangeGlobalState(const State<T, Message>& state) {
        Change(_global, state, "Changing global state {0} to {1} at frame {2}");
    }
    bool IsIn(const State<T, Message>& state) const { return _current.State == &state || _global.State == &state; }

    bool HandleMessage(const Message& msg) {
        return (_current.State && _current.State->HandleMessage(_entity, msg)) ||
               (_global.State && _global.State->HandleMessage(_entity, msg));
    }
    void Tick() {
        if (_current.State) _current.State->OnExecute(_entity);
        if (_global.State) _global.State->OnExecute(_entity);
    }

    float TimeInState() const { return float(Now() - _current.Since); } // seconds of game time
    float TimeInGlobalState() const { return float(Now() - _global.Since); }

private:
    struct Entered {
        StateRef State = nullptr;
        double Since = 0;
    };
    double Now() const { return _entity.Scene().Time().Game; }

    // OnEnter comes last, because it may change the state again.
    void Change(Entered& entered, const State<T, Message>& state, const char* text) {
        if (entered.State == &state) return;
        if (entered.State) entered.State->OnExit(_entity);
        if (EnableLog)
            LogInformation(FormatText(
                text, {entered.State ? entered.State->Name() : "", state.Name(), _entity.Scene().Time().Frame}));
        entered = {&state, Now()};
        state.OnEnter(_entity);
    }

    T& _entity;
    Entered _current, _global;
};

}
