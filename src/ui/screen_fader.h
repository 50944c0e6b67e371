#pragma once

#include "engine/render/camera.h"
#include "ui/polygon.h"

namespace tidewake {

// Fades one client's part of the screen to black and back, in real time. It is black at first.
class ScreenFader : public Component {
public:
    ScreenFader& Setup(int cameraDepth, Rect cameraRect);
    void FadeIn(float duration);
    void FadeOut(float duration);

private:
    Task FadeCR(Color from, Color to, float duration);

    Camera* _camera = nullptr;
    Quad* _quad = nullptr;
};

}
