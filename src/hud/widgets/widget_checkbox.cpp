#include "hud/widgets/widget_checkbox.h"

#include "hud/widgets/menu_styles.h"
#include "ui/orvel_layout.h"

namespace tidewake {

WidgetCheckbox& WidgetCheckbox::Create(std::string labelText) {
    auto& box = OrvelUtil::Create<WidgetCheckbox>(OrvelSettings::ButtonStyle());
    auto& icons = OrvelSpacer::Create();
    icons.Add(OrvelIcon::Create("Icons/iconCheckboxFalsePrefab"));
    box._checkedIcon = &icons.Add(OrvelIcon::Create("Icons/iconCheckboxTruePrefab"));
    box._checkedIcon->SetVisible(false);
    auto& label = OrvelLabel::Create(MenuStyles::SmallLabel(), std::move(labelText));
    box.Add(Row(icons, label));
    label.SetSize(Fluid(4));
    box.AddCallback([&box] { box.Toggle(); }).SetPadding(Fixed(0.5f));
    return box;
}

void WidgetCheckbox::SetChecked(bool isChecked) {
    _isChecked = isChecked;
    _checkedIcon->SetVisible(isChecked);
    ToggleEvent.Raise(isChecked);
}

}
