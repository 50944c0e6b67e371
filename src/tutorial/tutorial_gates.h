// What the tutorial currently allows the player to do. Without a tutorial, everything is allowed.
#pragma once

namespace tidewake {

class TutorialGates {
public:
    virtual ~TutorialGates() = default;
    virtual bool AllowBoatMove() const { return true; }
    virtual bool AllowCast() const { return true; }
    virtual bool AllowReeling() const { return true; }
    virtual bool AllowFishRevealing() const { return true; }
};

}
