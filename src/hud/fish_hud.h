// The bars of a fish: its remaining hit points above it if it is hurt, and the tension of this player's fishing line
// below it.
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
    void SetLine(HookEntity* hook); // shows the tension of this hook's line; null hides the meter
    Rect ViewRect() override;

protected:
    static constexpr int LATE_ORDER = 2;
    void OnLateUpdate() override;
    void OnDestroy() override;

private:
    void FollowHeight();

    GameCameraController* _camera = nullptr;
    Weak<FishEntity> _fish;
    Weak<HookEntity> _hook;
    float _height = 0;      // of the fish, in world units
    double _largeUntil = 0; // the game time at which the bar of a lost fish becomes small
    WidgetTensionMeter* _meter = nullptr;
    WidgetFishStatus* _status = nullptr; // null in game modes without hit points
};

class FishHudController : public Component {
public:
    FishHudController& Setup(GameMenuContext& menuContext);
    FishHudView* GetHudView(const FishEntity& fish) const; // null if the fish has none yet

private:
    void OnEntityMessage(const EntityMessage& message);
    void OnEntitySpawned(Entity& entity);
    FishHudView& ShowHud(FishEntity& fish);

    GameMenuContext* _menuContext = nullptr;
    std::map<uint32_t, Weak<FishHudView>> _huds; // by the fish's id
};

}
