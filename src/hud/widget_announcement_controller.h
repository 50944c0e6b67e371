// Short banners over the sea, one at a time. They announce the stage that the player has entered, power-ups and
// activities, special fish that have appeared, and a better fisher score.
#pragma once

#include "ui/orvel_pivot.h"

#include <deque>

namespace tidewake {

class EntityMessage;
class GameMenuContext;
class OrvelLayout;
struct ActivityData;
struct GameStageConfig;

class WidgetAnnouncementController : public OrvelPivot {
public:
    static WidgetAnnouncementController& Create(GameMenuContext& context);

    // Play shows the widget and returns a task. The next banner is shown when this task has ended.
    struct Banner {
        OrvelWidget* Widget = nullptr;
        float Height = 12; // layout units
        std::function<Task(OrvelWidget&)> Play;
    };
    void Announce(Banner banner);

protected:
    void OnLateUpdate() override;

private:
    Task ShowCR();
    Task FadeCR(OrvelWidget& banner, float seconds = 5, std::function<bool()> isOver = [] { return false; });
    Task PowerUpCR(OrvelWidget& banner);
    Task BetterScoreCR(int gain);
    Task ScoreCR(OrvelWidget& banner);
    Task SpecialFishCR();
    void OnActivity(const ActivityData& activity, const char* title);
    void OnLocationEntered(const GameStageConfig& stage);
    float FillLocation(OrvelLayout& banner, const GameStageConfig& stage);
    void OnPowerUpActivated(uint16_t hashedId, const std::string& player);
    void OnSpecialFish(uint16_t hashedId);
    void OnEntityMessage(const EntityMessage& message);

    GameMenuContext* _gameMenuContext = nullptr;
    std::deque<Banner> _widgets;                                // the first banner is on the screen, the rest wait
    std::vector<std::pair<uint16_t, int>> _specialFishAppeared; // species and count, until they are announced
};

}
