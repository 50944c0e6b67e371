// The base class of everything on the screen.
//
// A widget is created without a parent, configured, and then added to one. Setters only mark what has changed. At the
// end of the frame all changes are laid out, parents first.
//
// Each parent gives each child a slot. A child that must be square cuts its slot to a square, then subtracts its
// margin; the result is its zone. The part of the zone inside the padding is for its own children. By default, widgets
// don't grow with their content.
#pragma once

#include "common/input_handler.h"
#include "engine/scene.h"
#include "ui/orvel_style.h"

namespace tidewake {

class OrvelCanvas;

enum class OrvelConstraint : uint8_t { None, Square };

class OrvelWidget : public Component {
public:
    enum class WidgetStateType : uint8_t { Pressed, Selected, Interactable };

    // The tree. Add and Insert return the child, so that the code of a screen can be nested like its widgets.
    template<class T> T& Add(T& child) {
        AddChild(child);
        return child;
    }
    template<class T> T& Insert(int index, T& child) {
        InsertChild(index, child);
        return child;
    }
    virtual OrvelWidget& Remove(OrvelWidget& child); // moves the child to the scene's root
    // Returns the old child without destroying it.
    virtual OrvelWidget& Replace(OrvelWidget& oldChild, OrvelWidget& newChild);
    virtual OrvelWidget& Clear();
    void Destroy();
    const std::vector<OrvelWidget*>& GetChilds() const { return _childs; }
    OrvelWidget* Parent() const { return _parent; }

    class OrvelCanvas* Canvas() const;
    virtual void OnParentCanvasChanged(class OrvelCanvas* canvas);
    void AdjustReferenceRatio(float ratio); // sets the world units per layout unit for the whole subtree

    // Sizes and placement
    const SizeRef& Size() const { return _size; }
    OrvelWidget& SetSize(SizeRef size);
    OrvelWidget& SetPadding(SizeRef size) { return SetPadding(OrvelSpacingInfo(std::move(size))); }
    OrvelWidget& SetPadding(SizeRef horizontal, SizeRef vertical) {
        return SetPadding(OrvelSpacingInfo(std::move(horizontal), std::move(vertical)));
    }
    OrvelWidget& SetPadding(OrvelSpacingInfo padding);
    const OrvelSpacingInfo& GetPadding() const { return _padding; }
    OrvelWidget& SetMargin(SizeRef size) { return SetMargin(OrvelSpacingInfo(std::move(size))); }
    OrvelWidget& SetMargin(SizeRef horizontal, SizeRef vertical) {
        return SetMargin(OrvelSpacingInfo(std::move(horizontal), std::move(vertical)));
    }
    OrvelWidget& SetMargin(OrvelSpacingInfo margin);
    const OrvelSpacingInfo& GetMargin() const { return _margin; }
    OrvelWidget& SetAlignment(OrvelAlign alignment);
    OrvelAlign GetAlignment() const { return _alignment; }
    OrvelWidget& SetConstraint(OrvelConstraint constraint);
    OrvelConstraint GetConstraint() const { return _constraint; }
    void SetZOffset(float z) { _zOffset = z; }
    float GetZOffset() const { return _zOffset; }

    // Layout
    void Layout(Rect zone);
    const Rect& Zone() const { return _zone; }             // in the parent's space, world units
    const Rect& ChildsZone() const { return _childsZone; } // in the widget's own space, around its centre
    float ZoneWidth() const { return _zone.Width; }
    float ZoneHeight() const { return _zone.Height; }
    Bounds WorldZone() const; // in world units, ignoring rotation and scale
    void SetLayoutDirty();
    void SetChildLayoutDirty();
    void SetStyleDirty();
    bool IsPlaced() const; // false if the next layout may still move the widget
    void ApplyStyle();     // does nothing unless the style is dirty and there is a canvas

    // Look
    OrvelWidget& SetStyle(StyleRef style);
    const StyleRef& GetOrvelStyle();
    OrvelWidget& SetBackground(DescriptorRef backgroundDescriptor);
    OrvelWidget& SetBackground(OrvelRenderer* background);
    void ClearBackground();
    OrvelRenderer* GetBackground() const { return _background.Live(); }
    const DescriptorRef& GetBackgroundDescriptor() const { return _backgroundDescriptor; }
    OrvelWidget& SetStyleAlignment(OrvelAlign alignment);
    virtual Bounds GetBounds() const; // bounds of everything that the widget draws
    virtual int GetMaskId();

    // A layer that is set here applies to the whole subtree.
    OrvelWidget& SetLayer(int layer);
    virtual void ApplyLayer();
    virtual void ApplyMask();
    virtual void Refresh(); // applies the layer and the mask to the whole subtree

