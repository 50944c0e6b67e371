#include "hud/game/hud_quick_buttons.h"

#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "app/shell/backend_context.h"
#include "backend/mailbox_manager.h"
#include "economy/inbox/inbox_menu.h"
#include "economy/missions/mission_menu.h"
#include "economy/player_goods_manager.h"
#include "fishing/book/player_fish_book.h"
#include "gamedata/game_parameters.h"
#include "hud/game/game_hud.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/widget_badge.h"
#include "hud/widgets/widget_rarity.h"
#include "rewards_inventory/fish_book/fish_book_menu_controller.h"
#include "rewards_inventory/goods/widget_goods_helper.h"

namespace tidewake {

static const StyleRef ShopButtonStyle =
    OrvelStyle::On(OrvelSettings::ButtonStyle(), [](OrvelStyleData& data, const OrvelWidgetState&) {
        data.ButtonBackgroundRendererDescriptor = Slice9("Slice9/Slice9ButtonShopPrefab");
        data.PressedBackgroundRendererDescriptor = Slice9("Slice9/Slice9ButtonShopPressedPrefab");
    });

HudQuickButtons& HudQuickButtons::Setup(GameMenuContext& context, OrvelWidget& column) {
    _context = &context;
    _column = &column;
    GameContext& game = context.Game();
    const GameModeConfig& mode = game.GameParameters().GameModeConfig;
    MailboxManager& mailbox = *game.Backend().Mailbox();
    mailbox.InboxRefreshedEvent.Join(*this, [this](const std::vector<InboxMessage>&) { RefreshInbox(); });
    mailbox.Refresh();
    if (!mode.IsTutorial)
        game.MissionManager().MissionsUpdatedEvent.Join(*this,
                                                        [this](const std::vector<Mission*>&) { RefreshMissions(); });
    if (mode.FishUpgrade) {
        game.Player().FishBook().Events().FishBookUpdatedEvent.Join(
            *this, [this](const FishBookEntryProfile&, bool) { RefreshFishUpgrade(); });
        game.Player().GoodsManager().Events().GoodsInventoryChangedEvent.Join(
            *this, [this](const GoodsItem&, int) { RefreshFishUpgrade(); });
    }
    return *this;
}

OrvelButton& HudQuickButtons::Show(OrvelButton*& place, const char* icon, float size, std::string badge,
                                   std::function<void()> onClick) {
    Hide(place);
    place = &_column->Add(OrvelButton::Create(OrvelSettings::TransparentStyle()));
    place->AddCallback(std::move(onClick)).SetConstraint(OrvelConstraint::Square).SetPadding(Fixed(0.4f));
    place->Add(OrvelIcon::Create(icon));
    auto& mark = place->Add(WidgetBadge::Create());
    mark.SetText(std::move(badge));
    mark.SetPadding(Fixed(-0.4f)).SetZOffset(-1);
    place->SetSize(Fixed(size));
    return *place;
}

void HudQuickButtons::Hide(OrvelButton*& place) {
    if (OrvelButton* button = std::exchange(place, nullptr)) button->Destroy();
}

void HudQuickButtons::RefreshInbox() {
    int count = _context->Game().Backend().Mailbox()->GetMessagesCount();
    if (!count) return Hide(_inboxButton);
    Show(_inboxButton, "Icons/iconInboxPrefab", 3, std::to_string(count), [this] { InboxMenuView::Show(*_context); });
}

void HudQuickButtons::RefreshMissions() {
    int count = _context->Game().MissionManager().GetRedeemableCount();
    if (!count) return Hide(_missionButton);
    Show(_missionButton, "Icons/iconMissionPrefab", 4, std::to_string(count),
         [this] { MissionMenuView::Show(*_context); });
}

void HudQuickButtons::RefreshFishUpgrade() {
    PlayerContext& player = _context->Game().Player();
    const FishConfig* fish = player.FishBook().GetCheapestUpgradableFish();
    auto cost = fish ? player.FishBook().GetUpgradeCost(*fish) : std::nullopt;
    if (!cost || !player.GoodsManager().CanExpense(*cost)) fish = nullptr;
    if (fish == _fishConfig) return;
    _fishConfig = fish;
    Hide(_upgradeFishButton);
    if (!fish) return;
    auto& drawing = OrvelPrefab::Create(fish->GetMenuPrefabPath());
    drawing.SetSize(Fluid(2));
    auto& stars = Row(OrvelSpacer::Create(), WidgetRarity::Create(fish->Rarity, 0.5f), OrvelSpacer::Create());
    drawing.Add(Column(OrvelSpacer::Create(3), stars)).SetZOffset(-0.5f);
    _upgradeFishButton = &_column->Insert(0, OrvelButton::Create(ShopButtonStyle));
    _upgradeFishButton
        ->Add(Column(drawing, OrvelLabel::Create("txt_upgradeFishButtonQuickLink"),
                     OrvelLabel::Create(MenuGoodsCostHelper::CostToString(*cost, *_context))))
        .SetPadding(Fixed(0.5f));
    _upgradeFishButton->SetPadding(Fixed(0.2f)).SetSize(Fixed(6));
    _upgradeFishButton->AddCallback([this] {
        const FishConfig* raised = std::exchange(_fishConfig, nullptr);
        _context->Hud().FishBookMenu().OnUpgradeFishClicked(*raised, *_upgradeFishButton);
        Hide(_upgradeFishButton);
    });
}

}
