#include "rewards_inventory/gear/widget_boat.h"

#include "engine/scene.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/fisher/fisher_controller.h"
#include "fishing/gear/kit_manager.h"
#include "ui/orvel_prefab.h"
#include "ui/orvel_spacer.h"

namespace tidewake {

OrvelWidget& WidgetBoat::Create(const KitLoadout& loadout) {
    LoadoutConfigs gear = loadout.Configs();
    if (!gear[GoodsType::Boat]) return OrvelSpacer::Create();
    SceneObject& holder = Scene::Current().Root().NewChild("BoatPreview");
    SceneObject& boat = holder.NewChild("Boat");
    BoatHull hull = BoatHull::Create(boat, *gear[GoodsType::Boat]);
    FisherController& fisher = FisherController::Create(nullptr, *hull.FisherAnchor, gear);
    fisher.SetRod(gear[GoodsType::Rod]);
    fisher.SetReel(gear[GoodsType::Reel]);
    boat.SetPosition(-BoundsWithin(holder).Center());
    return OrvelPrefab::Create(holder);
}

}
