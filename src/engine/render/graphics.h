// Draws the scene's cameras each frame.
#pragma once

#include "engine/render/camera.h"
#include "engine/render/painter.h"

namespace tidewake {

class Graphics : public Component {
public:
    // Returns what was last drawn in the window, as RGBA with rows from the top. Call it at the end of a frame.
    static std::vector<uint8_t> CaptureScreen();

protected:
    void OnCreate() override;

private:
    friend class Camera;
    void DrawFrame();
    void RenderOffScreen(const Camera& camera);
    void Draw(std::span<const Camera* const> cameras, Color background = BLACK);

    Painter _painter;
    std::vector<const Camera*> _cameras; // in the order of their creation
    std::vector<const Camera*> _drawn;   // the cameras of the current frame, sorted by Depth
};

}
