#include "app/session/gameplay_manager.h"

#include "app/session/client_context.h"
#include "app/session/clients_manager.h"
#include "app/session/entities/entity_manager.h"
#include "app/session/entities/entity_messages.h"
#include "app/session/game_camera_controller.h"
#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "common/text_format.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/fish_book/player_fish_book.h"
#include "fishing/gear/kit_manager.h"
#include "fishing/hook/hook_entity.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "protocol/bait_messages.h"

namespace tidewake {

GameplayManager& GameplayManager::Setup(GameContext& gameContext) {
    _gameContext = &gameContext;
    EntityEvents& events = gameContext.EntityManager().Events();
    events.EntitySpawnedEvent.Join(*this, &GameplayManager::OnEntitySpawned);
    events.EntityDespawnedEvent.Join(*this, &GameplayManager::OnEntityDespawned);
    events.EntityMessageEvent.Join(*this, &GameplayManager::OnEntityMessage);
    return *this;
}

void GameplayManager::OnEntitySpawned(Entity& entity) {
    auto* boat = dynamic_cast<BoatEntity*>(&entity);
    if (!boat) return;
    if (boat->IsMaster()) {
        _playerBoat = boat;
        FollowBoat(boat);
    }
    _events.BoatAddedEvent.Raise(*boat);
    Start(SetupBoatCR(boat));
}

BoatEntity* GameplayManager::PlayerBoat() const { return _playerBoat.Live(); }

void GameplayManager::PutOnBait(uint16_t bait) {
    _gameContext->ClientContext().SendBaitEquip(bait);
    if (PlayerBoat()) PlayerBoat()->ExpectHook(bait);
}

void GameplayManager::FollowBoat(BoatEntity* boat) {
    if (!boat || boat == _boatFollowed.Live()) return;
    // A boat that has just been destroyed can still be passed to the listeners, because it is freed later.
    if (_boatFollowed) _events.BoatFollowedEvent.Raise(*_boatFollowed, false);
    _gameContext->GameCamera().SetTarget(&boat->FisherAnchor());
    _boatFollowed = boat;
    _events.BoatFollowedEvent.Raise(*boat, true);
}

Task GameplayManager::SetupBoatCR(Weak<BoatEntity> boat) {
    co_await NextFrame(); // wait, because the owner's ClientInfo may follow in the same packet
    while (boat.Live() && _gameContext->EntityManager().FindEntity(boat->Id())) {
        ClientsManager& clients = _gameContext->ClientContext().ClientsManager();
        if (clients.HasClient(boat->OwnerId())) {
            boat->AddFisher(LoadoutOf(boat->OwnerId()));
            co_return;
        }
        clients.RequestClientInfo(boat->OwnerId());
        co_await RealSeconds(0.1f);
    }
}

LoadoutConfigs GameplayManager::LoadoutOf(uint64_t clientID) const {
    if (KitLoadout* loadout = _gameContext->KitManager().GetLoadout(clientID)) return loadout->Configs();
    LoadoutConfigs plainest;
    for (GoodsType slot : GEAR_SLOTS) plainest[slot] = _gameContext->Databases().GearDB().GetDefaultConfig(slot);
    return plainest;
}

void GameplayManager::OnEntityDespawned(Entity& entity) {
    if (_boatFollowed.Get() == &entity) FollowBoat(PlayerBoat());
}

void GameplayManager::ShowPlayerBoat() {
    if (PlayerBoat()) _gameContext->GameCamera().SetTarget(&PlayerBoat()->FisherAnchor());
}

void GameplayManager::OnEntityMessage(const EntityMessage& message) {
    if (auto* casted = message.As<EMHookCasted>()) {
        if (!casted->Hook->IsMaster()) return;
        FollowBoat(PlayerBoat()); // the camera may still be following a friend's boat
        _gameContext->GameCamera().SetTarget(&casted->Hook->Object());
    } else if (auto* collected = message.As<EMHookCollected>()) {
        ShowPlayerBoat();
        Entity* hooked = collected->Hook->HookedEntity();
        _gameContext->ClientContext().SendHookCollected(collected->Hook->Id(), hooked ? hooked->Id() : 0);
    } else if (auto* caught = message.As<EMFishCollected>()) {
        if (caught->Boat->IsMaster()) _gameContext->Player().FishBook().OnFishCaught(caught->Catch.Fish);
    } else if (auto* lineBreak = message.As<EMLineBreak>()) {
        if (lineBreak->Boat->IsMaster()) ShowPlayerBoat();
    } else if (message.As<EMInputBoatMove>()) {
        if (_boatFollowed.Live() != PlayerBoat()) FollowBoat(PlayerBoat());
    }
}

void GameplayManager::OnFishHooked(const NetworkMessageFishHooked& m) {
    EntityManager& entities = _gameContext->EntityManager();
    auto* hook = entities.Find<HookEntity>(m.HookEntityID);
    if (!hook)
        return LogWarning(FormatText("OnFishHooked: hook {0} not found, ignoring hooked message", {m.HookEntityID}));
    auto* fish = entities.Find<FishEntity>(m.HookedEntityID);
    if (!fish) {
        if (hook->IsMaster())
            LogError(FormatText("OnFishHooked: fish hooked by this player, {0} not found", {m.HookedEntityID}));
        return;
    }
    // The fish bit before the server knew that the hook was back in the boat. The server will free the fish.
    if (hook->IsMaster() && hook->Boat() && !hook->Boat()->IsLineOut()) return;
    if (hook->HookedEntity() == fish)
        return LogWarning(FormatText("OnFishHooked: fish {0} already hooked", {m.HookedEntityID}));
    if (auto* old = dynamic_cast<FishEntity*>(hook->HookedEntity()); old && hook->IsMaster())
        entities.Send(EMFishFree(*hook, *old));

    bool hasHitPoints = _gameContext->GameParameters().GameModeConfig.AttackAndHP;
    int damage = hasHitPoints ? std::min(fish->HP(), m.Damage) : fish->HP();
    float stun =
        m.CriticalHit ? _gameContext->KitManager().AttributeOf(hook->OwnerId(), FishingAttribute::CritStun) : 0;
    entities.Send(EMFishHooked(*hook, *fish, damage, m.ScaleBonus, m.CriticalHit, stun));
}

void GameplayManager::OnFishCollected(const NetworkMessageFishCollected& m) {
    auto* hook = _gameContext->EntityManager().Find<HookEntity>(m.HookEntityID);
    auto* fish = _gameContext->EntityManager().Find<FishEntity>(m.FishEntityID);
    if (!hook || !fish) return;
    fish->ForceToScaleFactor(m.ScaleFactor); // first, because the catch is recorded with this size
    if (hook->Boat()) hook->Boat()->OnFishCollected(*fish, m);
}

void GameplayManager::OnFishStatusUpdate(const NetworkMessageFishStatusUpdate& message) {
    if (auto* fish = _gameContext->EntityManager().Find<FishEntity>(message.EntityID)) fish->SetHP(message.HP);
}

void GameplayManager::OnLineCast(const NetworkMessageLineCast& message) {
    auto* boat = _gameContext->EntityManager().Find<BoatEntity>(message.SenderEntityID);
    if (!boat || boat->IsMaster()) return; // this player's cast is already on the screen
    boat->ShowLineCastIndicator(message.BaitMultiplier);
    if (boat->Hook()) _gameContext->EntityManager().Send(EMHookCasted(*boat, *boat->Hook()));
}

void GameplayManager::OnSyncFisherAnimation(const NetworkMessageSyncFisherAnimation& message) {
    auto* boat = _gameContext->EntityManager().Find<BoatEntity>(message.EntityID);
    if (boat && boat->IsSlave()) boat->SetFisherAnimationState(message.State);
}

void GameplayManager::OnPowerUpActivated(const NetworkMessagePowerUpActivated& m) {
    EntityManager& entities = _gameContext->EntityManager();
    Entity* activator = entities.FindEntity(m.ActivatorEntityID);
    auto client = activator ? _gameContext->ClientContext().ClientsManager().GetClient(activator->OwnerId()) : nullptr;
    const PowerUpConfig* powerUp = _gameContext->Databases().PowerUpDB().GetConfigByHashedId(m.HashedPowerUpID);
    if (powerUp && powerUp->Type == PowerUpType::KillFishes)
        for (FishEntity* fish : entities.GetEntitiesByType<FishEntity>())
            if (fish->OwnerId() == 0 && fish->Config().Rarity < powerUp->RarityEffect)
                entities.Send(EMFishZapped(activator, *fish));
    _events.PowerUpActivatedEvent.Raise(m.HashedPowerUpID, client ? client->User->PlayerName : "");
}

void GameplayManager::OnSpecialFishAppeared(const NetworkMessageSpecialFishAppeared& message) {
    _events.SpecialFishSpawnedEvent.Raise(message.FishHashedId);
}

}
