// One tutorial. It waits until the player needs it, and shows what to do. It is completed as soon as the player has
// done that, usually even if the tutorial was never shown.
#pragma once

#include "tutorial/tutorial_menu_context.h"

namespace tidewake {

class GameContext;

class TutorialMenuController : public Component {
public:
    struct Gates { // what the player may do while the tutorial is shown
        bool Cast = false, Reel = false, Move = false;
    };

    TutorialMenuController& Setup(TutorialID id, TutorialMenuContext& layer);
    virtual Gates Allows() const { return {}; }
    virtual void ShowTutorial() = 0;
    virtual void HideView(); // also cancels a view that is about to be shown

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
    // After a short wait, shows the view that create returns. If create returns null, hides the tutorial.
    void ShowLater(std::function<OrvelView*()> create);

private:
    Task ShowCR(std::function<OrvelView*()> create);

    TutorialID _id = TutorialID::None;
    TutorialMenuContext* _layer = nullptr;
    TaskHandle _showView;
    Weak<OrvelView> _view;
};

// These functions create the tutorial with this id. Each returns null for the ids that it doesn't handle.
TutorialMenuController* CreateFishingTutorial(TutorialID id, const Component& owner);
TutorialMenuController* CreateMenuTutorial(TutorialID id, const Component& owner);

}
