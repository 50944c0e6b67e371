#include "hud/game/game_hud.h"

#include "app/entities/entity_manager.h"
#include "app/session/client_context.h"
#include "app/session/game_context.h"
#include "app/session/game_features.h"
#include "app/session/gameplay_manager.h"
#include "app/session/player_context.h"
#include "common/game_version.h"
#include "economy/player_bait_manager.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/hook/hook_entity.h"
#include "gamedata/game_databases.h"
#include "hud/game/widget_bait_button.h"
#include "hud/game/widget_player_info.h"
#include "hud/menu/game_menu_context.h"
#include "rewards_inventory/widget_goods_loot_player.h"
#include "ui/orvel_extension.h"

namespace tidewake {

namespace {

using State = OrvelWidgetState;

const StyleRef GameVersionStyle = OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const State&) {
    data.FontName = OrvelSettings::FontVerySmallLabel;
    data.Alignment = OrvelAlign::BottomRight;
    data.Offset = Vec3{0, -0.25f, -1};
});
const StyleRef AnnouncementStyle =
    OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const State&) {
        data.BackgroundRendererDescriptor = Slice9("Slice9/Slice9ToastPrefab");
        data.Padding = OrvelSpacingInfo(Fixed(1), Fixed(0.3f));
    });

}

GameHudView& GameHudView::Create(GameMenuContext& context) {
    auto& view = OrvelView::Create<GameHudView>(context.Canvas());
    PlayerContext& player = context.Game().Player();
    view.PlayerInfo = &WidgetPlayerInfo::Create(context);
    view.PlayerInfo->SetMargin(OrvelSpacingInfo(Fixed(0), Fixed(0), Fixed(0), Fixed(0.4f))).SetSize(Fixed(8));
    auto counter = [&](LootID loot) {
        auto& made = WidgetGoodsLootPlayer::Create(player.GoodsManager(), loot);
        made.SetMargin(Fixed(0), Fixed(0.25f)).SetSize(Fixed(7));
        return &made;
    };
    view.CashInventory = counter(LootID::Cash);
    view.CoinInventory = counter(LootID::Coin);
    view.BaitWidget =
        &WidgetBaitButton::Create(context.Game().Features().BaitMultiplier(), player.BaitManager().BaitMultiplier());

    auto& topRow = Row(*view.PlayerInfo, *view.CashInventory, OrvelSpacer::Create(Fixed(0.3f)), *view.CoinInventory,
                       OrvelSpacer::Create());
    view._announcementTitle = &OrvelLabel::Create("");
    view._announcementText = &OrvelLabel::Create("");
    view._announcement = &OrvelSpacer::Create(AnnouncementStyle);
    view._announcement->Add(Column(*view._announcementTitle, *view._announcementText));
    auto& news = Row(OrvelSpacer::Create(), *view._announcement, OrvelSpacer::Create());
    view._announcement->SetSize(Fixed(18));
    auto& left = Column(*view.BaitWidget, OrvelSpacer::Create());
    auto& middle = Row(left, OrvelSpacer::Create());
    left.SetSize(Fixed(4));
    view.Add(Column(topRow, OrvelSpacer::Create(Fixed(1)), news, middle)).SetPadding(Fixed(0.4f));
    topRow.SetSize(Fixed(3));
    news.SetSize(Fixed(4));
    view._announcement->SetVisible(false);
    view.Add(OrvelLabel::Create(GameVersionStyle, GameVersion::GetGameVersion())).SetMargin(Fixed(0.5f));
    return view;
}

void GameHudView::Announce(std::string title, std::string text) {
    _news.emplace_back(std::move(title), std::move(text));
    if (_news.size() == 1) Start(AnnounceCR());
}

Task GameHudView::AnnounceCR() {
    constexpr float SHOWN = 2.2f;
    _announcement->SetVisible(true);
    for (; !_news.empty(); _news.pop_front()) {
        _announcementTitle->SetText(_news.front().first);
        _announcementText->SetText(_news.front().second);
        DOBerp(*_announcement, 1.1f, 0.25f);
        co_await Seconds(SHOWN);
    }
    _announcement->SetVisible(false);
}

GameHudController& GameHudController::Setup(GameMenuContext& context, ClientContext& clientContext) {
    _context = &context;
    _clientContext = &clientContext;
    _view = &GameHudView::Create(context);
    _view->BaitWidget->BaitButtonClickedEvent.Join(*this, &GameHudController::EquipNextBait);
    _view->BaitWidget->MultiplierSelectedEvent.Join(
        *this, [this](int multiplier) { _clientContext->SendBaitMultiplierRequest(multiplier); });

    GameContext& game = context.Game();
    game.EntityManager().Events().EntityMessageEvent.Join(*this, &GameHudController::OnEntityMessage);
    game.GameplayManager().Events().BoatAddedEvent.Join(*this, [this](BoatEntity& boat) {
        if (boat.IsMaster()) boat.HookReadyEvent.Join(*this, &GameHudController::OnHookReady);
    });
    PlayerBaitEvents& baits = game.Player().BaitManager().Events();
    baits.BaitInventoryChangedEvent.Join(
        *this, [this](const BaitItem& bait, int) { _view->BaitWidget->UpdateBaitCount(bait); });
    baits.BaitMultiplierChangedEvent.Join(
        *this, [this](int multiplier) { _view->BaitWidget->UpdateBaitMultiplier(multiplier); });
    context.Canvas().Push(*_view);
    return *this;
}

// While the line is out the bait stays as it is.
void GameHudController::OnEntityMessage(const EntityMessage& message) {
    if (auto* cast = message.As<EMHookCasted>(); cast && cast->Boat->IsMaster())
        _view->BaitWidget->SetInteractableRecursive(false);
    else if (message.As<EMHookCollected>() || message.As<EMLineBreak>())
        _view->BaitWidget->SetInteractableRecursive(true);
}

void GameHudController::OnHookReady(HookEntity& hook) {
    _view->BaitWidget->SetBait(_context->Game().Player().BaitManager().Get(hook.Bait().HashedId()), hook.Bait());
}

void GameHudController::EquipNextBait() {
    BoatEntity* boat = _context->Game().GameplayManager().PlayerBoat();
    if (!boat || !boat->Hook()) return;
    auto& baits = _context->Game().Databases().BaitDB().GetConfigs();
    size_t now = 0;
    while (now < baits.size() && baits[now].Id != boat->Hook()->Bait().Id) ++now;
    for (size_t i = 1; i < baits.size(); ++i) {
        const BaitConfig& next = baits[(now + i) % baits.size()];
        if (_context->Game().Player().BaitManager().HasEnoughToCast(next.HashedId()))
            return _clientContext->SendBaitEquip(next.HashedId());
    }
}

}
