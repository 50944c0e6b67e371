#pragma once

#include "ui/orvel_button.h"
#include "ui/orvel_layout.h"

namespace tidewake {

// A row of buttons above an area that shows the panel of the selected button.
class OrvelTabber : public OrvelWidget {
public:
    struct Tab {
        OrvelButton* TabButton = nullptr;
        OrvelWidget* Panel = nullptr; // may be null
        void Change(bool selected) const;
    };

    static OrvelTabber& Create(StyleRef style, SizeRef buttonSize);
    OrvelTabber& Setup(StyleRef style, SizeRef buttonSize);

    void AddTab(const std::string& tabID, OrvelButton& button, OrvelWidget* panel); // the first tab is selected
    void SelectTab(const std::string& tabID);
    bool HasTab(const std::string& tabID) const { return _tabs.count(tabID); }
    const Tab* GetTabByID(const std::string& tabID) const;

private:
    OrvelLayout* _buttonsLayout = nullptr;
    OrvelSpacer* _panelParent = nullptr;
    std::string _currentTabID;
    std::unordered_map<std::string, Tab> _tabs;
};

}
