// Rows and columns, which all screens are built from.
#pragma once

#include "ui/orvel_spacer.h"
#include "ui/orvel_util.h"

namespace tidewake {

enum class OrvelDirection : uint8_t { Vertical, Horizontal };

// A row or a column. A child with a Fixed size gets exactly that length, and a square child the length of the layout's
// shorter side. The other children share the rest in proportion to their Fluid weights.
class OrvelLayout : public OrvelWidget {
public:
    static OrvelLayout& Create(OrvelDirection flow);
    static OrvelLayout& Create(StyleRef style, OrvelDirection flow);
    void SetFlow(OrvelDirection flow) { _flow = flow; }

    bool _activeLayoutWarning = true; // off for screens that overflow on purpose

protected:
    void LayoutChildsImpl() override;

private:
    OrvelDirection _flow = OrvelDirection::Vertical;
};

// These functions build a whole screen in one expression, nested like its widgets. Keep stores a widget in a variable
// and returns it:
//     Add(Column(Keep(_title, OrvelLabel::Create("txt_title")), Row(no, yes).SetSize(Fixed(3))));
template<std::derived_from<OrvelWidget>... Widgets> OrvelLayout& Column(Widgets&... children) {
    auto& layout = OrvelLayout::Create(OrvelDirection::Vertical);
    (layout.Add(children), ...);
    return layout;
}
template<std::derived_from<OrvelWidget>... Widgets> OrvelLayout& Row(Widgets&... children) {
    auto& layout = OrvelLayout::Create(OrvelDirection::Horizontal);
    (layout.Add(children), ...);
    return layout;
}
template<class Place, class T> T& Keep(Place& place, T& widget) {
    place = &widget;
    return widget;
}

}
