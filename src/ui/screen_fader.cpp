#include "ui/screen_fader.h"

#include "engine/scene.h"

namespace tidewake {

ScreenFader& ScreenFader::Setup(int cameraDepth, Rect cameraRect) {
    Object().SetWorldPosition({666, 42, 123}); // far from everything else
    _quad = &Quad::Create();
    _quad->SetColor(BLACK);
    _quad->Object().SetParent(Object());
    _quad->Object().SetPosition({0, 0, 1});
    _quad->Object().SetLayer(Object().Layer());
    _camera = &Object().NewChild("Camera").Add<Camera>();
    _camera->HalfHeight = 0.1f; // small enough for the quad to fill the view
    _camera->Depth = cameraDepth;
    _camera->Clear = ClearMode::Nothing;
    _camera->Viewport = cameraRect;
    return *this;
}

void ScreenFader::FadeIn(float duration) {
    _camera->Clear = ClearMode::Nothing;
    Start(FadeCR(BLACK, CLEAR, duration));
}

void ScreenFader::FadeOut(float duration) { Start(FadeCR(CLEAR, BLACK, duration)); }

Task ScreenFader::FadeCR(Color from, Color to, float duration) {
    const FrameTime& time = Scene().Time();
    for (double start = time.Real; time.Real <= start + duration;) {
        _quad->SetColor(Lerp(from, to, duration > 0 ? float((time.Real - start) / duration) : 1));
        co_await NextFrame();
    }
    _quad->SetColor(to);
    if (to == BLACK) _camera->Clear = ClearMode::Color; // clear to black, in case the quad doesn't fill the view
}

}
