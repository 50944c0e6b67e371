// A picture of a stage in which something moves: the waves, a leaping fish, and what belongs to the place, such as a
// ship. One renderer draws it all, because a scene object for each wave and drop would cost more than the picture.
#pragma once

#include "engine/render/sprite_renderer.h"

namespace tidewake {

struct GameStageConfig;

class MovingPicture : public SpriteRenderer {
public:
    // In the picture of a locked stage, the fish is dark, and leaps below the lock.
    MovingPicture& Setup(const GameStageConfig& gameStage, const Picture* picture, bool isLocked);

protected:
    void Draw(Painter& painter) const override;

private:
    enum class Motion : uint8_t {
        None,
        Leap,  // the fish of a stage
        Rock,  // a ship
        Swim,  // a fish of a stage that is under water
        Turn,  // the sails of a windmill
        Sweep, // the beam of a lighthouse
        Pulse, // a light
        Fall,  // snow
        Rise,  // bubbles
        Spit   // lava
    };
    struct Part {
        Motion How;
        const Picture* Drawn;
        Vec2 At; // from the middle of the picture, in layout units
    };

    Color LightOn(const Part& part) const; // in the picture of a locked stage, only the landmark is lit
    void DrawMany(Painter& painter, const Part& part, float time) const; // copies of a flake, a bubble or a drop
    void DrawLeap(Painter& painter, const Part& part, float time) const;
    void DrawSplash(Painter& painter, Vec2 at, float age) const; // age: from 0 to 1
    void DrawWaves(Painter& painter, float time) const;
    // Draws a picture as far as it is above the water. For the bend, see Picture::Bent.
    void DrawPart(Painter& painter, const Picture& picture, const Transform& place, float bend, Color color) const;
    // from, to: the part of the picture to show, as shares of its width
    void DrawSprite(Painter& painter, const Picture& picture, Vec2 at, Vec2 size, Color color, float from = 0,
                    float to = 1) const;

    std::vector<Part> _parts;
    float _surface = -INFINITY; // Y of the water in front of the landmark; -INFINITY if the place is under water
    float _start = 0;           // in leaps; lets the fish of neighbouring stages leap one after another
    bool _isLocked = false;
    mutable Mesh _mesh; // used only by DrawPart
};

}
