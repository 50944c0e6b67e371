#pragma once

#include "gamedata/fish_database.h"
#include "ui/orvel_pivot.h"

namespace tidewake {

class FishAnimator;
class OrvelPrefab;
class WidgetParticle;

// A fish that moves as in the sea, and swims back and forth in its zone.
class WidgetSwimmingFish : public OrvelPivot {
public:
    // The fish swims this far to each side, as a share of the zone's width. It is black if it isn't caught yet.
    static WidgetSwimmingFish& Create(const FishConfig& fish, bool isCaught, float range);
    OrvelPrefab& Drawing() const { return *_drawing; }
    void Hurry(); // makes the fish swim faster for a moment, in a cloud of bubbles

protected:
    void OnUpdate() override;

private:
    FishAnimator* _animator = nullptr;
    OrvelPrefab* _drawing = nullptr;
    WidgetParticle* _bubbles = nullptr;
    float _range = 0;
    float _pace = 1;   // in radians per second
    float _way = 0;    // in radians: the fish turns back at each multiple of PI
    float _facing = 1; // 1 if the fish faces left, like the drawings; -1 if it faces right
    float _haste = 0;  // from 1 to 0
};

}
