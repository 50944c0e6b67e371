#include "fishing/fisher/fisher_controller.h"

#include "common/drawing_facts.h"
#include "common/enum_util.h"
#include "engine/physics/joint.h"
#include "engine/render/sprite_renderer.h"
#include "engine/resources.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/fisher/fisher_rig.h"

namespace tidewake {

namespace {

constexpr const char* PLAINEST_ROD = "Rods/Game/Rod1";

// The pictures of "Fishers/Game/FisherPennyPrefab" are in the folder "Fishers/Game/FisherPenny".
std::string FolderOf(const GearConfig& gear) {
    std::string path = gear.GetPrefabPath();
    return path.substr(0, path.size() - std::string_view("Prefab").size());
}

const Picture* FindGear(const GearConfig& gear) {
    const Picture* picture = Resources::FindPicture(gear.GetPrefabPath());
    if (!picture) LogWarning("Could not find gear with path " + gear.GetPrefabPath());
    return picture;
}

}

FisherController& FisherController::Create(BoatEntity* boat, SceneObject& anchor, const LoadoutConfigs& gear) {
    SceneObject& rig = FisherRig::Create(anchor);
    auto& controller = rig.Add<FisherController>();
    controller._boat = boat;
    controller._animator = &rig.Add<Animator>().Setup(FisherRig::Clips());
    controller._head = rig.FindBelow("head");
    controller.ApplySkin(gear[GoodsType::Fisher]);
    if (const GearConfig* hat = gear[GoodsType::Hat]) {
        SpriteRenderer& sprite = controller.Part("hat");
        if (const Picture* picture = FindGear(*hat)) sprite.SetSprite(picture);
        controller.Announce(GoodsType::Hat, sprite);
    }
    if (const GearConfig* gloves = gear[GoodsType::Gloves])
        for (const char* side : {"gloveLeft", "gloveRight"}) {
            SpriteRenderer& sprite = controller.Part(side);
            if (const Picture* picture = FindGear(*gloves)) sprite.SetSprite(picture);
            controller.Announce(GoodsType::Gloves, sprite);
        }
    return controller;
}

SpriteRenderer& FisherController::Part(std::string_view name) const {
    return *Object().FindBelow(name)->Get<SpriteRenderer>();
}

void FisherController::ApplySkin(const GearConfig* fisher) {
    if (!fisher) return;
    _fisherId = fisher->Id;
    std::string folder = FolderOf(*fisher);
    if (!Resources::FindPicture(folder + "/head"))
        return LogWarning("Could not find FisherSkin with path " + fisher->GetPrefabPath());
    Object().ForEachBelow<SpriteRenderer>([&](SpriteRenderer& sprite) {
        std::string name = sprite.Object().Name();
        if (name.starts_with("glove")) name = "glove"; // one picture serves both sides
        if (name.starts_with("boot")) name = "boot";
        sprite.SetSprite(Resources::FindPicture(folder + "/" + name));
    });
}

void FisherController::SetRod(const GearConfig* rod) {
    if (_rod.Live()) _rod->Destroy();
    const Picture* picture = rod ? FindGear(*rod) : nullptr;
    if (!picture) picture = Resources::GetPicture(PLAINEST_ROD);
    SceneObject& object = Object().FindBelow("rod")->NewChild("Rod");
    _rod = object;
    auto& sprite = object.Add<SpriteRenderer>().Setup(picture);
    SceneObject& tip = object.NewChild("Tip");
    tip.SetPosition(DrawingFacts::Point(DrawingFacts::Of("rods", "tip"), {2.17f, 0.15f}));
    tip.Add<RigidBody>().Kinematic = true;
    tip.Add<DistanceJoint>().MaxOnly = true;
    _rodTip = tip;
    _bentTip = object.NewChild("BentTip");
    _bentTip->SetPosition(tip.Position());
    Announce(GoodsType::Rod, sprite);
}

void FisherController::SetReel(const GearConfig* reel) {
    if (_reel.Live()) _reel->Destroy();
    if (!_rod.Live() || !reel) return;
    SceneObject& object = _rod->NewChild("Reel");
    _reel = object;
    object.SetPosition(DrawingFacts::Point(DrawingFacts::Of("rods", "reel")));
    Announce(GoodsType::Reel, object.Add<SpriteRenderer>().Setup(FindGear(*reel)));
}

void FisherController::PullRod(float pull) {
    constexpr float MOST = -85, STIFFNESS = 420, DAMPING = 13; // the largest bend in degrees, forward and down
    if (!_rod.Live()) return;
    float step = Scene().Time().FixedStep;
    _bendSpeed += ((pull * MOST - _bend) * STIFFNESS - _bendSpeed * DAMPING) * step;
    _bend += _bendSpeed * step;
    if (pull <= 0 && std::abs(_bend) < 0.5f && std::abs(_bendSpeed) < 10) _bend = _bendSpeed = 0;
    SpriteRenderer& rod = *_rod->Get<SpriteRenderer>();
    _rod->ForEachBelow<SpriteRenderer>([&](SpriteRenderer& part) { // the rod, and the light over a glowing one
        if (part.Sprite() == rod.Sprite()) part.SetBend(_bend);
    });
    _bentTip->SetPosition(rod.Sprite()->Bent(_rodTip->Position().XY(), _bend));
}

DistanceJoint* FisherController::LineJoint() const { return _rodTip.Live() ? _rodTip->Get<DistanceJoint>() : nullptr; }

void FisherController::SetAnimationState(FisherAnimationState state) { _animator->Play(EnumUtil::Name(state)); }

void FisherController::Announce(GoodsType gearType, SpriteRenderer& sprite) {
    if (_boat.Live()) _boat->TriggerVisualReadyEvent(gearType, sprite);
}

}
