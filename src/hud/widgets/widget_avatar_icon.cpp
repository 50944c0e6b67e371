#include "hud/widgets/widget_avatar_icon.h"

#include "backend/user.h"
#include "fishing/fisher/fisher_controller.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_prefab.h"
#include "ui/orvel_settings.h"

namespace tidewake {

// Creates a whole fisher with this gear, and then keeps only the head, with a happy face.
static OrvelPrefab& CreateHead(const LoadoutConfigs& gear) {
    SceneObject& holder = Scene::Current().Root().NewChild("FisherHead");
    FisherController& rig = FisherController::Create(nullptr, holder, gear);
    SceneObject& head = rig.HeadAnchor();
    head.SetParent(holder);
    head.SetPosition({});
    head.SetRotation(0);
    rig.Object().Destroy();
    std::vector<SceneObject*> faces;
    head.ForEachBelow<Renderer>([&](Renderer& drawn) {
        const std::string& name = drawn.Object().Name();
        bool isFace = (name.starts_with("eyes") && name.size() > 4) || (name.starts_with("mouth") && name.size() > 5);
        if (isFace && !name.ends_with("Happy")) faces.push_back(&drawn.Object());
    });
    for (SceneObject* face : faces) face->Destroy();
    for (const char* part : {"eyesHappy", "mouthHappy"})
        if (SceneObject* friendly = head.FindBelow(part)) friendly->SetActive(true);
    head.SetPosition(-BoundsWithin(head).Center());
    return OrvelPrefab::Create(holder);
}

WidgetAvatarIcon& WidgetAvatarIcon::Create(const GearDatabase& gearDB, const User& user) {
    return Create(gearDB, UserExtension::GetFisherHashedId(user), UserExtension::GetHatHashedId(user),
                  UserExtension::GetFrameHashedId(user));
}

WidgetAvatarIcon& WidgetAvatarIcon::Create(const GearDatabase& gearDB, uint16_t fisherHashedId, uint16_t hatHashedId,
                                           uint16_t avatarFrameHashedId) {
    auto& widget = OrvelUtil::Create<WidgetAvatarIcon>(OrvelSettings::DefaultStyle());
    widget.SetConstraint(OrvelConstraint::Square);
    widget._gearDB = &gearDB;
    widget.UpdateAvatar(fisherHashedId, hatHashedId, avatarFrameHashedId);
    return widget;
}

void WidgetAvatarIcon::UpdateAvatar(uint16_t fisherHashedId, uint16_t hatHashedId, uint16_t frameHashedId) {
    auto known = [this](uint16_t id, GoodsType type) {
        const GearConfig* config = _gearDB->GetConfigByHashedId(id);
        return config && config->Type == type ? config : _gearDB->GetDefaultConfig(type);
    };
    Clear();
    if (const GearConfig* frame = known(frameHashedId, GoodsType::AvatarFrame))
        Add(OrvelIcon::Create(frame->GetMenuPrefabPath())).SetMargin(Fixed(-0.35f));
    LoadoutConfigs gear;
    gear[GoodsType::Fisher] = known(fisherHashedId, GoodsType::Fisher);
    gear[GoodsType::Hat] = _gearDB->GetConfigByHashedId(hatHashedId);
    Add(CreateHead(gear)).SetMargin(Fluid(0.03f));
}

}
