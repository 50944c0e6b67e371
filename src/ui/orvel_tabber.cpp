#include "ui/orvel_tabber.h"

#include "engine/log.h"

namespace tidewake {

void OrvelTabber::Tab::Change(bool selected) const {
    TabButton->SetSelected(selected);
    if (Panel) Panel->SetVisible(selected);
}

OrvelTabber& OrvelTabber::Create(StyleRef style, SizeRef buttonSize) {
    auto& tabber = NewChild<OrvelTabber>(tidewake::Scene::Current().Root());
    tabber.Object().SetName("Tabber");
    return tabber.Setup(std::move(style), std::move(buttonSize));
}

static const StyleRef& BackgroundStyle() {
    static const StyleRef style =
        OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const OrvelWidgetState&) {
            data.BackgroundRendererDescriptor = Slice9(OrvelSettings::Slice9TabberBackground);
            data.BackgroundMargin = OrvelSpacingInfo(Fixed(-0.14f), Fixed(0), Fixed(-0.1f), Fixed(-0.1f));
            data.Padding = OrvelSpacingInfo(Fixed(0.25f));
        });
    return style;
}

OrvelTabber& OrvelTabber::Setup(StyleRef style, SizeRef buttonSize) {
    SetStyle(std::move(style));
    auto& column = Add(OrvelLayout::Create(OrvelDirection::Vertical));
    _buttonsLayout = &column.Add(OrvelLayout::Create(OrvelDirection::Horizontal));
    _buttonsLayout->SetPadding(
        OrvelSpacingInfo(OrvelSize::Default(), OrvelSize::Default(), Fixed(0.25f), Fixed(0.25f)));
    _buttonsLayout->SetSize(std::move(buttonSize));
    _panelParent = &column.Add(OrvelSpacer::Create(BackgroundStyle(), 1));
    return *this;
}

void OrvelTabber::AddTab(const std::string& tabID, OrvelButton& button, OrvelWidget* panel) {
    button.Object().SetName(tabID + "Button");
    if (panel) _panelParent->Add(*panel);
    _buttonsLayout->Add(button);
    _tabs[tabID] = {&button, panel};
    if (_currentTabID.empty())
        SelectTab(tabID);
    else if (panel)
        panel->SetVisible(false);
    button.AddCallback([this, tabID] { SelectTab(tabID); });
}

void OrvelTabber::SelectTab(const std::string& tabID) {
    if (tabID == _currentTabID) return;
    const Tab* next = GetTabByID(tabID);
    if (!next) return LogWarning("unknown tabID: " + tabID);
    if (const Tab* current = GetTabByID(_currentTabID)) current->Change(false);
    _currentTabID = tabID;
    next->Change(true);
}

const OrvelTabber::Tab* OrvelTabber::GetTabByID(const std::string& tabID) const {
    auto found = _tabs.find(tabID);
    return found == _tabs.end() ? nullptr : &found->second;
}

}
