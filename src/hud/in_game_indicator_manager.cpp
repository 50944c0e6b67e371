#include "hud/in_game_indicator_manager.h"

#include "app/session/entities/entity_manager.h"
#include "app/session/game_camera_controller.h"
#include "app/session/game_context.h"
#include "app/session/inline_sprites.h"
#include "common/text_format.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/hook/hook_entity.h"
#include "fishing/world/sea_order.h"
#include "gamedata/game_parameters.h"
#include "hud/game_hud_view.h"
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
    constexpr float BAR = 2.2f;  // space above the fish for its hit point bar and the heart that swells next to it
    constexpr float LINE = 0.9f; // distance between two texts
    auto show = [this](const Entity& at, float y, std::string text) -> InGameIndicator& {
        Vec3 position = at.Object().WorldPosition();
        position.Y = y;
        position.Z = std::min(position.Z, SeaOrder::Fish); // in front of boats and of the darkness around the fight
        return NewChild<InGameIndicator>(*this).Setup(_context->Game().GameCamera(), position, std::move(text));
    };
    if (auto* bite = message.As<EMFishHooked>(); bite && bite->Fish->IsMaster()) {
        bool hasBonus = bite->ScaleBonus > 0;
        float bar = bite->Fish->DrawnMiddle().Y + bite->Fish->DrawnHeight() / 2 + BAR;
        // The numbers stay between the hit point bar and the boats. Only for a fish right below the boats, they rise
        // into the sky instead, if it is in view.
        constexpr float BOATS = -0.8f, SKY = 4, ROOM = 1; // world units
        float highest = hasBonus ? BOATS - LINE : BOATS;
        bool isInSky = bar > highest && _context->Game().GameCamera().MaxY() > SKY + LINE + ROOM;
        float y = (isInSky ? SKY : std::min(bar + InGameIndicator::RISE, highest)) - InGameIndicator::RISE;
        auto showNumber = [&](const Entity& at, float above, std::string text) {
            InGameIndicator& number = show(at, y + above, std::move(text));
            if (!isInSky) number.KeepAbove(*bite->Fish, BAR + above);
        };
        if (hasBonus)
            showNumber(*bite->Fish, LINE,
                       FormatText("<size=75%>+{0}%</size>", {RoundToWhole(double(bite->ScaleBonus * 100))}));
        if (bite->Damage > 0 && _context->Game().GameParameters().GameModeConfig.AttackAndHP)
            showNumber(*bite->Hook, 0, FormatText("<size=75%>-{0}{1}</size>", {bite->Damage, InlineSprites::HP}));
    } else if (auto* caught = message.As<EMFishCollected>(); caught && caught->Boat->IsMaster()) {
        const FishCatch& fish = caught->Catch;
        if (_context->FishCaughtMenu().CanShowFishCaughtMenu(fish.Fish)) return; // the catch screen shows the coins
        std::string plus;
        if (fish.SellPlus > 0) plus = FormatText("\n<size=80%><color=yellow>+{0}%</color></size>", {fish.SellPlus});
        float y = std::min(caught->Fish->Object().WorldPosition().Y, HighestText() - InGameIndicator::RISE);
        show(*caught->Fish, y, FormatText("+{0}{1}{2}", {InlineSprites::Coin, fish.GetTotalCoins(), plus}));
    }
}

// Returns the highest position in the world at which the panel of the activity doesn't hide a text.
float InGameIndicatorManager::HighestText() const {
    constexpr float HALF_TEXT = 0.8f;
    const OrvelWidget& panel = *_context->HudView().ActivityPivot;
    Vec3 edge = panel.Object().WorldPosition() - Vec3{0, panel.ZoneHeight() / 2, 0};
    Vec2 onScreen = _context->Canvas().Camera().Camera().WorldToScreen(edge);
    return _context->Game().GameCamera().Camera().ScreenToWorld(onScreen).Y - HALF_TEXT;
}

}
