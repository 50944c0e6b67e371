#include "rewards_inventory/fish_book/fish_book_menu_controller.h"

#include "app/session/client_context.h"
#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "common/file_util.h"
#include "common/localization.h"
#include "economy/goods/player_goods_manager.h"
#include "economy/leaderboards/leaderboard_manager.h"
#include "economy/shop/shop_menu_controller.h"
#include "fishing/fish_book/player_fish_book.h"
#include "gamedata/game_parameters.h"
#include "hud/game_hud_view.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/sharing_util.h"
#include "hud/widgets/popups.h"
#include "rewards_inventory/fish_book/fish_book_menu_view.h"
#include "rewards_inventory/fish_book/fish_details_views.h"
#include "rewards_inventory/rewards/reward_menu_controller.h"

namespace tidewake {

FishBookMenuController& FishBookMenuController::Setup(GameMenuContext& context) {
    _context = &context;
    context.Game().RequestFishBook(); // needed to tell whether a catch is new or the largest so far
    return *this;
}

void FishBookMenuController::ShowFishBookMenu() {
    GameContext& game = _context->Game();
    const GameModeConfig& mode = game.GameParameters().GameModeConfig;
    auto& view = FishBookMenuView::Create(
        *_context, {.HasUpgrades = mode.FishUpgrade, .HasPhotos = mode.FishbookPhoto && !mode.FishUpgrade});
    view.FishClickedEvent.Join(*this, &FishBookMenuController::ShowFish);
    view.CollectionRedeemClickedEvent.Join(*this, [&game](Element element, Rarity rarity) {
        game.ClientContext().SendCollectionRedeemRequest(element, rarity);
    });
    view.FishScoreHelpButton->AddCallback([this] {
        MessagePopup::Show(_context->Canvas(), "txt_fisherScoreExplainedTitle", "txt_fisherScoreExplainedMessage");
    });
    _context->Canvas().Push(view);
    game.Player().FishBook().ClearNewEntries(); // the book that has just opened still marks these fish as new
    game.RequestFishBook();
}

void FishBookMenuController::ShowFish(const FishConfig& fish) {
    GameContext& game = _context->Game();
    const GameModeConfig& mode = game.GameParameters().GameModeConfig;
    std::string picture = PlayerFishBook::GetFishPictureName(mode, fish.Id);
    if (mode.FishUpgrade) {
        auto& view = FishBookUpgradeMenuView::Create(*_context, fish);
        view.UpgradeButton->AddCallback([this, &fish, &view] { OnUpgradeFishClicked(fish, *view.UpgradeButton); });
        _context->Canvas().Push(view);
    } else if (mode.FishbookPhoto && game.Player().FishBook().GetByHashedId(fish.HashedId()).Scale > 0 &&
               FileUtil::HasTexture(picture)) {
        auto& view = FishBookPhotoDetailsView::Create(*_context, fish, picture);
        if (view.ShareButton)
            view.ShareButton->AddCallback([this, picture] {
                SharingUtil::ShareImage(_context->Canvas(), FileUtil::GetDefaultTexturePath(picture));
            });
        _context->Canvas().Push(view);
    } else {
        _context->Canvas().Push(FishBookFishDetailsView::Create(*_context, fish));
    }
    std::string board = LeaderboardHelper::GetFishLeaderboardID(game, fish.Id);
    for (LeaderboardScope scope : {LeaderboardScope::Friends, LeaderboardScope::Global})
        game.LeaderboardManager().DownloadLeaderboard({board, scope}, false);
}

// The server decides whether the upgrade succeeds, and its next fish book update shows the result. The checks here only
// give the player immediate feedback.
bool FishBookMenuController::OnUpgradeFishClicked(const FishConfig& fish, const OrvelButton& button) {
    GameContext& game = _context->Game();
    PlayerFishBook& book = game.Player().FishBook();
    const FishUpgradeConfig* ladder = book.GetUpgradeConfig(fish);
    if (!ladder) {
        LogWarning(FormatText("Failed to upgrade fish. Fish upgrade config not found for {0} (Rarity {1})",
                              {fish.Id, int(fish.Rarity)}));
        return false;
    }
    FishBookEntryProfile entry = book.GetByHashedId(fish.HashedId());
    if (!ladder->CanUpgrade(entry.Level) || AwaitsLevel()) return false;
    game.ClientContext().SendFishUpgrade(fish.HashedId());
    GoodsInventory cost(*ladder->GetCost(entry.Level)), cash(LootItem{LootID::Cash, FishUpgradeConfig::CASH});
    if (entry.Count < ladder->GetAmount(entry.Level)) {
        const LocalizationManager& texts = game.Localization();
        AlertPopup::Show(_context->Canvas(), "txt_cannotExpenseTitle",
                         texts.GetString("txt_cannotExpenseFishMessage", {texts.GetString(fish.TitleId())}),
                         "txt_cannotExpenseButton");
        return false;
    }
    if (!game.Player().GoodsManager().DoTransaction(cost, cash)) {
        _context->Shop().OnMissingGoods(cost);
        return false;
    }
    auto isAsBefore = [&book, entry, awaitsAnswer = game.ClientContext().AwaitsAnswer()] {
        return awaitsAnswer() && book.GetByHashedId(entry.HashedId).Level == entry.Level;
    };
    _newLevel.Ask(isAsBefore, PendingRequest::PATIENCE_WITH_MONEY);
    Vec3 from = button.Object().WorldPosition();
    _context->Reward().SpawnXP(from, 2, [] {});
    _context->Reward().SpawnLoot(
        LootID::Cash, FishUpgradeConfig::CASH,
        {.StartPos = from,
         .EndPos = _context->HudView().GetGoodsItemInventoryTransform(LootItem{LootID::Cash, 1})->WorldPosition(),
         .StartScale = 1.5f,
         .EndScale = 1.5f});
    _context->Events.FishUpgradedEvent.Raise(cost);
    return true;
}

}
