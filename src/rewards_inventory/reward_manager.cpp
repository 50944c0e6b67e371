#include "rewards_inventory/reward_manager.h"

#include "app/entities/entity_manager.h"
#include "app/session/game_context.h"
#include "app/session/inline_sprites.h"
#include "app/session/player_context.h"
#include "common/localization.h"
#include "common/text_format.h"
#include "economy/player_goods_manager.h"
#include "economy/player_level_manager.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/book/player_fish_book.h"
#include "gamedata/fish_util.h"
#include "gamedata/game_databases.h"
#include "hud/game/game_hud.h"
#include "hud/menu/game_menu_context.h"

namespace tidewake {

RewardManager& RewardManager::Setup(GameContext& gameContext) {
    _gameContext = &gameContext;
    gameContext.EntityManager().Events().EntityMessageEvent.Join(*this, &RewardManager::OnEntityMessage);
    gameContext.Player().LevelManager().Events().LevelUpEvent.Join(*this, &RewardManager::OnLevelUp);
    return *this;
}

void RewardManager::OnEntityMessage(const EntityMessage& message) {
    if (auto* caught = message.As<EMFishCollected>(); caught && caught->Boat && caught->Boat->IsMaster())
        Redeem(*caught);
}

void RewardManager::Redeem(const EMFishCollected& caught) {
    PlayerContext& player = _gameContext->Player();
    int coins = caught.GetTotalCoins();
    player.GoodsManager().DoTransaction({}, GoodsItem(LootItem{LootID::Coin, coins}));

    const FishConfig* fish = _gameContext->Databases().FishDB().GetConfigByHashedId(caught.Caught.HashedId);
    LocalizationManager& texts = _gameContext->Localization();
    std::string title = fish ? texts.GetString(fish->TitleId()) : "";
    if (player.FishBook().IsNewFish(caught.Caught.HashedId)) title += "  " + texts.GetString("txt_fishCaughtNew");
    float length = fish ? fish->GetLengthMeters(caught.Caught.ScaleFactor) : 0;
    const char* rating = InlineSprites::FromRating(FishUtil::ComputeRatingFromFactor(caught.Caught.ScaleFactor));
    _gameContext->GameMenuContext().Hud().View().Announce(
        std::move(title), FormatText("{0} {1:0.00} m   {2}+{3:N0}", {rating, length, InlineSprites::Coin, coins}));
    _gameContext->GameMenuContext().Events.FishSoldEvent.Raise();
    player.LevelManager().AddXP(caught.XP); // a new level is announced in its place
}

void RewardManager::OnLevelUp(int level) {
    PlayerContext& player = _gameContext->Player();
    GoodsInventory rewards = player.LevelManager().GetBaseLevelUpReward(level).value_or(GoodsInventory());
    if (_gameContext->IsVIP())
        rewards.AddInventory(player.LevelManager().GetVIPLevelUpReward(level).value_or(GoodsInventory()));
    player.GoodsManager().DoTransaction({}, rewards);

    std::string text;
    for (const GoodsItem& item : rewards)
        if (item.GoodsType == GoodsType::Loot)
            text += FormatText("{0}+{1:N0}   ", {InlineSprites::FromGoods(item.GoodsType, item.ID), item.Amount});
    _gameContext->GameMenuContext().Hud().View().Announce(
        _gameContext->Localization().GetString("txt_levelUp", {level}), std::move(text));
    _gameContext->GameMenuContext().Events.LevelUpEvent.Raise();
}

}
