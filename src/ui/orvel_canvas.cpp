#include "ui/orvel_canvas.h"

#include "engine/log.h"
#include "engine/random.h"
#include "engine/render/screen.h"
#include "ui/orvel_view.h"

namespace tidewake {

OrvelCamera& OrvelCamera::Setup(uint32_t cullingMask, OrvelSettings::UIDepth depth, ClearMode clearFlags,
                                Rect viewport) {
    SceneObject& pivot = Object().NewChild(std::string(TypeName()) + "_Pivot");
    pivot.SetPosition({0, 0, CameraZOffset});
    _camera = &pivot.Add<class Camera>();
    _camera->Depth = int(depth);
    _camera->LayerMask = cullingMask;
    _camera->Clear = clearFlags;
    _camera->Viewport = viewport;
    ComputeSize();
    return *this;
}

// The screen shows 48 layout units from top to bottom. If it is more than 1.5 times as high as wide, it shows 32 from
// left to right instead.
void OrvelCamera::ComputeSize() {
    float aspect = float(Screen::Height) / float(Screen::Width);
    const float reference = OrvelSettings::ReferenceCameraCameraHeight / OrvelSettings::ReferenceCameraCameraWidth;
    float s = OrvelSettings::ReferenceCameraOrthographicSize * std::max(1.f, aspect * reference);
    HalfScreenWidth = s / aspect / _camera->Viewport.Height;
    HalfScreenHeight = s / _camera->Viewport.Width;
    _camera->HalfHeight = HalfScreenHeight;
}

void OrvelCamera::Shake(float amplitude, float frequency) { Start(ShakeCR(amplitude, frequency)); }

Task OrvelCamera::ShakeCR(float amplitude, float frequency) {
    auto fudge = [] {
        float r = Random::Global().Float(-0.5f, 0.5f);
        return r + (r < 0 ? -0.5f : 0.5f);
    };
    constexpr double LENGTH = 0.8; // seconds of real time
    Vec2 direction{fudge(), fudge()};
    const FrameTime& time = Scene().Time();
    for (double start = time.Real; time.Real < start + LENGTH;) {
        auto swing = float(std::cos(2 * PI * frequency * time.Game)) * amplitude;
        _camera->Object().SetPosition({direction * swing, CameraZOffset});
        amplitude = Lerp(amplitude, 0, float((time.Real - start) / LENGTH));
        co_await NextFrame();
    }
    _camera->Object().SetPosition({0, 0, CameraZOffset});
}

int OrvelMaskIdAllocator::ReserveMaskId() {
    for (int i = 0; i < 64; ++i)
        if (!(_ids >> i & 1)) {
            _ids |= uint64_t(1) << i;
            return NB_RESERVED_MAKS_ID + 2 * i;
        }
    LogWarning("All mask ids are reserved. Returning 1 by default");
    return 1;
}

void OrvelMaskIdAllocator::ReleaseMaskId(int id) {
    if (id >= 2 && id <= 128 && id % 2 == 0) _ids &= ~(uint64_t(1) << (id - 2) / 2);
}

OrvelCanvas& OrvelCanvas::Setup(IOrvelSystem* system, OrvelSettings::UILayer defaultLayer, class OrvelCamera& camera,
                                InputHandler& input, StyleRef style) {
    _system = system;
    if (system) system->ScreenSizeChangedEvent().Join(*this, &OrvelCanvas::OnScreenSizeChanged);
    DefaultLayer = defaultLayer;
    DefaultStyle = std::move(style);
    _camera = &camera;
    _input = input;
    _materialCache = &Object().Add<OrvelMaterialCache>();
    _materialCache->SetReferenceRatio(camera.ReferenceRatio);
    _stack = std::make_shared<OrvelStack>();
    camera.SetOn(false);
    return *this;
}

OrvelCanvas& OrvelCanvas::Setup(IOrvelSystem* system, StyleRef style) {
    auto& camera = Object().Add<class OrvelCamera>().Setup(OrvelSettings::UILayer::GUI, OrvelSettings::UIDepth::Default,
                                                           ClearMode::Color);
    return Setup(system, OrvelSettings::UILayer::GUI, camera, Object().Add<InputHandler>().Setup(nullptr),
                 std::move(style));
}

void OrvelCanvas::Push(OrvelView& view) {
    _stack->Push(view);
    if (_input) _input->SetEnabled(true);
    if (_stack->GetDepth()) _camera->SetOn(true); // the new view may have closed itself already
}

void OrvelCanvas::Pop() {
    if (OrvelView* view = Peek()) Close(*view);
}

void OrvelCanvas::Close(OrvelView& view) {
    if (!std::ranges::count(_stack->Views(), &view)) return;
    _stack->Close(view);
    if (_stack->GetDepth()) return;
    if (_input) _input->SetEnabled(false);
    _camera->SetOn(false);
}

OrvelView* OrvelCanvas::Peek() const { return _stack->Peek(); }

void OrvelCanvas::AddOverlay(OrvelView& view) {
    OrvelView* top = Peek();
    if (!top) return LogWarning("At least 1 view should be on stack if we want to add an overlay");
    _overlays.push_back(view);
    view.Object().SetParent(Object());
    view.Object().SetWorldPosition(top->Object().WorldPosition());
}

void OrvelCanvas::RemoveOverlay(OrvelView& view) {
    auto place = std::find(_overlays.begin(), _overlays.end(), &view);
    if (place == _overlays.end()) return LogWarning("Could not remove overlay from canvas");
    _overlays.erase(place);
}

bool OrvelCanvas::HandleFingerOverlays(const FingerRef& finger) {
    for (auto& overlay : std::vector(_overlays))
        if (overlay.Live() && overlay->HandleFinger(finger)) return true;
    return false;
}

void OrvelCanvas::SetWidgetFocus(OrvelWidget* widget) {
    _nextFocus = widget;
    if (!_focusUpdate) Start(_focusUpdate, UpdateWidgetFocusCR());
}

Task OrvelCanvas::UpdateWidgetFocusCR() {
    co_await EndOfFrame();
    _focusUpdate = {};
    OrvelWidget* next = std::exchange(_nextFocus, {}).Live();
    OrvelWidget* old = _focus.Live();
    if (!next || next == old) co_return;
    _focus = next;
    Events.WidgetFocusChangedEvent.Raise(old, next);
}

void OrvelCanvas::OnScreenSizeChanged() {
    _camera->ComputeSize();
    _materialCache->SetReferenceRatio(_camera->ReferenceRatio);
    if (!_reflow) Start(_reflow, ReflowCR());
}

Task OrvelCanvas::ReflowCR() {
    co_await EndOfFrame();
    _reflow = {};
    auto& views = _stack->Views();
    for (size_t i = views.size(); i-- > 0;) views[i]->Reflow();
    for (auto& overlay : std::vector(_overlays))
        if (overlay.Live()) overlay->Reflow();
}

}
