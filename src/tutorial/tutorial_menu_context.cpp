#include "tutorial/tutorial_menu_context.h"

#include "app/session/client_context.h"
#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "app/shell/system_context.h"
#include "common/enum_util.h"
#include "common/localization.h"
#include "hud/menu/game_menu_context.h"
#include "tutorial/player_tutorial_manager.h"
#include "tutorial/tutorial_menu_controller.h"
#include "ui/orvel_button.h"

namespace tidewake {

namespace {

bool HasButtonAt(OrvelWidget& widget, const FakeTouch& touch) {
    return widget.IsVisible() && widget.TouchIsInZone(touch) &&
           (dynamic_cast<OrvelButton*>(&widget) ||
            std::ranges::any_of(widget.GetChilds(), [&](OrvelWidget* child) { return HasButtonAt(*child, touch); }));
}

}

TutorialMenuContext& TutorialMenuContext::Setup(GameMenuContext& gameMenuContext, SystemContext& system) {
    _gameMenuContext = &gameMenuContext;
    SetupContext(system);
    gameMenuContext.Game().Player().TutorialManager().Events().TutorialStatesChangedEvent.Join(
        *this, &TutorialMenuContext::UpdateControllers);
    // A new screen covers what the tutorial points at, so hide the tutorial.
    gameMenuContext.Canvas().Events.ViewPushedEvent.Join(*this, [this](OrvelView&) {
        if (TutorialMenuController* shown = std::exchange(_currentController, nullptr)) shown->HideView();
    });
    // While the HUD's menu is open, the tutorial is invisible and takes no input.
    gameMenuContext.Events.HudMenuVisibilityChangedEvent.Join(*this, [this](bool visible) {
        bool isSeen = !visible && Canvas().Peek();
        Canvas().Camera().SetOn(isSeen);
        Canvas().Input()->SetEnabled(isSeen);
    });
    gameMenuContext.Game().InputHandler().RegisterTouchListener(*this);
    return *this;
}

void TutorialMenuContext::OnDestroy() { _gameMenuContext->Game().InputHandler().UnregisterTouchListener(*this); }

bool TutorialMenuContext::HandleFinger(const FingerRef& finger) {
    OrvelView* lesson = Canvas().Peek();
    return lesson && Canvas().Input()->IsEnabled() && HasButtonAt(*lesson, finger->Touch);
}

OrvelCanvas& TutorialMenuContext::CreateOrvelCanvas(SystemContext& system) {
    return CreateLayer(*this, &system, system.Input(), OrvelSettings::UILayer::Tutorial,
                       OrvelSettings::UIDepth::Tutorial, OrvelSettings::UIInputPriority::Default, system.CameraRect());
}

std::string TutorialMenuContext::ScreenClass(const OrvelView& view) const {
    for (auto& [id, controller] : _tutorialControllers)
        if (controller && controller == _currentController)
            return "Game.Tutorial.Tutorial" + std::string(EnumUtil::Name(id)) + "View";
    return MenuContext::ScreenClass(view);
}

bool TutorialMenuContext::IsCompleted(TutorialID id) const {
    return _gameMenuContext->Game().Player().TutorialManager().IsCompleted(id);
}

void TutorialMenuContext::UpdateControllers() {
    for (TutorialID id : EnumUtil::Values<TutorialID>()) {
        auto known = _tutorialControllers.find(id);
        if (id == TutorialID::None || IsCompleted(id)) {
            if (known == _tutorialControllers.end()) continue;
            HideTutorial(id);
            if (known->second) known->second->Object().Destroy();
            _tutorialControllers.erase(known);
        } else if (known == _tutorialControllers.end()) {
            TutorialMenuController* controller = CreateFishingTutorial(id, *this);
            if (!controller) controller = CreateMenuTutorial(id, *this);
            if (controller) _tutorialControllers[id] = &controller->Setup(id, *this);
        }
    }
}

void TutorialMenuContext::OnTutorialReady(TutorialID id) {
    if (IsCompleted(id))
        return LogWarning("Don't try to show a completed tutorial: " + std::string(EnumUtil::Name(id)));
    auto ready = _tutorialControllers.find(id);
    if (ready == _tutorialControllers.end() || !ready->second || ready->second == _currentController) return;
    if (_currentController) _currentController->HideView();
    _currentController = ready->second;
    _currentController->ShowTutorial();
}

bool TutorialMenuContext::IsTutorialActive(TutorialID id) const {
    auto found = _tutorialControllers.find(id);
    return _currentController && found != _tutorialControllers.end() && found->second == _currentController;
}

void TutorialMenuContext::HideTutorial(TutorialID id) {
    if (IsTutorialActive(id)) std::exchange(_currentController, nullptr)->HideView();
}

// Removes the tutorial at once, without waiting for the server's confirmation, so that it isn't shown again.
void TutorialMenuContext::CompleteTutorial(TutorialID id) {
    auto done = _tutorialControllers.find(id);
    if (done == _tutorialControllers.end() || !done->second) return;
    _gameMenuContext->Game().ClientContext().SendTutorialCompleted(id);
    HideTutorial(id);
    std::exchange(done->second, nullptr)->Object().Destroy();
    // The player has now learned to fish. The remaining tutorials are shown only when they are needed.
    if (id == TutorialID::ReelInReminder)
        _gameMenuContext->Game().Player().TutorialManager().Events().LastTutorialCompletedEvent.Raise();
}

bool TutorialMenuContext::AllowCast() const {
    return IsCompleted(TutorialID::MoveBoat) && (!_currentController || _currentController->Allows().Cast);
}
bool TutorialMenuContext::AllowReeling() const { return !_currentController || _currentController->Allows().Reel; }
bool TutorialMenuContext::AllowBoatMove() const { return !_currentController || _currentController->Allows().Move; }

std::string TutorialMenuContext::ColorizeText(const std::string& key) const {
    std::string text = _gameMenuContext->Game().Localization().GetString(key);
    for (auto [tag, colour] : {std::pair{"<b>", "<color=#FFFF00>"}, {"</b>", "</color>"}})
        for (size_t at; (at = text.find(tag)) != text.npos;) text.replace(at, std::string_view(tag).size(), colour);
    return text;
}

}
