#include "engine/render/camera.h"

#include "engine/render/graphics.h"
#include "engine/render/screen.h"
#include "engine/render/shaders.h"
#include "engine/render/window.h"
#include "engine/scene.h"

#include <epoxy/gl.h>

namespace tidewake {

struct Camera::Target {
    int Width, Height;
    uint32_t Frame = 0, MaskBuffer = 0;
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

        glGenRenderbuffers(1, &MaskBuffer);
        glBindRenderbuffer(GL_RENDERBUFFER, MaskBuffer);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width, height);
        glGenFramebuffers(1, &Frame);
        glBindFramebuffer(GL_FRAMEBUFFER, Frame);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, MaskBuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
    }
    ~Target() {
        if (!Window::IsOpen()) return;
        glDeleteFramebuffers(1, &Frame);
        glDeleteRenderbuffers(1, &MaskBuffer);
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
    _drawn.clear();
    for (const Camera* camera : _cameras)
        if (!camera->_target && camera->IsEnabled() && camera->Object().IsActiveInScene()) _drawn.push_back(camera);
    for (size_t i = 1; i < _drawn.size(); ++i) // an insertion sort: there are few cameras, nearly in order
        for (size_t j = i; j > 0 && _drawn[j]->Depth < _drawn[j - 1]->Depth; --j) std::swap(_drawn[j], _drawn[j - 1]);
    Draw(_drawn);
}

void Graphics::RenderOffScreen(const Camera& camera) {
    if (!camera._target || !Window::IsOpen()) return;
    glBindFramebuffer(GL_FRAMEBUFFER, camera._target->Frame);
    const Camera* only = &camera;
    Draw({&only, 1}, camera.Background);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

void Graphics::Draw(std::span<const Camera* const> cameras, Color background) {
    Shaders::Get().Clear(background);
    _painter.Collect(Scene().Root());
    for (const Camera* camera : cameras) {
        Rect rect = camera->PixelRect();
        if (rect.Width < 1 || rect.Height < 1) continue;
        View view{.Center = camera->Object().WorldPosition().XY(),
                  .HalfSize = {camera->HalfHeight * rect.Width / rect.Height, camera->HalfHeight},
                  .Rotation = camera->Object().WorldRotation(),
                  .PixelsPerUnit = rect.Height / (2 * camera->HalfHeight),
                  .Pixels = rect,
                  .TopDown = bool(camera->_target),
                  .ClearsMasks = camera->Clear != ClearMode::Nothing,
                  .Lit = camera->Light == WHITE ? nullptr : camera->Lit.Live(),
                  .Light = camera->Light};
        // A window's background must be opaque.
        if (camera->Clear == ClearMode::Color && !camera->_target) view.Background = camera->Background.WithAlpha(1);
        _painter.Look(view, camera->LayerMask, Scene().Time().Frame);
    }
    _painter.Draw();
}

std::vector<uint8_t> Graphics::CaptureScreen() {
    size_t row = size_t(Screen::Width) * 4;
    std::vector<uint8_t> pixels(row * size_t(Screen::Height));
    if (!Window::IsOpen()) return pixels;
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glReadPixels(0, 0, Screen::Width, Screen::Height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    for (int y = 0; y < Screen::Height / 2; ++y)
        std::swap_ranges(&pixels[size_t(y) * row], &pixels[size_t(y) * row] + row,
                         &pixels[size_t(Screen::Height - 1 - y) * row]);
    return pixels;
}

}
