// The root widget of a screen, popup or overlay, and the stack of views that each canvas has.
#pragma once

#include "ui/orvel_layout.h"

namespace tidewake {

class OrvelView : public OrvelWidget, public ITouchListener {
public:
    template<class T> static T& Create(class OrvelCanvas& canvas);
    OrvelView& Setup(class OrvelCanvas& canvas);

    bool HasFocus() const { return _hasFocus; }
    bool HandleFinger(const FingerRef& finger) override;
    bool HandleScroll(const FingerRef& finger) override;
    int GetTouchListenerPriority() override { return 10; }
    void RegisterInput() override;
    void UnregisterInput() override;

    virtual void Init();                  // a view without a parent lays itself out when it starts
    void Reflow() { Layout(ViewRect()); } // call it when the screen's size has changed
    virtual float HFill() { return 1; }   // share of the screen's width that a view without a parent fills
    virtual float VFill() { return 1; }   // share of the height
    virtual Rect ViewRect();
    void DisableNotchPadding() { _useNotchPadding = false; }

    virtual void OnFocus();
    virtual void OnBlur();
    virtual void OnPush();
    virtual void OnPop();

protected:
    void OnStart() override { Init(); }
    void OnDestroy() override;

private:
    bool _hasFocus = true;
    bool _useNotchPadding = true;
};

class OrvelStack {
public:
    static constexpr float STACK_Z_OFFSET = 10; // how much nearer to the camera each view is than the view below it

    virtual ~OrvelStack() = default;
    int GetDepth() const { return int(_stack.size()); }
    virtual void Push(OrvelView& view);
    virtual void Pop();                  // removes and destroys the view on top
    virtual void Close(OrvelView& view); // removes and destroys any view; the focus changes only if the view had it
    OrvelView* Peek() const { return _stack.empty() ? nullptr : _stack.back(); }
    const std::vector<OrvelView*>& Views() const { return _stack; } // from the bottom up

private:
    std::vector<OrvelView*> _stack;
};

}

#include "ui/orvel_canvas.h"

namespace tidewake {

template<class T> T& OrvelView::Create(class OrvelCanvas& canvas) {
    T& view = NewChild<T>(canvas.Object());
    view.OrvelView::Setup(canvas);
    return view;
}

}
