#include "fishing/effects/game_vibration_manager.h"

#include "app/session/entities/entity_manager.h"
#include "app/session/game_context.h"
#include "app/shell/user_context.h"
#include "common/vibration_manager.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/hook/hook_entity.h"
#include "gamedata/fish_database.h"

namespace tidewake {

GameVibrationManager& GameVibrationManager::Setup(GameContext& gameContext, EntityEvents& entityEvents) {
    _gameContext = &gameContext;
    _vibrationManager = &NewChild<VibrationManager>(*this);
    entityEvents.EntityMessageEvent.Join(*this, &GameVibrationManager::OnEntityMessage);
    return *this;
}

void GameVibrationManager::OnEntityMessage(const EntityMessage& message) {
    auto* hooked = message.As<EMFishHooked>();
    if (!hooked || !hooked->Hook->IsMaster()) return;
    if (UserContext* user = _gameContext->UserContext(); !user || !user->OptionsManager().Vibration()) return;
    if (hooked->CriticalHit) return _vibrationManager->TriggerHeavyImpact();
    Rating rating = hooked->Fish->Rating();
    Rarity rarity = hooked->Fish->Config().Rarity;
    if (rating == Rating::S || rarity == Rarity::Legendary)
        _vibrationManager->TriggerHeavyImpact();
    else if (rating == Rating::D || rarity == Rarity::Common)
        _vibrationManager->TriggerLightImpact();
    else
        _vibrationManager->TriggerMediumImpact();
}

}
