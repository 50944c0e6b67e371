#include "ui/orvel_widget.h"

#include "engine/log.h"
#include "engine/render/camera.h"
#include "ui/orvel_align.h"
#include "ui/orvel_canvas.h"
#include "ui/orvel_clicks.h"
#include "ui/orvel_settings.h"
#include "ui/orvel_updates.h"

namespace tidewake {

class OrvelCanvas* OrvelWidget::Canvas() const { return _canvas.Live(); }

// ---- The tree

void OrvelWidget::InsertChild(int index, OrvelWidget& child) {
    if (child._parent == this) return LogWarning("Specified widget is already a child.");
    if (child._parent) child._parent->Remove(child);
    if (index < 0 || index > int(_childs.size())) {
        LogError("Inserting child at invalid index: " + std::to_string(index));
        index = int(_childs.size());
    }
    _childs.insert(_childs.begin() + index, &child);
    child._parent = this;
    child.Object().SetParent(Object());
    child.Object().SetPosition({});
    child.Object().SetLayer(Object().Layer());
    _isVisibilityDirty = true;
    SetLayoutDirty();
    SetChildLayoutDirty();
    child.OnParentCanvasChanged(Canvas());
    child.Refresh();
}

OrvelWidget& OrvelWidget::Remove(OrvelWidget& child) {
    auto place = std::find(_childs.begin(), _childs.end(), &child);
    if (place == _childs.end()) return child;
    _childs.erase(place);
    child.OnParentCanvasChanged(nullptr);
    child.Object().SetParent(Scene().Root(), true);
    child._parent = nullptr;
    SetChildLayoutDirty();
    return child;
}

OrvelWidget& OrvelWidget::Replace(OrvelWidget& oldChild, OrvelWidget& newChild) {
    auto place = std::find(_childs.begin(), _childs.end(), &oldChild);
    if (place == _childs.end()) {
        LogWarning("Trying to replace a widget that is not part of childs list");
        return oldChild;
    }
    auto index = int(place - _childs.begin());
    Remove(oldChild);
    InsertChild(index, newChild);
    return oldChild;
}

OrvelWidget& OrvelWidget::Clear() {
    SetChildLayoutDirty();
    for (OrvelWidget* child : std::vector(_childs)) child->Destroy();
    return *this;
}

// The widget's picture stays visible until the next layout, so that no gap flashes up.
void OrvelWidget::Destroy() {
    if (_parent) {
        _parent->SetChildLayoutDirty();
        if (_parent->_willUpdate) OrvelUpdates::Of(Scene()).KeepInSight(Object());
        _parent->Remove(*this);
    }
    Object().Destroy();
}

void OrvelWidget::OnDestroy() {
    UnregisterInput();
    // If only the object was destroyed, without calling Destroy() on the widget, the parent still lists it.
    if (_parent && !_parent->IsDestroyed()) {
        std::erase(_parent->_childs, this);
        _parent->SetChildLayoutDirty();
    }
    _parent = nullptr;
}

void OrvelWidget::OnParentCanvasChanged(class OrvelCanvas* canvas) {
    _canvas = canvas;
    AdjustOwnRatio(ReferenceRatio());
    for (OrvelWidget* child : std::vector(_childs)) child->OnParentCanvasChanged(canvas);
}

float OrvelWidget::ReferenceRatio() const {
    class OrvelCanvas* canvas = Canvas();
    return canvas ? canvas->Camera().ReferenceRatio : 1;
}

void OrvelWidget::AdjustReferenceRatio(float ratio) {
    AdjustOwnRatio(ratio);
    for (OrvelWidget* child : _childs) child->AdjustReferenceRatio(ratio);
}

void OrvelWidget::AdjustOwnRatio(float ratio) {
    _size->SetRatio(ratio);
    for (const OrvelSpacingInfo* spacing : {&_padding, &_paddingStyle, &_margin, &_marginStyle, &_backgroundMargin})
        if (!spacing->IsDefault()) spacing->SetRatio(ratio);
}

void OrvelWidget::AttachVisual(OrvelRenderer& visual, float z, int siblingIndex) {
    visual.Object().SetParent(Object());
    visual.Object().SetPosition({0, 0, z});
    visual.Object().SetSiblingIndex(siblingIndex);
    visual.Object().SetLayerBelow(Object().Layer());
    visual.SetVisible(!_isVisibilityDirty && IsVisible()); // otherwise the next layout shows it, once it is in place
    std::erase_if(_visuals, [](auto& old) { return !old.Live(); });
    _visuals.emplace_back(visual);
    ApplyMask();
}

// ---- Dirty flags

void OrvelWidget::WaitAndUpdate() {
    if (_willUpdate || IsDestroyed() || !Object().IsActiveInScene()) return;
    _willUpdate = true;
    OrvelUpdates::Of(Scene()).Schedule(*this);
}

// Catches up on changes that were made while the object was switched off.
void OrvelWidget::OnEnabledChanged(bool on) {
    if (on && (_isLayoutDirty || _isChildLayoutDirty || _isStyleDirty || _isLayerDirty)) WaitAndUpdate();
}

void OrvelWidget::Update() {
    if (Canvas()) {
        ApplyStyle();
        if (_isLayoutDirty) Layout(_zoneAssignedByParent);
        if (_isChildLayoutDirty) LayoutChilds();
        if (_isLayerDirty) Refresh(); // masks depend on the layer
    }
    _willUpdate = false;
}

void OrvelWidget::SetLayoutDirty() {
    Trace("OrvelWidget::SetLayoutDirty ");
    _isLayoutDirty = true;
    WaitAndUpdate();
}

void OrvelWidget::SetChildLayoutDirty() {
    Trace("OrvelWidget::SetChildLayoutDirty ");
    _isChildLayoutDirty = true;
    WaitAndUpdate();
}

void OrvelWidget::SetStyleDirty() {
    _isStyleDirty = true;
    WaitAndUpdate();
}

bool OrvelWidget::IsPlaced() const {
    return !_isLayoutDirty && (!_parent || (!_parent->_isChildLayoutDirty && _parent->IsPlaced()));
}

void OrvelWidget::Trace(const char* step) const {
    if (_debugTrace) LogInformation(step + Object().Name());
}

// ---- Sizes and placement

static bool SameValue(const SizeRef& a, const SizeRef& b) {
    return a->IsFixed() == b->IsFixed() && a->Value() == b->Value();
}

OrvelWidget& OrvelWidget::SetSize(SizeRef size) {
    if (size->Value() == 0) {
        if (_parent) _parent->SetChildLayoutDirty();
        LogWarning("Refusing to set a value of 0f for a OrvelWidget size");
        return *this;
    }
    if (Canvas()) size->SetRatio(ReferenceRatio());
    if (_parent && !SameValue(size, _size)) _parent->SetChildLayoutDirty();
    _size = std::move(size);
    return *this;
}

// Spacings with equal values need no new layout, even if they consist of different OrvelSize objects.
static bool SameValues(const OrvelSpacingInfo& a, const OrvelSpacingInfo& b) {
    return a.IsDefault() == b.IsDefault() && SameValue(a.Top(), b.Top()) && SameValue(a.Bottom(), b.Bottom()) &&
           SameValue(a.Left(), b.Left()) && SameValue(a.Right(), b.Right());
}

OrvelWidget& OrvelWidget::SetPadding(OrvelSpacingInfo padding) {
    if (padding == _padding) return *this;
    if (Canvas()) padding.SetRatio(ReferenceRatio());
    bool same = SameValues(padding, _padding);
    _padding = std::move(padding);
    if (!same) SetChildLayoutDirty();
    return *this;
}

OrvelWidget& OrvelWidget::SetMargin(OrvelSpacingInfo margin) {
    if (margin == _margin) return *this;
    if (Canvas()) margin.SetRatio(ReferenceRatio());
    bool same = SameValues(margin, _margin);
    _margin = std::move(margin);
    if (!same) SetLayoutDirty();
    return *this;
}

OrvelWidget& OrvelWidget::SetAlignment(OrvelAlign alignment) {
    if (alignment != _alignment) {
        _alignment = alignment;
        SetLayoutDirty(); // the next layout aligns square widgets, icons and texts
        SetChildLayoutDirty();
    }
    return *this;
}

OrvelWidget& OrvelWidget::SetConstraint(OrvelConstraint constraint) {
    _constraint = constraint;
    return *this;
}

// ---- Layout

void OrvelWidget::Layout(Rect zone) {
    Trace("OrvelWidget::Layout ");
    _zoneAssignedByParent = zone;
    ApplyStyle();
    LayoutImpl(zone);
    if (_zone.Width != _cachedWidth || _zone.Height != _cachedHeight) {
        _cachedWidth = _zone.Width;
        _cachedHeight = _zone.Height;
        _isChildLayoutDirty = true;
        LayoutBackground();
    }
    RefreshVisibility();
    UpdateVisualState();
    Align();
    LayoutChilds();
    _isLayoutDirty = false;
}

void OrvelWidget::LayoutImpl(Rect zone) {
    Trace("OrvelWidget::LayoutImpl ");
    if (_constraint == OrvelConstraint::Square) {
        Vec2 side = _alignment == OrvelAlign::None ? Vec2{-1, -1} : SideOf(_alignment);
        float freed = zone.Height - zone.Width;
        if (freed > 0) {
            zone.Height = zone.Width;
            zone.Y += freed * (side.Y + 1) / 2;
        } else {
            zone.Width = zone.Height;
            zone.X -= freed * (side.X + 1) / 2;
        }
    }
    OrvelInsets margin = (_margin.IsDefault() ? _marginStyle : _margin).Lengths(zone.Width, zone.Height);
    _zone = {zone.X + margin.Left, zone.Y + margin.Bottom, zone.Width - margin.Left - margin.Right,
             zone.Height - margin.Top - margin.Bottom};
    Object().SetPosition({_zone.Center(), _zOffset});
}

void OrvelWidget::LayoutChilds() {
    if (!_isChildLayoutDirty) return Trace("UpdateChildsLayout() => _isChildLayoutDirty == false ");
    Trace("OrvelWidget::UpdateChildsLayout ");
    ApplyStyle(); // sets the style's padding
    ComputeChildZone();
    LayoutChildsImpl();
    _isChildLayoutDirty = false;
}

void OrvelWidget::ComputeChildZone() {
    float w = _zone.Width, h = _zone.Height;
    OrvelInsets padding = (_padding.IsDefault() ? _paddingStyle : _padding).Lengths(w, h);
    _childsZone = {padding.Left - w / 2, padding.Bottom - h / 2, w - padding.Left - padding.Right,
                   h - padding.Top - padding.Bottom};
}

void OrvelWidget::LayoutChildsImpl() {
    for (size_t i = 0; i < _childs.size(); ++i) _childs[i]->Layout(_childsZone);
}

// ---- Look

OrvelWidget& OrvelWidget::SetStyle(StyleRef style) {
    const StyleRef& current = _currentStyle ? _currentStyle : OrvelSettings::DefaultStyle();
    if (style == current) return *this;
    _currentStyle = std::move(style);
    SetStyleDirty();
    return *this;
}

const StyleRef& OrvelWidget::GetOrvelStyle() {
    if (!_currentStyle) _currentStyle = OrvelSettings::DefaultStyle();
    if (class OrvelCanvas* canvas = Canvas();
        canvas && canvas->DefaultStyle && _currentStyle == OrvelSettings::DefaultStyle())
        _currentStyle = canvas->DefaultStyle;
    return _currentStyle;
}

void OrvelWidget::ApplyStyle() {
    if (!_isStyleDirty || !Canvas()) return;
    ApplyStyleImpl();
    ApplyLayer();
    ApplyMask();
}

void OrvelWidget::ApplyStyleImpl() {
    _isStyleDirty = false;
    auto data = GetStyleData();
    if (!data) return LogWarning("Trying to apply null OrvelWidgetStyle");
    if (data == _currentStyleData) return;
    _currentStyleData = data;
    SetStylePadding(data->Padding);
    SetStyleMargin(data->Margin);
    SetStyleAlignment(data->Alignment);
    SetStyleBackgroundMargin(data->BackgroundMargin);
    SetBackground(data->BackgroundRendererDescriptor);
}

void OrvelWidget::SetStylePadding(const OrvelSpacingInfo& padding) {
    if (padding == _paddingStyle) return;
    if (Canvas() && !padding.IsDefault()) padding.SetRatio(ReferenceRatio());
    bool same = SameValues(padding, _paddingStyle);
    _paddingStyle = padding;
    if (!same) SetChildLayoutDirty();
}

void OrvelWidget::SetStyleMargin(const OrvelSpacingInfo& margin) {
    _marginStyle = margin;
    if (Canvas() && !margin.IsDefault()) margin.SetRatio(ReferenceRatio());
}

void OrvelWidget::SetStyleBackgroundMargin(const OrvelSpacingInfo& margin) {
    _backgroundMargin = margin;
    if (Canvas() && !margin.IsDefault()) margin.SetRatio(ReferenceRatio());
}

// A style sets the alignment only if the widget has none yet. Later styles don't change it.
OrvelWidget& OrvelWidget::SetStyleAlignment(OrvelAlign alignment) {
    _styleAlignment = alignment;
    if (_alignment == OrvelAlign::None && alignment != OrvelAlign::None) {
        _alignment = alignment;
        SetChildLayoutDirty();
    }
    return *this;
}

OrvelWidget& OrvelWidget::SetBackground(DescriptorRef descriptor) {
    class OrvelCanvas* canvas = Canvas();
    if (!descriptor) {
        // Clear only a background that was created from a descriptor, not one that was set as a renderer.
        if (_backgroundDescriptor) ClearBackground();
    } else if (!_backgroundDescriptor || _backgroundDescriptor->GetId() != descriptor->GetId()) {
        if (!canvas) return *this; // once there is a canvas, the style is applied again
        SetBackground(&descriptor->CreateRendererInstance(canvas->MaterialCache()));
    } else if (!(_backgroundDescriptor->Color == descriptor->Color)) {
        if (OrvelRenderer* background = GetBackground()) background->SetColor(descriptor->Color);
    }
    _backgroundDescriptor = std::move(descriptor);
    return *this;
}

OrvelWidget& OrvelWidget::SetBackground(OrvelRenderer* background) {
    if (background == GetBackground()) return *this;
    ClearBackground();
    if (!background) return *this;
    _background = background;
    AttachVisual(*background, 0.01f);
    LayoutBackground();
    return *this;
}

void OrvelWidget::ClearBackground() {
    if (OrvelRenderer* background = GetBackground()) background->Object().Destroy();
    _background = nullptr;
    _backgroundDescriptor = nullptr;
}

void OrvelWidget::LayoutBackground() {
    OrvelRenderer* background = GetBackground();
    if (!background) return;
    float w = _zone.Width, h = _zone.Height;
    OrvelInsets margin = _backgroundMargin.Lengths(w, h);
    background->SetRect({(margin.Left - margin.Right) / 2, (margin.Bottom - margin.Top) / 2,
                         w - margin.Left - margin.Right, h - margin.Top - margin.Bottom});
}

Bounds OrvelWidget::GetBounds() const { return BoundsBelow(Object()); }

int OrvelWidget::GetMaskId() {
    return _parent && _parent->Object().Layer() == Object().Layer() ? _parent->GetMaskId() : 0;
}

void OrvelWidget::ApplyMask() {
    if (_visuals.empty() || !Canvas()) return;
    int id = GetMaskId();
    for (auto& visual : _visuals)
        if (visual.Live()) visual->SetMaskId(Canvas()->MaterialCache(), id);
}

OrvelWidget& OrvelWidget::SetLayer(int layer) {
    _layer = layer;
    _isLayerDirty = true;
    WaitAndUpdate();
    return *this;
}

void OrvelWidget::ApplyLayer() {
    if (_layer)
        Object().SetLayerBelow(*_layer);
    else if (_parent)
        Object().SetLayer(_parent->Object().Layer());
    for (auto& visual : _visuals)
        if (visual.Live()) visual->Object().SetLayerBelow(Object().Layer());
}

void OrvelWidget::Refresh() {
    _isLayerDirty = false;
    ApplyLayer();
    ApplyMask();
    for (size_t i = 0; i < _childs.size(); ++i) _childs[i]->Refresh();
}

// ---- State

OrvelWidget& OrvelWidget::SetPressed(bool pressed) {
    if (pressed == _stateFlag.IsPressed()) return *this;
    _stateFlag.SetPressed(pressed);
    SetStyleDirty();
    OnWidgetStateChanged(WidgetStateType::Pressed, pressed);
    return *this;
}

OrvelWidget& OrvelWidget::SetSelected(bool selected) {
    if (selected == _stateFlag.IsSelected()) return *this;
    _stateFlag.SetSelected(selected);
    SetStyleDirty();
    OnWidgetStateChanged(WidgetStateType::Selected, selected);
    return *this;
}

OrvelWidget& OrvelWidget::SetInteractable(bool interactable) {
    if (interactable == _stateFlag.IsInteractable()) return *this;
    _stateFlag.SetInteractable(interactable);
    SetStyleDirty();
    OnWidgetStateChanged(WidgetStateType::Interactable, interactable);
    return *this;
}

void OrvelWidget::SetInteractableRecursive(bool interactable) {
    SetInteractable(interactable);
    for (size_t i = 0; i < _childs.size(); ++i) _childs[i]->SetInteractableRecursive(interactable);
}

bool OrvelWidget::IsPressed() const { return _stateFlag.IsPressed() || (_parent && _parent->IsPressed()); }
bool OrvelWidget::IsSelected() const { return _stateFlag.IsSelected() || (_parent && _parent->IsSelected()); }
bool OrvelWidget::IsInteractable() const {
    return _stateFlag.IsInteractable() && (!_parent || _parent->IsInteractable());
}

// ---- Visibility

OrvelWidget& OrvelWidget::SetVisible(bool visible) {
    if (visible != _isVisible) {
        _isVisible = visible;
        SetVisibilityDirty();
    }
    return *this;
}

void OrvelWidget::SetVisibilityDirty() {
    _isVisibilityDirty = true;
    SetLayoutDirty();
}

void OrvelWidget::RefreshVisibility() {
    if (!_isVisibilityDirty) return;
    PushVisibility(!_parent || _parent->IsVisible());
}

void OrvelWidget::ApplyVisibility(bool visible) {
    for (auto& visual : _visuals)
        if (visual.Live()) visual->SetVisible(visible);
}

void OrvelWidget::PushVisibility(bool parentVisible) {
    _isParentVisible = parentVisible;
    _isVisibilityDirty = false;
    ApplyVisibility(IsVisible());
    for (size_t i = 0; i < _childs.size(); ++i) _childs[i]->PushVisibility(IsVisible());
}

// ---- Input

bool OrvelWidget::HandleFinger(const FingerRef& finger) {
    if (!finger || _childs.empty() || !TouchIsInZone(finger->Touch)) return false;
    bool contained = false;
    for (OrvelWidget* child : std::vector(_childs)) { // a click may change the list
        if (child->IsDestroyed() || child->_parent != this || !child->IsVisible() ||
            !child->TouchIsInZone(finger->Touch))
            continue;
        contained = true;
        if (child->HandleFinger(finger)) return true;
    }
    // The second tap of a double tap must not take the focus from a text field that the first one has just selected.
    if (!contained && Canvas() && !OrvelClicks::Of(Scene()).IsRepeated(finger->Touch)) Canvas()->SetWidgetFocus(this);
    return false;
}

bool OrvelWidget::HandleScroll(const FingerRef& finger) {
    if (!finger || _childs.empty() || !TouchIsInZone(finger->Touch)) return false;
    for (OrvelWidget* child : std::vector(_childs))
        if (!child->IsDestroyed() && child->IsVisible() && child->TouchIsInZone(finger->Touch) &&
            child->HandleScroll(finger))
            return true;
    return false;
}

void OrvelWidget::CancelFinger() {
    for (OrvelWidget* child : std::vector(_childs)) child->CancelFinger();
}

void OrvelWidget::RegisterInputRecursive() {
    RegisterInput();
    for (OrvelWidget* child : std::vector(_childs)) child->RegisterInputRecursive();
}

void OrvelWidget::UnregisterInputRecursive() {
    UnregisterInput();
    for (OrvelWidget* child : std::vector(_childs)) child->UnregisterInputRecursive();
}

bool OrvelWidget::ScreenPositionIsInZone(Vec2 position) const {
    return PositionInZone(PositionInWorldSpace(position).XY());
}

Bounds OrvelWidget::WorldZone() const {
    Vec2 middle = Object().WorldPosition().XY(), half = Vec2{_zone.Width, _zone.Height} / 2;
    return {middle - half, middle + half};
}

bool OrvelWidget::PositionInZone(Vec2 world) const {
    Vec2 fromCenter = world - Object().WorldPosition().XY();
    return std::abs(fromCenter.X) < _zone.Width / 2 && std::abs(fromCenter.Y) < _zone.Height / 2;
}

Vec3 OrvelWidget::PositionInWorldSpace(Vec2 screenPosition) const {
    class OrvelCanvas* canvas = Canvas();
    return canvas ? canvas->Camera().Camera().ScreenToWorld(screenPosition) : Vec3{};
}

Vec2 OrvelWidget::GetScreenPosition() const {
    class OrvelCanvas* canvas = Canvas();
    return canvas ? canvas->Camera().Camera().WorldToScreen(Object().WorldPosition()) : Vec2{};
}

}
