// A list that is moved by a finger, coasts, and springs back at its ends. It clips nothing: put it into a viewport.
#pragma once

#include "engine/motion/tween.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_settings.h"
#include "ui/orvel_slice9_renderer.h"

namespace tidewake {

enum class OrvelScrollerScrollBehavior : uint8_t { First, Middle, Last }; // where a child shall come to lie

class OrvelScroller : public OrvelWidget {
public:
    // onScreenCount: how many Fluid entries of weight 1 fill the visible length
    static OrvelScroller& Create(OrvelDirection scrollDirection, float onScreenCount);
    static OrvelScroller& Create(StyleRef style, OrvelDirection scrollDirection, float onScreenCount);
    OrvelScroller& Setup(StyleRef style, OrvelDirection scrollDirection, float onScreenCount);

    // Waits until there is something to scroll; a new request replaces an older one.
    void ScrollTo(OrvelWidget& child, OrvelScrollerScrollBehavior behavior) { ScrollToOverTime(child, behavior, 0); }
    void ScrollToOverTime(OrvelWidget& child, OrvelScrollerScrollBehavior behavior, float duration);
    float ScrollRatio() const; // 0 at the start, 1 at the end
    void ScrollToRatio(float ratio, float duration);
    void SetIndicatorVisible(bool visible);
    // Few entries lie at its end. It stays there whatever is added, unless the player reads something further up.
    void FillFromEnd() { _isFilledFromEnd = true; }
    bool UseSpring() const { return _settings.Spring > 0; }
    void SetScrollingEnabled(bool enabled) { _isScrollingEnabled = enabled; }
    Event<> OnScrollerClicked; // a touch that no entry took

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
    OrvelWidget* FindRead() const;
    Task FollowCR();
    void MoveBy(Vec2 pixels);
    void MoveClamped(Vec2 movement);
    void MoveTo(Vec2 position);
    void Coast(); // one frame of what it does when nobody moves it
    void ServeRequest();
    void RefreshIndicator();
    float Scrolled() const { return _vertical ? _pivot->Position().Y : -_pivot->Position().X; } // 0 to Range
    float Range() const { return _vertical ? _scrollerHeight : _scrollerWidth; }

    SceneObject* _pivot = nullptr; // carries the children; scrolling moves it alone
    bool _vertical = true;
    float _onScreenCount = 1;
    float _scrollerWidth = 0, _scrollerHeight = 0; // the range along the list, the content across it
    OrvelScrollerSettings _settings = OrvelSettings::DefaultScrollerSettings;

    Weak<OrvelWidget> _scrollFocus; // a child that shall come into view
    OrvelScrollerScrollBehavior _scrollFocusBehavior = OrvelScrollerScrollBehavior::First;
    float _scrollFocusDuration = 0;

    Weak<OrvelSlice9Renderer> _indicator;
    bool _isIndicatorVisible = true, _isScrollingEnabled = true, _isFilledFromEnd = false;
    FingerRef _finger;
    TaskHandle _following;
    Vec2 _speed;             // world units a second that it coasts with
    bool _isRunning = false; // too fast for a finger to meet an entry
    Tween _scrolling;
};

}