    // State. A widget is also pressed or selected if its parent is, and is interactable only if its parent is.
    OrvelWidget& SetPressed(bool pressed);
    virtual OrvelWidget& SetSelected(bool selected);
    OrvelWidget& SetInteractable(bool interactable);
    void SetInteractableRecursive(bool interactable);
    bool IsPressed() const;
    bool IsSelected() const;
    virtual bool IsInteractable() const;
    OrvelWidgetState GetWidgetState() const { return {IsPressed(), IsSelected(), IsInteractable()}; }

    // A hidden widget still takes up its space.
    OrvelWidget& SetVisible(bool visible);
    void SetVisibilityDirty();
    virtual bool IsVisible() const { return _isVisible && _isParentVisible; }

    // Input
    virtual bool HandleFinger(const FingerRef& finger); // true if this widget or one below it has taken the finger
    virtual bool HandleScroll(const FingerRef& finger);
    virtual void CancelFinger();
    virtual void RegisterInput() {}
    virtual void UnregisterInput() {}
    void RegisterInputRecursive();
    void UnregisterInputRecursive();
    virtual bool TouchIsInZone(const FakeTouch& touch) const { return ScreenPositionIsInZone(touch.position); }
    virtual bool ScreenPositionIsInZone(Vec2 position) const;
    bool PositionInZone(Vec2 world) const; // ignores rotation and scale; false for a point on the edge
    Vec3 PositionInWorldSpace(Vec2 screenPosition) const;
    Vec3 TouchPositionInWorldSpace(const FakeTouch& touch) const { return PositionInWorldSpace(touch.position); }
    Vec2 GetScreenPosition() const;

    void SetDebugTrace(bool trace) { _debugTrace = trace; } // logs layout steps

    // In world units. Shifts an icon to the right if it is aligned to the left or right side, and upwards if it is
    // aligned to the top or bottom.
    float AlignmentOffset = 0;

protected:
    virtual void AddChild(OrvelWidget& child) { InsertChild(int(_childs.size()), child); }
    virtual void InsertChild(int index, OrvelWidget& child);
    void OnDestroy() override; // overrides of this and of OnEnabledChanged must call the base version
    void OnEnabledChanged(bool on) override;

    virtual void LayoutImpl(Rect zone); // places the widget; overrides must call the base version
    virtual void LayoutChildsImpl();    // gives the whole zone to each child
    virtual void LayoutBackground();
    virtual void UpdateVisualState() {} // called in every layout
    virtual void Align() {}
    void LayoutChilds();
    void ComputeChildZone();

    virtual std::shared_ptr<OrvelStyleData> GetStyleData() { return GetOrvelStyle()->GetStyleData(GetWidgetState()); }
    virtual void ApplyStyleImpl(); // overrides must call the base version first
    virtual void ApplyVisibility(bool visible);
    virtual void OnWidgetStateChanged(WidgetStateType type, bool value) {}
    void SetStylePadding(const OrvelSpacingInfo& padding);
    void SetStyleMargin(const OrvelSpacingInfo& margin);
    void SetStyleBackgroundMargin(const OrvelSpacingInfo& margin);

    // Adds a picture to the widget, at its centre and by default behind all children. From now on the picture follows
    // the widget's visibility, mask and layer.
    void AttachVisual(OrvelRenderer& visual, float z = 0, int siblingIndex = 0);
    const std::shared_ptr<OrvelStyleData>& CurrentStyleData() const { return _currentStyleData; }
    Weak<class OrvelCanvas> _canvas;

private:
    friend class OrvelUpdates;

    void WaitAndUpdate();
    void Update(); // applies all changes at the end of the frame
    void RefreshVisibility();
    void PushVisibility(bool parentVisible);
    float ReferenceRatio() const;
    void AdjustOwnRatio(float ratio);
    void Trace(const char* step) const;

    OrvelWidget* _parent = nullptr;
    std::vector<OrvelWidget*> _childs;

    StyleRef _currentStyle;
    std::shared_ptr<OrvelStyleData> _currentStyleData;
    std::vector<Weak<OrvelRenderer>> _visuals; // the widget's own pictures, including the background
    Weak<OrvelRenderer> _background;
    DescriptorRef _backgroundDescriptor;
    OrvelSpacingInfo _backgroundMargin, _padding, _paddingStyle, _margin, _marginStyle;
    SizeRef _size = OrvelSize::Fluid(1);

    Rect _zone, _childsZone, _zoneAssignedByParent;
    float _cachedWidth = 0, _cachedHeight = 0; // size of the zone in the previous layout
    float _zOffset = -0.1f;

    OrvelAlign _alignment = OrvelAlign::None, _styleAlignment = OrvelAlign::Center;
    OrvelConstraint _constraint = OrvelConstraint::None;
    OrvelWidgetState _stateFlag;
    std::optional<int> _layer;
    bool _willUpdate = false;
    bool _isLayoutDirty = false, _isChildLayoutDirty = true, _isStyleDirty = true, _isVisibilityDirty = true,
         _isLayerDirty = false;
    bool _isVisible = true, _isParentVisible = true;
    bool _debugTrace = false;
};

}
