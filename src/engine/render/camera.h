// Looks at the scene along +z, without perspective, and draws the objects on the layers in its mask.
#pragma once

#include "engine/render/renderer.h"

namespace tidewake {

// What a camera clears before it draws. Color paints the background. Color and Depth both remove the stencil masks that
// earlier cameras have drawn.
enum class ClearMode : uint8_t { Color, Depth, Nothing };

class Camera : public Component {
public:
    float HalfHeight = 5;            // world units from the middle to the upper edge
    int Depth = 0;                   // cameras draw in this order, then in the order of their creation
    uint32_t LayerMask = 0xFFFFFFFF; // one bit per layer
    ClearMode Clear = ClearMode::Color;
    Color Background = BLACK;
    Rect Viewport{0, 0, 1, 1}; // fractions of the screen, from the lower left corner
    Weak<SceneObject> Lit;     // this object and everything below it are drawn in the colour Light
    Color Light = WHITE;

    float Aspect() const; // width divided by height, both in pixels
    // Pixels are counted from the lower left corner of the screen.
    Vec3 ScreenToWorld(Vec2 pixel) const; // z is 0
    Vec2 WorldToScreen(Vec3 world) const;

    // With a target, the camera draws off screen, and only when RenderNow is called, usually at the end of a frame.
    void SetTarget(int width, int height);
    void RenderNow();
    std::vector<uint8_t> ReadPixels() const; // RGBA, rows from the top
    std::shared_ptr<Texture> TargetTexture() const;
    Rect PixelRect() const; // the part of the screen or target that this camera fills

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    friend class Graphics;
    struct Target;
    std::shared_ptr<Target> _target;
};

}
