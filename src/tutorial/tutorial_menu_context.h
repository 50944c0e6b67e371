// Teaches the game as it is played: one lesson at a time, over the menus, each when its moment has come. What a lesson
// forbids meanwhile, the boat asks here.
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

    void OnTutorialReady(TutorialID id);  // it wants to be shown, in place of any other
    void CompleteTutorial(TutorialID id); // the server keeps it
    void HideTutorial(TutorialID id);     // without completing it
    bool IsTutorialActive(TutorialID id) const;
    bool IsCompleted(TutorialID id) const;

    bool AllowCast() const override;
    bool AllowReeling() const override;
    bool AllowBoatMove() const override;
    bool AllowFishRevealing() const override { return IsCompleted(TutorialID::ReelIn); }

    std::string ColorizeText(const std::string& key) const; // with its important words in yellow
    GameMenuContext& Menus() const { return *_gameMenuContext; }

    // A lesson lets touches through to the game and its menus, but not where it has a button of its own.
    int GetTouchListenerPriority() override { return 12; } // before them
    bool HandleFinger(const FingerRef& finger) override;
    bool HandleScroll(const FingerRef&) override { return false; }

protected:
    void OnDestroy() override;
    OrvelCanvas& CreateOrvelCanvas(SystemContext& system) override;
    std::string ScreenClass(const OrvelView& view) const override; // by its lesson: many share one class

private:
    void UpdateControllers();

    GameMenuContext* _gameMenuContext = nullptr;
    TutorialMenuController* _currentController = nullptr;
    std::map<TutorialID, TutorialMenuController*> _tutorialControllers; // none for those that are done
};

}
