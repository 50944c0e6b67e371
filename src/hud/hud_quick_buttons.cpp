#include "hud/hud_quick_buttons.h"

#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "app/shell/backend_context.h"
#include "backend/mailbox_manager.h"
#include "economy/goods/player_goods_manager.h"
#include "economy/inbox/inbox_menu.h"
#include "economy/missions/mission_menu.h"
#include "economy/shop/shop_menu_controller.h"
#include "fishing/fish_book/player_fish_book.h"
#include "gamedata/game_parameters.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_badge.h"
#include "hud/widgets/widget_rarity.h"
#include "rewards_inventory/fish_book/fish_book_menu_controller.h"
#include "rewards_inventory/goods/widget_goods_helper.h"
#include "ui/orvel_prefab.h"

namespace tidewake {

static const StyleRef ShopButtonStyle =
    OrvelStyle::On(OrvelSettings::ButtonStyle(), [](OrvelStyleData& data, const OrvelWidgetState&) {
        data.ButtonBackgroundRendererDescriptor = Slice9("Slice9/Slice9ButtonShopPrefab");
        data.PressedBackgroundRendererDescriptor = Slice9("Slice9/Slice9ButtonShopPressedPrefab");
    });
// Without a pane behind them, letters and clipboards look like things that float in the water.
static const StyleRef PaneStyle =
    MenuStyles::Box({.Background = Slice9("Slice9/Slice9FramePrefab", WHITE.WithAlpha(0.5f))});

namespace {

// The button to upgrade a fish spends coins, and lies where players steer. So only a short touch presses it.
class UpgradeFishButton : public OrvelButton {
public:
    bool HandleFinger(const FingerRef& finger) override {
        constexpr float LONGEST = 0.35f; // seconds
        After(_cancel, Seconds(LONGEST), [this] { CancelFinger(); });
        return OrvelButton::HandleFinger(finger);
    }

private:
    TaskHandle _cancel;
};

}

bool HudButtonColumn::TouchIsInZone(const FakeTouch& touch) const {
    return std::ranges::any_of(GetChilds(), [&touch](const OrvelWidget* place) { return place->TouchIsInZone(touch); });
}

void HudButtonColumn::LayoutChildsImpl() {
    const Rect& zone = ChildsZone();
    float top = zone.Y + zone.Height, beside = zone.Y;
    for (OrvelWidget* place : GetChilds()) {
        float length = std::min(place->Size()->Value(), zone.Height);
        if (top - length >= zone.Y) {
            place->Layout({zone.X, top -= length, zone.Width, length});
        } else {
            place->Layout({zone.X - zone.Width, beside, zone.Width, length});
            beside += length;
        }
    }
}

HudQuickButtons& HudQuickButtons::Setup(GameMenuContext& context, OrvelWidget& column) {
    _context = &context;
    auto place = [&column](float height) { return &column.Add(OrvelSpacer::Create(Fixed(height))); };
    // The button to upgrade a fish spends coins, so it comes first: the first place is always at the edge of the
    // screen, where players rarely tap while they reel.
    _upgradeFishPlace = place(6);
    _missions.Place = place(4);
    _inbox.Place = place(3);
    GameContext& game = context.Game();
    const GameModeConfig& mode = game.GameParameters().GameModeConfig;
    MailboxManager& mailbox = *game.Backend().MailboxManager();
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

// Shows the button with this count, or removes it if the count is 0.
void HudQuickButtons::Show(CountButton& shown, int count, const char* icon, std::function<void()> onClick) {
    if (!count) {
        if (std::exchange(shown.Button, nullptr)) shown.Place->Clear();
        return;
    }
    if (!shown.Button) {
        auto& pane = shown.Place->Add(OrvelSpacer::Create(PaneStyle));
        pane.SetMargin(Fixed(0), Fixed(0.1f));
        shown.Button = &pane.Add(OrvelButton::Create(OrvelSettings::TransparentStyle()));
        shown.Button->AddCallback(std::move(onClick)).SetConstraint(OrvelConstraint::Square).SetPadding(Fixed(0.4f));
        shown.Button->Add(OrvelIcon::Create(icon));
        shown.Badge = &shown.Button->Add(WidgetBadge::Create());
        shown.Badge->SetPadding(Fixed(-0.4f)).SetZOffset(-1);
    }
    shown.Badge->SetText(std::to_string(count));
}

void HudQuickButtons::RefreshInbox() {
    Show(_inbox, _context->Game().Backend().MailboxManager()->GetMessagesCount(), "Icons/iconInboxPrefab",
         [this] { InboxMenuView::Show(*_context); });
}

void HudQuickButtons::RefreshMissions() {
    Show(_missions, _context->Game().MissionManager().GetRedeemableCount(), "Icons/iconMissionPrefab",
         [this] { MissionMenuView::Show(*_context); });
}

void HudQuickButtons::RefreshFishUpgrade() {
    PlayerContext& player = _context->Game().Player();
    const FishConfig* fish = player.FishBook().GetCheapestUpgradableFish();
    auto cost = fish ? player.FishBook().GetUpgradeCost(*fish) : std::nullopt;
    if (!cost || !player.GoodsManager().CanExpense(*cost)) fish = nullptr;
    if (fish == _fishConfig && (!fish || *cost == _upgradeCost)) return;
    _fishConfig = fish;
    _upgradeCost = cost.value_or(GoodsItem());
    if (OrvelButton* before = std::exchange(_upgradeFishButton, nullptr)) before->Destroy();
    if (!fish) return;
    auto& drawing = OrvelPrefab::Create(fish->GetMenuPrefabPath());
    drawing.SetSize(Fluid(2));
    auto& stars = Row(OrvelSpacer::Create(), WidgetRarity::Create(fish->Rarity, 0.5f), OrvelSpacer::Create());
    drawing.Add(Column(OrvelSpacer::Create(3), stars)).SetZOffset(-0.5f);
    drawing.Add(WidgetBadge::Create()).SetPadding(Fixed(-0.2f)).SetZOffset(-1);
    auto& caption = OrvelLabel::Create("txt_upgradeFishButtonQuickLink");
    caption.SetMargin(Fixed(-0.35f), Fixed(0)); // lets long words use the whole width of the button
    _upgradeFishButton = &_upgradeFishPlace->Add(OrvelUtil::Create<UpgradeFishButton>(ShopButtonStyle));
    _upgradeFishButton
        ->Add(Column(drawing, caption, OrvelLabel::Create(MenuGoodsCostHelper::CostToString(*cost, *_context))))
        .SetPadding(Fixed(0.5f));
    _upgradeFishButton->IgnoreTouches().SetPadding(Fixed(0.2f));
    _upgradeFishButton->AddCallback([this] {
        if (!_context->Shop().AcceptsPurchases()) return;
        // Forget the button first, because a new one may replace it at once.
        OrvelButton& pressed = *std::exchange(_upgradeFishButton, nullptr);
        const FishConfig& raised = *std::exchange(_fishConfig, nullptr);
        if (_context->FishBookMenu().OnUpgradeFishClicked(raised, pressed))
            _context->Game().Player().FishBook().UpgradeFish(raised); // without waiting for the server
        pressed.Destroy();
    });
}

}
