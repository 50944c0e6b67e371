#include "hud/fish_hud.h"

#include "app/session/entities/entity_manager.h"
#include "app/session/game_camera_controller.h"
#include "app/session/game_context.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/hook/fishing_line_controller.h"
#include "fishing/hook/hook_entity.h"
#include "gamedata/game_parameters.h"
#include "hud/hud_order.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/widget_tension_meter.h"

namespace tidewake {

namespace {
constexpr float METER_WIDTH = 7.5f, METER_HEIGHT = 1.1f, STATUS_WIDTH = 5; // layout units
constexpr float METER_REACH = 3.9f; // from the middle of the tension meter to the edge of its rim, in layout units
constexpr float PANEL = 12.6f;      // height of the HUD's panels at the top of the screen, in layout units
constexpr float OTHERS = 0.65f;     // scale of the hit point bar for fish that are not on this player's line
constexpr double LOST = 2; // seconds for which the bar of a lost fish stays large, so that the player can read it
}

FishHudView& FishHudView::Create(OrvelCanvas& canvas, GameCameraController& camera, FishEntity& fish,
                                 bool hasHitPoints) {
    auto& view = OrvelView::Create<FishHudView>(canvas);
    view.DisableNotchPadding();
    view._camera = &camera;
    view._fish = fish;
    auto& status = OrvelLayout::Create(OrvelDirection::Horizontal);
    if (hasHitPoints) {
        view._status = &WidgetFishStatus::Create(fish.HP(), fish.MaxHP());
        view._status->SetSize(Fixed(STATUS_WIDTH));
        status.Add(OrvelSpacer::Create());
        status.Add(*view._status);
        status.Add(OrvelSpacer::Create());
    }
    view._meter = &WidgetTensionMeter::Create(METER_WIDTH);
    view.Add(Column(status, OrvelSpacer::Create(), *view._meter));
    status.SetSize(Fixed(METER_HEIGHT));
    view._meter->SetSize(Fixed(METER_HEIGHT));
    view._meter->HideMeter();
    canvas.AddOverlay(view);
    return view;
}

void FishHudView::SetLine(HookEntity* hook) {
    if (_hook.Get() && !hook) _largeUntil = Scene().Time().Game + LOST;
    _hook = hook;
    hook ? _meter->ShowMeter() : _meter->HideMeter();
}

// The view is taller than the fish, to leave some space between the fish and the bars above and below it.
Rect FishHudView::ViewRect() {
    if (!_fish.Live() || !Canvas()) return {};
    float share = Canvas()->Camera().HalfScreenHeight / _camera->HalfHeight();
    float width = METER_WIDTH * share, height = (_height + 2 * METER_HEIGHT) * share;
    return {-width / 2, -height / 2, width, height};
}

// Keeps the bars close to the fish while it turns.
void FishHudView::FollowHeight() {
    constexpr float VISIBLE = 0.05f; // the least change that the player can see, in world units
    float height = _fish->DrawnHeight();
    if (std::abs(height - _height) < VISIBLE) return;
    _height = height;
    Layout(ViewRect());
}

void FishHudView::OnLateUpdate() {
    if (!_fish.Live()) return Destroy();
    if (_status) _status->SetHP(_fish->HP(), _fish->MaxHP(), true);
    if (IsVisible()) FollowHeight(); // before the view is moved, because Layout resets its position
    Vec2 pixel = _camera->Camera().WorldToScreen(_fish->DrawnMiddle());
    Vec3 at = Canvas()->Camera().Camera().ScreenToWorld(pixel);
    // Keep the bars of this player's fish on the screen and below the panels. Otherwise, the bars could leave the
    // screen at the floor and at the ends of the sea, and cover the panels if the screen isn't high.
    if (_hook.Live()) {
        const OrvelCamera& screen = Canvas()->Camera();
        float edge = screen.HalfScreenWidth - METER_REACH * screen.ReferenceRatio;
        at.X = std::clamp(at.X, screen.Middle() - edge, screen.Middle() + edge);
        float half = ZoneHeight() / 2, top = screen.HalfScreenHeight - PANEL * screen.ReferenceRatio - half;
        at.Y = std::min(std::max(at.Y, half - screen.HalfScreenHeight), top);
    }
    bool isLarge = _hook.Live() || Scene().Time().Game < _largeUntil;
    Object().SetWorldPosition({at.X, at.Y, isLarge ? HudOrder::OwnFish : _fish->GetRelativeZOffset()});

    FishingLineController* line = _hook.Live() ? _hook->LineController() : nullptr;
    if (line)
        _meter->UpdateMeter(line->TensionValue01());
    else if (_hook.Get())
        SetLine(nullptr);
    if (_status) _status->Object().SetScale(isLarge ? 1 : OTHERS);
    SetVisible(_fish->IsVisible() && _fish->IsHurt());
}

void FishHudView::OnDestroy() {
    if (Canvas()) Canvas()->RemoveOverlay(*this);
    OrvelView::OnDestroy();
}

FishHudController& FishHudController::Setup(GameMenuContext& menuContext) {
    _menuContext = &menuContext;
    EntityEvents& events = menuContext.Game().EntityManager().Events();
    events.EntityMessageEvent.Join(*this, &FishHudController::OnEntityMessage);
    events.EntitySpawnedEvent.Join(*this, &FishHudController::OnEntitySpawned);
    return *this;
}

FishHudView* FishHudController::GetHudView(const FishEntity& fish) const {
    auto found = _huds.find(fish.Id());
    return found == _huds.end() ? nullptr : found->second.Live();
}

void FishHudController::OnEntitySpawned(Entity& entity) {
    auto* fish = dynamic_cast<FishEntity*>(&entity);
    if (fish && fish->IsHurt()) ShowHud(*fish);
}

// Creates the fish's HUD when it is first needed, because most fish are never hooked.
FishHudView& FishHudController::ShowHud(FishEntity& fish) {
    if (FishHudView* shown = GetHudView(fish)) return *shown;
    std::erase_if(_huds, [](auto& hud) { return !hud.second.Live(); });
    GameContext& game = _menuContext->Game();
    FishHudView& view = FishHudView::Create(_menuContext->Canvas(), game.GameCamera(), fish,
                                            game.GameParameters().GameModeConfig.AttackAndHP);
    _huds[fish.Id()] = view;
    return view;
}

void FishHudController::OnEntityMessage(const EntityMessage& message) {
    FishEntity* lost = nullptr;
    if (auto* hooked = message.As<EMFishHooked>()) {
        FishHudView& hud = ShowHud(*hooked->Fish);
        if (hooked->Hook->IsMaster() && hooked->Hook->IsCasted()) hud.SetLine(hooked->Hook);
    } else if (auto* broken = message.As<EMLineBreak>()) {
        lost = broken->Boat->IsMaster() ? broken->Fish : nullptr;
    } else if (auto* puppeted = message.As<EMFishPuppeted>()) {
        lost = puppeted->Fish;
    }
    if (FishHudView* hud = lost ? GetHudView(*lost) : nullptr) hud->SetLine(nullptr);
}

}
