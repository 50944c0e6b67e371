#include "fishing/hook/fishing_line_controller.h"

#include "app/session/game_context.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/gear/kit_manager.h"
#include "fishing/hook/hook_entity.h"
#include "gamedata/fish_database.h"
#include "gamedata/game_parameters.h"

namespace tidewake {

FishingLineController::FishingLineController(GameContext& gameContext, HookEntity& hook)
    : _hook(hook)
    , _tension(gameContext.GameParameters().GameStageConfig,
               gameContext.KitManager().MyAttribute(FishingAttribute::OvertensionResistance)) {}

void FishingLineController::Tick() {
    BoatEntity* boat = _hook.Boat();
    auto* fish = dynamic_cast<FishEntity*>(_hook.HookedEntity());
    if (!boat || !fish) return;
    _tension.Tick({int(fish->Config().Rarity), fish->ScaleFactor(), fish->IsFighting, fish->IsInWater()},
                  boat->IsReeling(), boat->IsFullyExtended());
}

}
