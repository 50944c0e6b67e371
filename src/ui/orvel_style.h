// How a widget looks in each of its states.
#pragma once

#include "ui/orvel_renderer.h"
#include "ui/orvel_size.h"

namespace tidewake {

enum class OrvelAlign : uint8_t { None, Center, Left, Right, Bottom, Top, TopLeft, TopRight, BottomLeft, BottomRight };

class OrvelWidgetState {
public:
    OrvelWidgetState() = default;
    OrvelWidgetState(bool isPressed, bool isSelected, bool isInteractable)
        : _isPressed(isPressed)
        , _isSelected(isSelected)
        , _isInteractable(isInteractable) {}

    bool IsPressed() const { return _isPressed; }
    bool IsSelected() const { return _isSelected; }
    bool IsInteractable() const { return _isInteractable; }
    void SetPressed(bool pressed) { _isPressed = pressed; }
    void SetSelected(bool selected) { _isSelected = selected; }
    void SetInteractable(bool interactable) { _isInteractable = interactable; }

private:
    bool _isPressed = false, _isSelected = false, _isInteractable = true;
};

struct OrvelGradient {
    Color TopLeft, TopRight, BottomLeft, BottomRight;
    bool operator==(const OrvelGradient&) const = default;
};

class OrvelStyle;
using StyleRef = std::shared_ptr<const OrvelStyle>;
using DescriptorRef = std::shared_ptr<const OrvelRendererDescriptor>;

// The look of a widget in one state. Each kind of widget reads only the fields that it needs.
struct OrvelStyleData {
    // Every widget
    DescriptorRef BackgroundRendererDescriptor;
    OrvelSpacingInfo BackgroundMargin, Padding, Margin;
    OrvelAlign Alignment = OrvelAlign::None;
    // Buttons
    DescriptorRef ButtonBackgroundRendererDescriptor, PressedBackgroundRendererDescriptor,
        DisabledBackgroundRendererDescriptor;
    StyleRef ButtonLabelStyle;
    // Labels
    std::string FontName;
    std::optional<Color> FontColor;
    std::optional<OrvelGradient> FontGradient;
    std::optional<Vec3> Offset;
    float CharacterSpacing = 0, LineSpacing = 0;
    // Text fields
    DescriptorRef TextFieldBackgroundRendererDescriptor, CursorRendererDescriptor;
    StyleRef TextFieldLabelStyle;
    // Meters. The two paddings say how much smaller the fill is than the base.
    DescriptorRef BaseRendererDescriptor, FillRendererDescriptor, FullFillRendererDescriptor;
    Vec2 MeterFillPadding, MeterFullFillPadding;
    // Sliders
    DescriptorRef IndicatorRendererDescriptor, IndicatorIconRendererDescriptor;
    OrvelSpacingInfo IndicatorPadding;
    float SliderThicknessPadding = 0;
    // Icons
    std::optional<class Color> Color;
};

// A style changes only what differs from the style that it is based on. Many widgets can share a style, because it
// stores nothing about them. Widgets compare styles by address, so create each style only once.
class OrvelStyle {
public:
    using Change = void(OrvelStyleData& data, const OrvelWidgetState& state);

    OrvelStyle(StyleRef base, std::function<Change> change) : _base(std::move(base)), _change(std::move(change)) {}
    static StyleRef On(StyleRef base, std::function<Change> change) {
        return std::make_shared<OrvelStyle>(std::move(base), std::move(change));
    }

    // Returns a new record on every call, so the widget may change it.
    std::shared_ptr<OrvelStyleData> GetStyleData(const OrvelWidgetState& state) const;

private:
    StyleRef _base;
    std::function<Change> _change;
};

}
