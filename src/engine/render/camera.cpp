#include "engine/render/camera.h"

#include "engine/render/graphics.h"
#include "engine/render/screen.h"
#include "engine/render/window.h"
#include "engine/scene.h"

#include <epoxy/gl.h>

namespace tidewake {

// Drawn with 4 samples a pixel, then copied into a plain texture.
struct Camera::Target {
    int Width, Height;
    uint32_t Samples = 0, Resolved = 0, ColorBuffer = 0, StencilBuffer = 0;
    std::shared_ptr<Texture> Picture;

    Target(int width, int height) : Width(width), Height(height) {
        uint32_t texture = 0;
        if (!Window::IsOpen()) {
            Picture = Texture::Adopt("No target", width, height, 0);
            return;
        }
        glGenTextures(1, &texture);
        glBindTexture(GL_TEXTURE_2D, texture);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
        for (GLenum name : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
            glTexParameteri(GL_TEXTURE_2D, name, GL_LINEAR);
        for (GLenum name : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
            glTexParameteri(GL_TEXTURE_2D, name, GL_CLAMP_TO_EDGE);
        Picture = Texture::Adopt("Target " + std::to_string(texture), width, height, texture);

        glGenRenderbuffers(1, &ColorBuffer);
        glBindRenderbuffer(GL_RENDERBUFFER, ColorBuffer);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, 4, GL_RGBA8, width, height);
        glGenRenderbuffers(1, &StencilBuffer);
        glBindRenderbuffer(GL_RENDERBUFFER, StencilBuffer);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, 4, GL_DEPTH24_STENCIL8, width, height);
        glGenFramebuffers(1, &Samples);
        glBindFramebuffer(GL_FRAMEBUFFER, Samples);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, ColorBuffer);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, StencilBuffer);
        glGenFramebuffers(1, &Resolved);
        glBindFramebuffer(GL_FRAMEBUFFER, Resolved);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
    }
    ~Target() {
        if (!Window::IsOpen()) return;
        glDeleteFramebuffers(1, &Samples);
        glDeleteFramebuffers(1, &Resolved);
        glDeleteRenderbuffers(1, &ColorBuffer);
        glDeleteRenderbuffers(1, &StencilBuffer);
    }
    void Resolve() const {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, Samples);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, Resolved);
        glBlitFramebuffer(0, 0, Width, Height, 0, 0, Width, Height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
    }
};

static Graphics& GraphicsOf(const Scene& scene) {
    Graphics* graphics = scene.Root().Get<Graphics>();
    return graphics ? *graphics : scene.Root().Add<Graphics>();
}

void Camera::OnCreate() { GraphicsOf(Scene())._cameras.push_back(this); }
void Camera::OnDestroy() { std::erase(GraphicsOf(Scene())._cameras, this); }

Rect Camera::PixelRect() const {
    if (_target) return {0, 0, float(_target->Width), float(_target->Height)};
    return {std::round(Viewport.X * float(Screen::Width)), std::round(Viewport.Y * float(Screen::Height)),
            std::round(Viewport.Width * float(Screen::Width)), std::round(Viewport.Height * float(Screen::Height))};
}

float Camera::Aspect() const {
    Rect rect = PixelRect();
    return rect.Height > 0 ? rect.Width / rect.Height : 1;
}

static Vec2 Turned(Vec2 v, float degrees) {
    float sine = std::sin(degrees * DEGREES), cosine = std::cos(degrees * DEGREES);
    return {cosine * v.X - sine * v.Y, sine * v.X + cosine * v.Y};
}

Vec3 Camera::ScreenToWorld(Vec2 pixel) const {
    Rect rect = PixelRect();
    Vec2 fromMiddle = (pixel - rect.Center()) * (2 * HalfHeight / std::max(rect.Height, 1.f));
    return {Object().WorldPosition().XY() + Turned(fromMiddle, Object().WorldRotation()), 0};
}

Vec2 Camera::WorldToScreen(Vec3 world) const {
    Rect rect = PixelRect();
    Vec2 fromMiddle = Turned(world.XY() - Object().WorldPosition().XY(), -Object().WorldRotation());
    return rect.Center() + fromMiddle * (rect.Height / (2 * HalfHeight));
}

void Camera::SetTarget(int width, int height) { _target = std::make_shared<Target>(width, height); }

void Camera::RenderNow() { GraphicsOf(Scene()).RenderOffScreen(*this); }

