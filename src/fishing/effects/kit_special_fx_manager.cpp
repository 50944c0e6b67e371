#include "fishing/effects/kit_special_fx_manager.h"

#include "app/session/entities/entity_manager.h"
#include "app/session/game_camera_controller.h"
#include "engine/motion/tween.h"
#include "engine/render/sprite_renderer.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/effects/particle_player.h"
#include "fishing/gear/kit_manager.h"
#include "fishing/hook/hook_entity.h"
#include "gamedata/bait_database.h"

namespace tidewake {

namespace {

// Returns the name of an effect's look, which is the effect's id without the prefix "effect". The look of the chameleon
// trail depends on the rarity of the bait instead.
std::string LookOf(const Effect& effect, const BaitConfig* bait) {
    if (bait && effect.Config->ID == "effectTrailChameleon")
        return "BaitTrailFXRarity" + std::to_string(int(bait->Rarity));
    constexpr size_t PREFIX = std::string_view("effect").size();
    return effect.Config->ID.size() > PREFIX ? effect.Config->ID.substr(PREFIX) : "";
}

template<class Look> const Look& Find(const std::vector<Look>& looks, const std::string& name) {
    auto found = std::find_if(looks.begin() + 1, looks.end(), [&](const Look& look) { return look.Name == name; });
    return found == looks.end() ? looks.front() : *found;
}

// Lays a pulsing light over the gear. Doesn't tint the gear itself, because that would turn a pink hat grey.
void MakeGlow(SpriteRenderer& gear, Color color) {
    static const auto ADDS = std::make_shared<Material>("Quillfen/SpriteAdditive");
    SceneObject& object = gear.Object().NewChild("Glow");
    object.SetPosition({0, 0, -0.001f});
    auto& light = object.Add<SpriteRenderer>();
    light.SetSharedMaterial(ADDS);
    light.Setup(gear.Sprite());
    Tweens::Between(light, 1.5f, 0.f, 0.5f, [&light, color](float alpha) { light.SetTint(color.WithAlpha(alpha)); })
        .Ease(Ease::InOutSine)
        .Loop(FOREVER, Repeat::Yoyo);
}

}

KitSpecialFXManager& KitSpecialFXManager::Setup(const SpecialFXBank& bank, EntityEvents& entityEvents,
                                                KitManager& kitManager) {
    _bank = &bank;
    _kitManager = &kitManager;
    Object().SetLayer(GameLayer::Indicator); // photos leave out this layer, so that no lightning hides the catch
    _particlePlayer = &NewChild<ParticlePlayer>(*this).Setup(1);
    entityEvents.EntityMessageEvent.Join(*this, &KitSpecialFXManager::OnEntityMessage);
    entityEvents.EntitySpawnedEvent.Join(*this, &KitSpecialFXManager::OnEntitySpawned);
    return *this;
}

const Effect* KitSpecialFXManager::GetCosmeticEffect(uint64_t clientID, CosmeticKind kind) const {
    KitLoadout* loadout = _kitManager->GetLoadout(clientID);
    if (!loadout) return nullptr;
    for (const Kit* kit : loadout->Kits())
        if (const Effect* effect = kit ? kit->GetCosmeticEffect() : nullptr; effect && effect->Config->Cosmetic == kind)
            return effect->Level > 0 ? effect : nullptr;
    return nullptr;
}

void KitSpecialFXManager::OnEntitySpawned(Entity& entity) {
    if (auto* boat = dynamic_cast<BoatEntity*>(&entity))
        boat->RegisterForVisualReady(*this, [this](BoatEntity& boat, GoodsType gearType, SpriteRenderer& sprite) {
            OnVisualReady(boat, gearType, sprite);
        });
}

void KitSpecialFXManager::OnVisualReady(BoatEntity& boat, GoodsType gearType, SpriteRenderer& sprite) {
    KitLoadout* loadout = _kitManager->GetLoadout(boat.OwnerId());
    const Kit* kit = loadout ? loadout->GetKit(gearType) : nullptr;
    const Effect* effect = kit ? kit->GetCosmeticEffect() : nullptr;
    if (effect && effect->Level > 0 && effect->Config->Cosmetic == CosmeticKind::Glow)
        MakeGlow(sprite, Find(_bank->Glows, LookOf(*effect, nullptr)).Tint);
}

void KitSpecialFXManager::OnEntityMessage(const EntityMessage& message) {
    if (auto* cast = message.As<EMHookCasted>()) {
        if (const Effect* trail = GetCosmeticEffect(cast->Hook->OwnerId(), CosmeticKind::Trail))
            _particlePlayer->AttachParticleFX(Find(_bank->TrailsFX, LookOf(*trail, &cast->Hook->Bait())),
                                              cast->Hook->Target());
    } else if (auto* hooked = message.As<EMFishHooked>(); hooked && hooked->CriticalHit) {
        const Effect* hit = GetCosmeticEffect(hooked->Hook->OwnerId(), CosmeticKind::HitFX);
        Vec3 at = hooked->Hook->Position();
        const FXTemplate& look = hit ? Find(_bank->HitsFX, LookOf(*hit, nullptr)) : _bank->HitsFX.front();
        if (ParticlePrefab* effect = _particlePlayer->PlayParticleFX(look, {at.X, at.Y, at.Z + 0.5f}))
            effect->FitTo(*hooked->Fish);
    }
}

}
