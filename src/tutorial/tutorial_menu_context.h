// Shows tutorials during the game, one at a time, each when the player needs it. Also tells the boat what the current
// tutorial allows.
#pragma once

#include "common/input_handler.h"
#include "hud/menu/menu_context.h"
#include "model/wire_enums.h"
#include "tutorial/tutorial_gates.h"

#include <map>

namespace tidewake {

class GameMenuContext;
class TutorialMenuController;

class TutorialMenuContext : public MenuContext, public TutorialGates, public ITouchListener {
public:
    TutorialMenuContext& Setup(GameMenuContext& gameMenuContext, SystemContext& system);

    void OnTutorialReady(TutorialID id);  // shows this tutorial instead of the current one
    void CompleteTutorial(TutorialID id); // also tells the server
    void HideTutorial(TutorialID id);     // without completing it
    bool IsTutorialActive(TutorialID id) const;
    bool IsCompleted(TutorialID id) const;

    bool AllowCast() const override;
    bool AllowReeling() const override;
    bool AllowBoatMove() const override;
    bool AllowFishRevealing() const override { return IsCompleted(TutorialID::ReelIn); }

    // Returns the translated text, with the parts between <b> and </b> in yellow.
    std::string ColorizeText(const std::string& key) const;
    GameMenuContext& Menus() const { return *_gameMenuContext; }

    // Tutorials let touches through to the game and its menus, except where they have a button themselves.
    int GetTouchListenerPriority() override { return 12; } // higher than the priorities of the boat and the menus
    bool HandleFinger(const FingerRef& finger) override;
    bool HandleScroll(const FingerRef&) override { return false; }

protected:
    void OnDestroy() override;
    OrvelCanvas& CreateOrvelCanvas(SystemContext& system) override;
    // Returns a name for analytics that contains the tutorial's id, because several tutorials share a view class.
    std::string ScreenClass(const OrvelView& view) const override;

private:
    void UpdateControllers();

    GameMenuContext* _gameMenuContext = nullptr;
    TutorialMenuController* _currentController = nullptr;
    // A controller is null from the moment its tutorial is completed until the server has confirmed that.
    std::map<TutorialID, TutorialMenuController*> _tutorialControllers;
};

}
