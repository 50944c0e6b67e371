// A panel with its title on a darker strip above its content.
#pragma once

#include "ui/orvel_label.h"
#include "ui/orvel_layout.h"

namespace tidewake {

class WidgetTitledBox : public OrvelWidget {
public:
    static WidgetTitledBox& Create();
    OrvelSpacer* TitleLayout = nullptr;
    OrvelLabel* TitleLabel = nullptr;
    OrvelLayout* ContentLayout = nullptr; // holds the widgets added to the box, side by side

protected:
    void AddChild(OrvelWidget& child) override;
};

}
