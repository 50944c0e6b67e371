// Remembers what a hooked fish is doing, and until when.
#pragma once

#include "engine/standard.h"

#include <map>

namespace tidewake {

class FishBrain {
public:
    void Remember(const char* idea, double until) { _ideas[idea] = until; } // until is a game time
    bool Forgot(const char* idea, double now) const {
        auto found = _ideas.find(idea);
        return found == _ideas.end() || now > found->second;
    }

private:
    std::map<std::string_view, double> _ideas;
};

}
