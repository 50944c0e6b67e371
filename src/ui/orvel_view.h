// The root widget of a screen, a popup or an overlay, and the stack that a canvas keeps its screens on.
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

    virtual void Init();                  // a root view lays itself out when it starts
    void Reflow() { Layout(ViewRect()); } // after the screen's size changed
    virtual float HFill() { return 1; }   // fractions of the screen that a root view fills
    virtual float VFill() { return 1; }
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
    static constexpr float STACK_Z_OFFSET = 10; // each view lies this much nearer than the one below it

    virtual ~OrvelStack() = default;
    int GetDepth() const { return int(_stack.size()); }
    virtual void Push(OrvelView& view);
    virtual void Pop();                  // the view on top, which is destroyed
    virtual void Close(OrvelView& view); // wherever it lies; the focus stays if it is not on top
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
