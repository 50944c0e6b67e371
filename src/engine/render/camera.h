// Looks along +z at the scene, without perspective, and draws what its layers hold.
#pragma once

#include "engine/render/renderer.h"

namespace tidewake {

enum class ClearMode : uint8_t { Color, Depth, Nothing }; // the first two clear the stencil as well

class Camera : public Component {
public:
    float HalfHeight = 5;            // world units from the middle to the upper edge
    int Depth = 0;                   // cameras draw in this order, then in the order of their creation
    uint32_t LayerMask = 0xFFFFFFFF; // a bit a layer
    ClearMode Clear = ClearMode::Color;
    Color Background = BLACK;
    Rect Viewport{0, 0, 1, 1}; // fractions of the screen, from the lower left corner
    Weak<SceneObject> Lit;     // what stands on or below it is drawn in this light
    Color Light = WHITE;

    float Aspect() const; // width by height, of the viewport in pixels
    // Pixels count from the lower left corner of the screen.
    Vec3 ScreenToWorld(Vec2 pixel) const; // z 0
    Vec2 WorldToScreen(Vec3 world) const;

    // An off-screen camera draws only when told to, usually at the end of a frame.
    void SetTarget(int width, int height);
    void RenderNow();
    std::vector<uint8_t> ReadPixels() const; // RGBA, rows from the top
    std::shared_ptr<Texture> TargetTexture() const;
    Rect PixelRect() const; // of the screen or the target that it fills

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    friend class Graphics;
    struct Target;
    std::shared_ptr<Target> _target;
};

}
