#include "app/session/player_occupation_manager.h"

#include "accounts_services/ads/rewarded_ad_manager.h"
#include "app/session/client_context.h"
#include "app/session/entities/entity_manager.h"
#include "app/session/game_context.h"
#include "app/shell/system_context.h"
#include "common/enum_util.h"
#include "common/text_format.h"
#include "fishing/boat/boat_entity.h"
#include "hud/chat/widget_chat_game_overlay.h"
#include "hud/game_hud_view.h"
#include "hud/menu/game_menu_context.h"

namespace tidewake {

PlayerOccupationManager& PlayerOccupationManager::Setup(GameContext& gameContext) {
    _gameContext = &gameContext;
    auto fishes = [this] { UpdatePlayerOccupation(PlayerOccupation::Fishing); };
    gameContext.GameMenuContext().HudView().ChatWindow->ChatVisibilityChangedEvent.Join(*this, [this](bool isVisible) {
        UpdatePlayerOccupation(isVisible ? PlayerOccupation::Chat : PlayerOccupation::Fishing);
    });
    RewardedAdEvents& ads = gameContext.System().RewardedAdManager().Events();
    ads.AdPreOpeningEvent.Join(*this,
                               [this](const std::string&) { UpdatePlayerOccupation(PlayerOccupation::WatchingAd); });
    ads.AdClosedEvent.Join(*this, [fishes](const std::string&) { fishes(); });
    for (auto* failed : {&ads.AdFailedToShowEvent, &ads.AdFailedToLoadEvent})
        failed->Join(*this, [fishes](const std::string&, const std::string&) { fishes(); });
    gameContext.EntityManager().Events().EntityMessageEvent.Join(*this, &PlayerOccupationManager::OnEntityMessage);
    return *this;
}

void PlayerOccupationManager::UpdatePlayerOccupation(PlayerOccupation occupation) {
    if (std::exchange(_currentOccupation, occupation) != occupation)
        _gameContext->ClientContext().SendPlayerOccupationSync(occupation);
}

void PlayerOccupationManager::OnEntityMessage(const EntityMessage& message) {
    auto* cast = message.As<EMHookCasted>();
    if (!cast || !cast->Boat->IsMaster()) return;
    if (_currentOccupation == PlayerOccupation::Chat || _currentOccupation == PlayerOccupation::WatchingAd)
        LogWarning(FormatText("{0} wasn't reset properly", {EnumUtil::Name(_currentOccupation)}));
    UpdatePlayerOccupation(PlayerOccupation::Fishing);
}

}
