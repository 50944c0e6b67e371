#include "hud/settings/debug_menu.h"

#include "app/session/entities/entity_manager.h"
#include "app/session/game_context.h"
#include "app/session/game_features.h"
#include "app/session/player_context.h"
#include "common/collections.h"
#include "economy/levels/player_level_manager.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/fish_book/player_fish_book.h"
#include "fishing/gear/kit_manager.h"
#include "gamedata/game_databases.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_popup.h"
#include "rewards_inventory/catch/fish_caught_menu_controller.h"
#include "rewards_inventory/level_up/level_up_menu_view.h"
#include "rewards_inventory/rewards/reward_menu_controller.h"
#include "ui/orvel_scroller.h"
#include "ui/orvel_viewport.h"

namespace tidewake {

static const StyleRef SubTitleStyle = MenuStyles::Paragraph(OrvelSettings::FontMediumParagraph);

DebugMenuView& DebugMenuView::Create(GameMenuContext& context) {
    auto& view = OrvelView::Create<DebugMenuView>(context.Canvas());
    view._context = &context;
    auto& popup = WidgetPopup::CreateClosable(view, "DEBUG", WidgetPopup::POPUP_SIZE_BIG);
    popup.AddButton("CLOSE", [&view] { view.Canvas()->Close(view); }, OrvelSettings::ButtonNegativeStyle());
    auto& list = popup.Add(OrvelViewport::Create()).Add(OrvelScroller::Create(OrvelDirection::Vertical, 1));
    auto title = [&list](const char* text) { list.Add(OrvelLabel::Create(SubTitleStyle, text)).SetSize(Fixed(3.5f)); };
    auto button = [&list](const std::string& text, std::function<void()> action) -> OrvelButton& {
        auto& made = list.Add(OrvelButton::Create(text));
        made.Label()->SetMargin(Fixed(0.5f));
        made.SetSize(Fixed(MenuConstants::ButtonHeight));
        return made.AddCallback(std::move(action));
    };

    title("Features Toggle");
    GameFeatures& features = context.Game().Features();
    auto noHud = [&features] { return std::string("No HUD (") + (features.NoHUD() ? "enabled)" : "disabled)"); };
    auto& toggle = button(noHud(), [&features] { features.SetNoHUD(!features.NoHUD()); });
    toggle.AddCallback([&toggle, noHud] { toggle.SetText(noHud()); });
    title("Chests");
    for (const ChestConfig& chest : context.Game().Databases().ChestDB().GetConfigs())
        button(chest.ID, [&context, &chest] {
            const KitLoadout* loadout = context.Game().KitManager().GetMyLoadout();
            const Kit* boat = loadout ? loadout->GetKit(GoodsType::Boat) : nullptr;
            context.Reward().ShowChestReward(chest.HashedID(), {}, boat ? boat->ID() : 0, [] {});
        });
    title("Player Level up");
    button("Non-Vip", [&view] { view.ShowLevelUp(20, false); });
    button("Non-VIP + Unlock location", [&view] { view.ShowLevelUp(30, false); });
    button("VIP", [&view] { view.ShowLevelUp(20, true); });
    title("Fish");
    button("Fish Caught", [&view] { view.ShowFishCaught(); });
    return view;
}

void DebugMenuView::ShowLevelUp(int level, bool isVIP) {
    const PlayerLevelManager& levels = _context->Game().Player().LevelManager();
    LevelUpMenuView::Show(
        *_context, level, levels.GetBaseLevelUpReward(level).value_or(GoodsInventory()),
        levels.GetVIPLevelUpReward(level).value_or(GoodsInventory()), [isVIP] { return isVIP; }, [] {});
}

// Shows the catch of a random fish in the room, as large as the player's best of its species.
void DebugMenuView::ShowFishCaught() {
    GameContext& game = _context->Game();
    FishEntity* fish = ListExtension::PickOne(game.EntityManager().GetEntitiesByType<FishEntity>());
    if (!fish) return;
    FishCaughtMenuController& catches = _context->FishCaughtMenu();
    catches.TakeGamePicture(*fish);
    FishCatch caught{
        .Fish = fish->Caught(), .FishValue = 500, .SellPlus = 4, .Multiplier = 2, .FishScoreIncrease = 1, .XP = 1};
    float best = game.Player().FishBook().GetByHashedId(caught.Fish.HashedId).Scale;
    if (best > 0) caught.Fish.ScaleFactor = best;
    After(Seconds(0.1f), // TakeGamePicture has taken the photo by then
          [&catches, caught, &config = fish->Config()] { catches.ShowFishCaughtMenu(config, caught, [] {}); });
}

}