std::shared_ptr<Texture> Camera::TargetTexture() const { return _target ? _target->Picture : nullptr; }

std::vector<uint8_t> Camera::ReadPixels() const {
    return _target ? _target->Picture->ReadPixels() : std::vector<uint8_t>();
}

void Graphics::OnCreate() { Scene().DrawEvent.Join(*this, &Graphics::DrawFrame); }

void Graphics::DrawFrame() {
    if (!Window::IsOpen()) return;
    glViewport(0, 0, Screen::Width, Screen::Height);
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    _painter._renderers.clear();
    _painter.Collect(Scene().Root());
    _drawn.clear();
    for (const Camera* camera : _cameras)
        if (!camera->_target && camera->IsEnabled() && camera->Object().IsActiveInScene()) _drawn.push_back(camera);
    for (size_t i = 1; i < _drawn.size(); ++i) // few, and nearly in order
        for (size_t j = i; j > 0 && _drawn[j]->Depth < _drawn[j - 1]->Depth; --j) std::swap(_drawn[j], _drawn[j - 1]);
    for (const Camera* camera : _drawn) DrawCamera(*camera);
}

void Graphics::RenderOffScreen(const Camera& camera) {
    if (!camera._target || !Window::IsOpen()) return;
    _painter._renderers.clear();
    _painter.Collect(Scene().Root());
    glBindFramebuffer(GL_FRAMEBUFFER, camera._target->Samples);
    DrawCamera(camera);
    camera._target->Resolve();
}

void Graphics::DrawCamera(const Camera& camera) {
    Rect rect = camera.PixelRect();
    if (rect.Width < 1 || rect.Height < 1) return;
    glViewport(int(rect.X), int(rect.Y), int(rect.Width), int(rect.Height));
    glEnable(GL_SCISSOR_TEST);
    glScissor(int(rect.X), int(rect.Y), int(rect.Width), int(rect.Height));
    if (camera.Clear != ClearMode::Nothing) {
        glStencilMask(0xFF); // a mask left at 0 would keep the old marks
        glClearStencil(0);
        Color color =
            camera._target ? camera.Background : camera.Background.WithAlpha(1); // a window is never seen through
        glClearColor(color.R * color.A, color.G * color.A, color.B * color.A, color.A);
        glClear(GL_STENCIL_BUFFER_BIT | (camera.Clear == ClearMode::Color ? GL_COLOR_BUFFER_BIT : 0));
    }
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    View view{camera.Object().WorldPosition().XY(),
              {camera.HalfHeight * rect.Width / rect.Height, camera.HalfHeight},
              camera.Object().WorldRotation(),
              rect.Height / (2 * camera.HalfHeight),
              bool(camera._target),
              camera.Light == WHITE ? nullptr : camera.Lit.Live(),
              camera.Light};
    _painter.Draw(camera.LayerMask, view, Scene().Time().Frame);
    glDisable(GL_SCISSOR_TEST);
}

std::vector<uint8_t> Graphics::CaptureScreen() {
    size_t row = size_t(Screen::Width) * 4;
    std::vector<uint8_t> pixels(row * size_t(Screen::Height));
    if (!Window::IsOpen()) return pixels;
    // Some drivers read one of a pixel's samples only, so mix them first, in a buffer of the same format.
    int alpha = 0;
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glGetIntegerv(GL_ALPHA_BITS, &alpha);
    uint32_t buffer = 0, frame = 0;
    glGenRenderbuffers(1, &buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorage(GL_RENDERBUFFER, alpha ? GL_RGBA8 : GL_RGB8, Screen::Width, Screen::Height);
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame);
    glFramebufferRenderbuffer(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, buffer);
    glBlitFramebuffer(0, 0, Screen::Width, Screen::Height, 0, 0, Screen::Width, Screen::Height, GL_COLOR_BUFFER_BIT,
                      GL_NEAREST);
    if (glGetError() == GL_NO_ERROR) glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    glReadPixels(0, 0, Screen::Width, Screen::Height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glDeleteFramebuffers(1, &frame);
    glDeleteRenderbuffers(1, &buffer);
    for (int y = 0; y < Screen::Height / 2; ++y)
        std::swap_ranges(&pixels[size_t(y) * row], &pixels[size_t(y) * row] + row,
                         &pixels[size_t(Screen::Height - 1 - y) * row]);
    return pixels;
}

}
