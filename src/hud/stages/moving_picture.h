// A picture of a stage in which something moves: the waves, a leaping fish, and what belongs to the place, such as a
// ship. One renderer draws it all, because a scene object for each wave and drop would cost more than the picture.
#pragma once

#include "engine/render/sprite_renderer.h"

namespace tidewake {

struct GameStageConfig;

class MovingPicture : public SpriteRenderer {
public:
    // In the picture of a locked stage, the fish is a silhouette, and leaps below the lock.
    MovingPicture& Setup(const GameStageConfig& gameStage, const Picture* picture, bool isLocked);
    void RemoveFish();

protected:
    void Draw(Painter& painter) const override;

private:
    enum class Motion : uint8_t { None, Leap, Rock, Swim };
    struct Part {
        Motion How;
        const Picture* Drawn;
        Vec2 At; // from the middle of the picture, in layout units
    };

    void DrawLeap(Painter& painter, const Part& part) const;
    void DrawSplash(Painter& painter, Vec2 at, float age) const; // age: from 0 to 1
    void DrawWaves(Painter& painter) const;
    // Draws a part of the picture as far as it is above the water. The bend is the same as in SpriteRenderer::SetBend.
    void DrawPart(Painter& painter, const Picture& picture, const Transform& place, float bend, Color color) const;
    void DrawSprite(Painter& painter, const Picture& picture, Vec2 at, Vec2 size, Color color) const;

    std::vector<Part> _parts;
    float _surface = -INFINITY; // Y of the water in front of the landmark; -INFINITY if the place is under water
    double _start = 0;          // in leaps; lets the fish of neighbouring stages leap one after another
    bool _isLocked = false;
    mutable Mesh _mesh;
};

}
