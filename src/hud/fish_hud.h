// What hangs over the fish in the sea: the tension of the own line, and what a hurt fish has left.
#pragma once

#include "ui/orvel_view.h"

#include <map>

namespace tidewake {

class EntityMessage;
class Entity;
class FishEntity;
class GameCameraController;
class GameMenuContext;
class HookEntity;
class WidgetFishStatus;
class WidgetTensionMeter;

class FishHudView : public OrvelView {
public:
    static FishHudView& Create(OrvelCanvas& canvas, GameCameraController& camera, FishEntity& fish, bool hasHitPoints);
    void SetLine(HookEntity* hook); // whose line it pulls; none hides the meter
    Rect ViewRect() override;

protected:
    static constexpr int LATE_ORDER = 2;
    void OnLateUpdate() override;
    void OnDestroy() override;

private:
    GameCameraController* _camera = nullptr;
    Weak<FishEntity> _fish;
    Weak<HookEntity> _hook;
    WidgetTensionMeter* _meter = nullptr;
    WidgetFishStatus* _status = nullptr; // none where fish have no hit points
};

class FishHudController : public Component {
public:
    FishHudController& Setup(GameMenuContext& menuContext);
    FishHudView* GetHudView(const FishEntity& fish) const; // none while there is nothing to show

private:
    void OnEntityMessage(const EntityMessage& message);
    void OnEntitySpawned(Entity& entity);
    FishHudView& ShowHud(FishEntity& fish);

    GameMenuContext* _menuContext = nullptr;
    std::map<uint32_t, Weak<FishHudView>> _huds; // by fish
};

}
