// One layer of the user interface: a camera, an input handler, shared caches, an event hub and a stack of views.
#pragma once

#include "common/input_manager.h"
#include "engine/event.h"
#include "engine/render/camera.h"
#include "engine/scene.h"
#include "ui/orvel_material_cache.h"
#include "ui/orvel_settings.h"

namespace tidewake {

class LocalizationManager;
class OrvelButton;
class OrvelStack;
class OrvelView;
class OrvelWidget;

// What a canvas needs from the application
class IOrvelSystem {
public:
    virtual ~IOrvelSystem() = default;
    virtual Event<>& ScreenSizeChangedEvent() = 0;
    virtual class LocalizationManager* LocalizationManager() = 0;
};

class OrvelCamera : public Component {
public:
    static constexpr float CameraZOffset = -100;

    OrvelCamera& Setup(uint32_t cullingMask, OrvelSettings::UIDepth depth, ClearMode clearFlags,
                       Rect viewport = {0, 0, 1, 1});
    OrvelCamera& Setup(OrvelSettings::UILayer layer, OrvelSettings::UIDepth depth, ClearMode clearFlags,
                       Rect viewport = {0, 0, 1, 1}) {
        return Setup(1u << int(layer), depth, clearFlags, viewport);
    }
    void ComputeSize(); // call it when the screen's size has changed
    void Shake() { Shake(0.8f, 15); }
    void Shake(float amplitude, float frequency);
    void SetOn(bool on) { _camera->Object().SetActive(on); }

    class Camera& Camera() const { return *_camera; }
    float ScreenWidth() const { return 2 * HalfScreenWidth; } // world units
    float ScreenHeight() const { return 2 * HalfScreenHeight; }
    // X of the screen's centre in the world. Not always 0, because several clients can run side by side in one world.
    float Middle() const { return Object().WorldPosition().X; }

    float HalfScreenWidth = 0, HalfScreenHeight = 0;
    float ReferenceRatio = 2 / 3.f; // world units per layout unit

private:
    Task ShakeCR(float amplitude, float frequency);

    class Camera* _camera = nullptr; // on a child object, so that the camera can be switched off alone
};

// Reserves stencil ids for viewports, which mask their content. The ids are even, because a viewport inside another one
// uses its parent's id plus 1.
class OrvelMaskIdAllocator {
public:
    static constexpr int NB_RESERVED_MAKS_ID = 2;
    int ReserveMaskId();
    void ReleaseMaskId(int id);

private:
    uint64_t _ids = 0; // one bit per id
};

struct OrvelEvents {
    Event<OrvelView&> ViewPushedEvent, ViewPoppedEvent, ViewFocusedEvent, ViewBlurredEvent;
    Event<OrvelButton&> ButtonClickedEvent;
    Event<OrvelWidget*, OrvelWidget*> WidgetFocusChangedEvent; // the old and the new focus; the old focus may be null
    Event<> WidgetBerpEvent, PopupDismissEvent;
};

class OrvelCanvas : public Component {
public:
    OrvelCanvas& Setup(IOrvelSystem* system, OrvelSettings::UILayer defaultLayer, OrvelCamera& camera,
                       InputHandler& input, StyleRef style);
    // Creates its own camera, which clears the screen to black, and its own input handler.
    OrvelCanvas& Setup(IOrvelSystem* system = nullptr, StyleRef style = OrvelSettings::DefaultStyle());

    void Push(OrvelView& view);
    void Pop();
    void Close(OrvelView& view);
    OrvelView* Peek() const;
    const OrvelStack& Stack() const { return *_stack; }

    // Overlays are views outside the stack. Their owners lay them out and destroy them.
    void AddOverlay(OrvelView& view);
    void RemoveOverlay(OrvelView& view);
    bool HandleFingerOverlays(const FingerRef& finger);

    void SetWidgetFocus(OrvelWidget* widget); // takes effect at the end of the frame
    bool IsLandscape() const { return _camera->ScreenWidth() > _camera->ScreenHeight(); }
    class LocalizationManager* LocalizationManager() const {
        return _system ? _system->LocalizationManager() : nullptr;
    }
    void OnScreenSizeChanged();

    class OrvelCamera& Camera() const { return *_camera; }
    InputHandler* Input() const { return _input.Get(); }
    OrvelMaterialCache& MaterialCache() const { return *_materialCache; }

    OrvelMaskIdAllocator MaskIdAllocator;
    OrvelEvents Events;
    OrvelSettings::UILayer DefaultLayer = OrvelSettings::UILayer::GUI;
    StyleRef DefaultStyle;

private:
    Task UpdateWidgetFocusCR();
    Task ReflowCR();

    IOrvelSystem* _system = nullptr;
    class OrvelCamera* _camera = nullptr;
    Weak<InputHandler> _input;
    OrvelMaterialCache* _materialCache = nullptr;
    std::shared_ptr<OrvelStack> _stack;
    std::vector<Weak<OrvelView>> _overlays;
    Weak<OrvelWidget> _focus, _nextFocus;
    TaskHandle _focusUpdate, _reflow;
};

}
