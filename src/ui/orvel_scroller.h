// A list that the player scrolls with a finger. It coasts, and springs back at its ends. It doesn't clip its content,
// so put it into an OrvelViewport.
#pragma once

#include "engine/motion/tween.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_settings.h"
#include "ui/orvel_slice9_renderer.h"

namespace tidewake {

// Position of the child after scrolling. InView is like Middle, but doesn't scroll if the child is already in view.
enum class OrvelScrollerScrollBehavior : uint8_t { First, Middle, Last, InView };

class OrvelScroller : public OrvelWidget {
public:
    // onScreenCount: how many Fluid entries of weight 1 fill the visible length
    static OrvelScroller& Create(OrvelDirection scrollDirection, float onScreenCount);
    static OrvelScroller& Create(StyleRef style, OrvelDirection scrollDirection, float onScreenCount);
    OrvelScroller& Setup(StyleRef style, OrvelDirection scrollDirection, float onScreenCount);

    // ScrollTo and ScrollToOverTime only store a request, because the list can't scroll before it has been laid out. A
    // new request replaces an older one.
    void ScrollTo(OrvelWidget& child, OrvelScrollerScrollBehavior behavior) { ScrollToOverTime(child, behavior, 0); }
    void ScrollToOverTime(OrvelWidget& child, OrvelScrollerScrollBehavior behavior, float duration);
    float ScrollRatio() const; // 0 at the start, 1 at the end
    void ScrollToRatio(float ratio, float duration);
    void SetIndicatorVisible(bool visible);
    // Aligns the entries to the list's end if they don't fill it. When entries are added, the list keeps showing its
    // end, unless the player is reading something further up.
    void FillFromEnd() { _isFilledFromEnd = true; }
    bool UseSpring() const { return _settings.Spring > 0; }
    void SetScrollingEnabled(bool enabled) { _isScrollingEnabled = enabled; }
    Event<> OnScrollerClicked; // a touch that no entry has handled

    bool HandleFinger(const FingerRef& finger) override;
    bool HandleScroll(const FingerRef& finger) override;

protected:
    void AddChild(OrvelWidget& child) override;
    void InsertChild(int index, OrvelWidget& child) override;
    void LayoutChildsImpl() override;
    void OnUpdate() override;

private:
    static constexpr float INDICATOR_WIDTH = 0.4f; // world units; also the content's inset on both sides

    float PlaceChilds(Rect content, float visible, float sum);
    OrvelWidget* FindEntryBeingRead() const;
    Task FollowCR();
    void MoveBy(Vec2 pixels);
    void MoveClamped(Vec2 movement);
    void MoveTo(Vec2 position);
    void Coast(); // moves the list for one frame without a finger
    void ServeRequest();
    void RefreshIndicator();
    // How far the list has scrolled: from 0 to Range(), or outside this range while it is pulled past an end.
    float Scrolled() const { return _vertical ? _pivot->Position().Y : -_pivot->Position().X; }
    float Range() const { return _vertical ? _scrollerHeight : _scrollerWidth; }

    SceneObject* _pivot = nullptr; // carries the children; scrolling moves only this object
    bool _vertical = true;
    float _onScreenCount = 1;
    // Along the list's direction: how far the list can scroll. Across it: the size of the content.
    float _scrollerWidth = 0, _scrollerHeight = 0;
    OrvelScrollerSettings _settings = OrvelSettings::DefaultScrollerSettings;

    Weak<OrvelWidget> _scrollFocus; // child to scroll to, or null
    OrvelScrollerScrollBehavior _scrollFocusBehavior = OrvelScrollerScrollBehavior::First;
    float _scrollFocusDuration = 0;

    Weak<OrvelSlice9Renderer> _indicator;
    bool _isIndicatorVisible = true, _isScrollingEnabled = true, _isFilledFromEnd = false;
    FingerRef _finger;
    TaskHandle _following;
    Vec2 _speed;             // for coasting; world units per second
    bool _isRunning = false; // if true, a touch stops the list instead of clicking an entry
    Tween _scrolling;
};

}
