#include "ui/orvel_scroller.h"

#include "common/mathfx.h"
#include "engine/render/screen.h"
#include "ui/orvel_canvas.h"

namespace tidewake {

OrvelScroller& OrvelScroller::Create(OrvelDirection scrollDirection, float onScreenCount) {
    return Create(OrvelSettings::DefaultStyle(), scrollDirection, onScreenCount);
}
OrvelScroller& OrvelScroller::Create(StyleRef style, OrvelDirection scrollDirection, float onScreenCount) {
    return NewChild<OrvelScroller>(tidewake::Scene::Current().Root())
        .Setup(std::move(style), scrollDirection, onScreenCount);
}

OrvelScroller& OrvelScroller::Setup(StyleRef style, OrvelDirection scrollDirection, float onScreenCount) {
    _vertical = scrollDirection == OrvelDirection::Vertical;
    _onScreenCount = std::max(0.01f, onScreenCount);
    SetStyle(std::move(style));
    _pivot = &Object().NewChild("Pivot");
    return *this;
}

void OrvelScroller::AddChild(OrvelWidget& child) { InsertChild(int(GetChilds().size()), child); }

void OrvelScroller::InsertChild(int index, OrvelWidget& child) {
    OrvelWidget::InsertChild(index, child);
    child.Object().SetParent(*_pivot);
    child.Object().SetPosition({});
}

void OrvelScroller::LayoutChildsImpl() {
    float ratio = std::clamp(ScrollRatio(), 0.f, 1.f); // a list pulled past an end returns to that end
    float w = ZoneWidth(), h = ZoneHeight();
    Rect content{-w / 2 + INDICATOR_WIDTH, -h / 2, w - 2 * INDICATOR_WIDTH, h};
    // The player may be reading this entry, so it must not move.
    OrvelWidget* read = _isFilledFromEnd ? FindEntryBeingRead() : nullptr;
    Vec3 before = read ? read->Object().Position() : Vec3{};
    float visible = _vertical ? content.Height : content.Width, sum = PlaceChilds(content, visible, 0);
    if (_isFilledFromEnd && sum < visible) PlaceChilds(content, visible, visible - sum);
    _scrollerWidth = _vertical ? content.Width : std::max(0.f, sum - w);
    _scrollerHeight = _vertical ? std::max(0.f, sum - content.Height) : content.Height;
    RefreshIndicator();
    if (read)
        MoveTo((_pivot->Position() + before - read->Object().Position()).XY());
    else
        ScrollToRatio(_isFilledFromEnd ? 1 : ratio, 0);
    ServeRequest();
}

// Returns the entry in the middle, which the player may be reading; null if the list is within one entry of its end.
OrvelWidget* OrvelScroller::FindEntryBeingRead() const {
    if (Range() * (1 - ScrollRatio()) < (_vertical ? ZoneHeight() : ZoneWidth()) / _onScreenCount) return nullptr;
    auto place = std::ranges::find_if(GetChilds(), [this](OrvelWidget* child) {
        Vec3 at = child->Object().Position() + _pivot->Position();
        return _vertical ? at.Y <= 0 : at.X >= 0;
    });
    return place == GetChilds().end() ? nullptr : *place;
}

// Places the children one after another. "sum" is the offset of the first child. Returns the offset at which the last
// child ends.
float OrvelScroller::PlaceChilds(Rect content, float visible, float sum) {
    for (size_t i = 0; i < GetChilds().size(); ++i) {
        OrvelWidget& child = *GetChilds()[i];
        auto length = [&] {
            return child.Size()->IsFixed() ? child.Size()->Value() : visible / _onScreenCount * child.Size()->Value();
        };
        auto place = [&](float l) {
            child.Layout(_vertical ? Rect{content.X, content.Y + content.Height - sum - l, content.Width, l}
                                   : Rect{content.X + sum, content.Y, l, content.Height});
        };
        float expected = length();
        place(expected);
        if (length() != expected) place(length()); // the height of a text depends on the width it gets
        sum += length();
    }
    return sum;
}

// Returns the scroller inside this widget that the touch hits, or null. The inner scroller handles the finger instead
// of the outer scroller.
static OrvelScroller* FindNested(OrvelWidget& widget, const FakeTouch& touch) {
    for (OrvelWidget* child : widget.GetChilds()) {
        if (child->IsDestroyed() || !child->IsVisible() || !child->TouchIsInZone(touch)) continue;
        if (auto* scroller = dynamic_cast<OrvelScroller*>(child)) return scroller;
        return FindNested(*child, touch);
    }
    return nullptr;
}

bool OrvelScroller::HandleFinger(const FingerRef& finger) {
    if (Canvas()) Canvas()->SetWidgetFocus(this);
    if (OrvelScroller* nested = FindNested(*this, finger->Touch); nested && nested->HandleFinger(finger)) return false;
    if (!IsInteractable()) return false;
    // If the previous finger was lifted in this very frame, stop following it, so that the new finger can click an
    // entry.
    if (_finger && _finger->IsFinished()) _following.Stop();
    _finger = finger;
    _speed = {};
    if (!_following) Start(_following, FollowCR());
    return true;
}

Task OrvelScroller::FollowCR() {
    bool isMoving = _isRunning || _scrolling;
    _scrolling.Complete(); // an animated scroll jumps to its end
    // A finger that stops a moving list must not click the entry under it.
    if (!isMoving && !OrvelWidget::HandleFinger(_finger)) OnScrollerClicked.Raise();
    while (Canvas() && _finger && !_finger->IsFinished() && _isScrollingEnabled) {
        // While the finger rests, the speed fades at this rate per second, so that a list that is held still doesn't
        // coast when it is released.
        constexpr float HOLD = 15;
        _speed *= 1 - std::min(1.f, HOLD * Scene().Time().SeenStep);
        if (_finger->Touch.phase == TouchPhase::Moved) {
            MoveBy(_finger->Touch.deltaPosition);
            if (_finger->TravelInCM() > 0.25f) CancelFinger(); // a drag clicks nothing
        }
        co_await NextFrame();
    }
    _finger.reset();
    Coast(); // start at once, otherwise the list would stand still for a frame
}

// Gives the list just enough speed to coast as far as the wheel was turned.
bool OrvelScroller::HandleScroll(const FingerRef& finger) {
    if (OrvelWidget::HandleScroll(finger)) return true; // a list inside this list has scrolled instead
    if (!IsInteractable() || !_isScrollingEnabled || !(Range() > 0)) return false;
    float way = finger->Touch.deltaPosition.Y * Canvas()->Camera().ScreenHeight() / float(Screen::Height);
    _speed += Vec2{-way, way} * _settings.DecelerationFactor;
    return true;
}

void OrvelScroller::MoveBy(Vec2 pixels) {
    if (!Canvas()) return;
    const OrvelCamera& camera = Canvas()->Camera();
    // "screen" is the height of this client's part of the screen, in pixels.
    float length = pixels.Length(), screen = camera.Camera().PixelRect().Height;
    if (length < 0.5f || length >= screen) return;
    Vec2 way = pixels * (camera.ScreenHeight() / screen);
    MoveClamped(way);
    // Limit in screens per second. Otherwise, a swipe within a single frame would throw the list out of sight.
    constexpr float FASTEST = 6;
    _speed = way * std::min(1 / Scene().Time().SeenStep, FASTEST * screen / length);
}

void OrvelScroller::MoveClamped(Vec2 movement) {
    (_vertical ? movement.X : movement.Y) = 0;
    Vec2 at = _pivot->Position().XY() + movement * _settings.FollowFactor;
    float pull = UseSpring() ? std::min(1.f, _settings.Spring * Scene().Time().SeenStep) : 1;
    auto toward = [pull](float value, float bound) { return Lerp(value, bound, pull); };
    if (_vertical) {
        if (at.Y < 0) at.Y = toward(at.Y, 0);
        if (at.Y > _scrollerHeight) at.Y = toward(at.Y, _scrollerHeight);
    } else {
        if (at.X > 0) at.X = toward(at.X, 0);
        if (at.X < -_scrollerWidth) at.X = toward(at.X, -_scrollerWidth);
    }
    MoveTo(at);
}

void OrvelScroller::MoveTo(Vec2 position) {
    if (position == _pivot->Position().XY()) return;
    _pivot->SetPosition({position, 0});
    RefreshIndicator();
}

void OrvelScroller::Coast() {
    float step = Scene().Time().SeenStep;
    _speed *= 1 - std::min(1.f, _settings.DecelerationFactor * step);
    if (_speed.Length() < 0.006f) _speed = {};
    MoveClamped(_speed * step);
}

void OrvelScroller::OnUpdate() {
    float before = Scrolled();
    if (!_following && !_scrolling) Coast();
    // _isRunning is true while the list is far past its end, or scrolls fast and isn't just springing back. A touch
    // then stops the list instead of clicking an entry.
    constexpr float SLOW = 4, NEAR = 2; // SLOW in world units per second; NEAR in world units past the end
    float now = Scrolled(), end = std::clamp(now, 0.f, Range()), past = std::abs(now - end);
    bool comesBack = past > 0 && past < std::abs(before - end);
    bool isFast = std::abs(now - before) > SLOW * Scene().Time().SeenStep;
    _isRunning = past > NEAR || (isFast && !comesBack);
    if (_scrollFocus.Live() && _scrollFocus->IsPlaced()) ServeRequest(); // otherwise the next layout serves the request
}

float OrvelScroller::ScrollRatio() const { return Range() > 0 ? Scrolled() / Range() : 0; }

void OrvelScroller::ScrollToRatio(float ratio, float duration) {
    if (!(ratio >= 0 && ratio <= 1)) return;
    Vec2 target = _pivot->Position().XY();
    (_vertical ? target.Y : target.X) = _vertical ? _scrollerHeight * ratio : -_scrollerWidth * ratio;
    if (duration <= 0) return MoveTo(target);
    _following.Stop();
    _scrolling.Kill();
    _speed = {};
    auto move = [this, start = _pivot->Position().XY(), target](float share) {
        MoveTo(Lerp(start, target, Mathfx::Hermite(0, 1, share)));
    };
    _scrolling = Tweens::Start(*this, duration, move).Ease(Ease::Linear).RealTime();
}

void OrvelScroller::ScrollToOverTime(OrvelWidget& child, OrvelScrollerScrollBehavior behavior, float duration) {
    _scrollFocus = child;
    _scrollFocusBehavior = behavior;
    _scrollFocusDuration = duration;
}

void OrvelScroller::ServeRequest() {
    OrvelWidget* child = _scrollFocus.Live();
    if (!child || !(_scrollerWidth > 0 && _scrollerHeight > 0)) return;
    _scrollFocus = nullptr;
    if (!child->Object().IsBelow(*_pivot)) return;
    Vec3 at = _pivot->ToLocal(child->Object().WorldPosition());
    float size = _vertical ? child->ZoneHeight() : child->ZoneWidth(), visible = _vertical ? ZoneHeight() : ZoneWidth();
    // Distance from the start of the content to the end of the child
    float end = size / 2 + (_vertical ? visible / 2 - at.Y : at.X + visible / 2);
    if (_scrollFocusBehavior == OrvelScrollerScrollBehavior::InView && end - size >= Scrolled() &&
        end <= Scrolled() + visible)
        return;
    float start = _scrollFocusBehavior == OrvelScrollerScrollBehavior::First  ? end - size
                  : _scrollFocusBehavior == OrvelScrollerScrollBehavior::Last ? end - visible
                                                                              : end - size / 2 - visible / 2;
    ScrollToRatio(std::clamp(start / Range(), 0.f, 1.f), _scrollFocusDuration);
}

void OrvelScroller::SetIndicatorVisible(bool visible) {
    _isIndicatorVisible = visible;
    RefreshIndicator();
}

void OrvelScroller::RefreshIndicator() {
    if (!_vertical || !Canvas()) return;
    bool isNeeded = _isIndicatorVisible && _scrollerHeight > 0;
    if (!_indicator.Live()) {
        if (!isNeeded) return;
        _indicator = OrvelSlice9Renderer::Create(Canvas()->MaterialCache(), OrvelSettings::Slice9SliderIndicator);
        AttachVisual(*_indicator, 0, int(Object().Children().size()) - 1);
    }
    float h = ZoneHeight(), height = h * std::min(1.f, h / (h + _scrollerHeight)), m = (h - height) / 2;
    _indicator->SetSize(INDICATOR_WIDTH, isNeeded ? height : 0);
    _indicator->Object().SetPosition({ZoneWidth() / 2, Lerp(m, -m, std::clamp(ScrollRatio(), 0.f, 1.f)), -0.01f});
}

}
