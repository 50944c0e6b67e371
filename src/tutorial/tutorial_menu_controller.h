// One lesson: it waits for its moment, shows what to do, and is done as soon as the player has done it, shown or not.
#pragma once

#include "tutorial/tutorial_menu_context.h"

namespace tidewake {

class GameContext;

class TutorialMenuController : public Component {
public:
    struct Gates { // what the player may do while it is shown
        bool Cast = false, Reel = false, Move = false;
    };

    TutorialMenuController& Setup(TutorialID id, TutorialMenuContext& layer);
    virtual Gates Allows() const { return {}; }
    virtual void ShowTutorial() = 0;
    virtual void HideView(); // also one that is about to come

protected:
    virtual void RegisterEvents() = 0;

    TutorialMenuContext& Layer() const { return *_layer; }
    GameMenuContext& Menus() const { return _layer->Menus(); }
    GameContext& Game() const;
    bool IsHudOnTop() const;
    bool IsDone(TutorialID id) const { return _layer->IsCompleted(id); }

    void Ready() { _layer->OnTutorialReady(_id); }
    void Complete() { _layer->CompleteTutorial(_id); }
    void Hide() { _layer->HideTutorial(_id); }
    void Push(OrvelView& view);
    void ShowLater(std::function<OrvelView*()> create); // in a moment; none: the moment has passed

private:
    Task ShowCR(std::function<OrvelView*()> create);

    TutorialID _id = TutorialID::None;
    TutorialMenuContext* _layer = nullptr;
    TaskHandle _showView;
    Weak<OrvelView> _view;
};

// The lesson with this number; none for those that teach nothing.
TutorialMenuController* CreateFishingTutorial(TutorialID id, const Component& owner);
TutorialMenuController* CreateMenuTutorial(TutorialID id, const Component& owner);

}
