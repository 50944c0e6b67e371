#include "hud/in_game_indicator_manager.h"

#include "app/session/entities/entity_manager.h"
#include "app/session/game_context.h"
#include "app/session/inline_sprites.h"
#include "common/text_format.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/hook/hook_entity.h"
#include "fishing/world/sea_order.h"
#include "gamedata/game_parameters.h"
#include "hud/in_game_indicator.h"
#include "hud/menu/game_menu_context.h"
#include "rewards_inventory/catch/fish_caught_menu_controller.h"

namespace tidewake {

InGameIndicatorManager& InGameIndicatorManager::Setup(GameMenuContext& context) {
    _context = &context;
    context.Game().EntityManager().Events().EntityMessageEvent.Join(*this, &InGameIndicatorManager::OnEntityMessage);
    return *this;
}

void InGameIndicatorManager::OnEntityMessage(const EntityMessage& message) {
    auto show = [this](const Entity& at, std::string text, float above = 0) {
        Vec3 position = at.Object().WorldPosition() + Vec3{0, above, 0};
        position.Z = SeaOrder::SurfaceBefore - 1; // in front of everything in the sea
        NewChild<InGameIndicator>(*this).Setup(_context->Game().GameCamera(), position, std::move(text));
    };
    if (auto* bite = message.As<EMFishHooked>(); bite && bite->Fish->IsMaster()) {
        // The damage starts at the fish's upper edge and rises past the hit point bar, which would otherwise cover it.
        // With a bonus, the damage starts one line higher, so that the numbers don't cover each other.
        constexpr float LINE = 1.2f; // world units
        float above = bite->Fish->DrawnHeight() / 2 + (bite->ScaleBonus > 0 ? LINE : 0);
        if (bite->ScaleBonus > 0)
            show(*bite->Fish, FormatText("+{0}%", {RoundToWhole(double(bite->ScaleBonus * 100))}));
        if (bite->Damage > 0 && _context->Game().GameParameters().GameModeConfig.AttackAndHP)
            show(*bite->Hook, FormatText("-{0}{1}", {bite->Damage, InlineSprites::HP}), above);
    } else if (auto* caught = message.As<EMFishCollected>(); caught && caught->Boat->IsMaster()) {
        const FishCatch& fish = caught->Catch;
        if (_context->FishCaughtMenu().CanShowFishCaughtMenu(fish.Fish)) return; // the catch screen shows the coins
        std::string plus;
        if (fish.SellPlus > 0) plus = FormatText("\n<size=80%><color=yellow>+{0}%</color></size>", {fish.SellPlus});
        show(*caught->Fish, FormatText("+{0}{1}{2}", {InlineSprites::Coin, fish.GetTotalCoins(), plus}));
    }
}

}
