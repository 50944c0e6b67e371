#include "accounts_services/analytics/game_analytics_listener.h"

#include "accounts_services/analytics/analytics_manager.h"
#include "app/session/entities/entity_manager.h"
#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "common/enum_util.h"
#include "economy/goods/player_goods_manager.h"
#include "economy/levels/player_level_manager.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/hook/hook_entity.h"
#include "gamedata/fish_util.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "hud/chat/chat_manager.h"
#include "hud/menu/game_menu_context.h"
#include "tutorial/player_tutorial_manager.h"

namespace tidewake {

// Returns the enumerator's name, or its number if it has no name.
template<class T> static std::string NameOf(T value) {
    std::string_view name = EnumUtil::Name(value);
    return name.empty() ? std::to_string(int(value)) : std::string(name);
}
static std::string CurrencyOf(const GoodsItem& loot) { return NameOf(LootID(loot.ID)); }

GameAnalyticsListener& GameAnalyticsListener::Setup(GameContext& gameContext, GameMenuContext& gameMenuContext,
                                                    AnalyticsManager& analytics) {
    _gameContext = &gameContext;
    _analytics = &analytics;
    GameMenuEvents& menus = gameMenuContext.Events;
    menus.ProductPurchasedEvent.Join(*this,
                                     [this](const ProductConfig& product) { LogSpent(product.ID, product.Cost); });
    menus.FishUpgradedEvent.Join(*this, [this](const GoodsInventory& cost) { LogSpent("upgradeFish", cost); });
    menus.FishingAttributeUpgradedEvent.Join(
        *this, [this](FishingAttribute attribute, const GoodsInventory& cost) { LogSpent(NameOf(attribute), cost); });
    menus.GearEquipEvent.Join(
        *this, [&analytics](const GearConfig& gear) { analytics.LogSelectContent(NameOf(gear.Type), gear.Id); });
    menus.BaitEquipEvent.Join(
        *this, [&analytics](const BaitConfig& bait) { analytics.LogSelectContent(NameOf(GoodsType::Bait), bait.Id); });

    PlayerContext& player = gameContext.Player();
    player.GoodsManager().Events().LootInventoryChangedEvent.Join(
        *this, [&analytics](const LootItem& loot, int change) {
            if (change > 0) analytics.LogEarnVirtualCurrency(NameOf(loot.Id), change);
        });
    player.LevelManager().Events().LevelUpEvent.Join(*this, [&analytics](int level) { analytics.LogLevelUp(level); });
    PlayerTutorialEvents& tutorials = player.TutorialManager().Events();
    tutorials.FirstTutorialShownEvent.Join(*this, [&analytics] { analytics.LogTutorialBegin(); });
    tutorials.LastTutorialCompletedEvent.Join(*this, [&analytics] { analytics.LogTutorialComplete(); });
    gameContext.ChatManager().Events().EmotePostedEvent.Join(*this, [&gameContext, &analytics](uint16_t emote) {
        if (const ChatConfig* config = gameContext.Databases().ChatDB().GetConfigByHashedId(emote))
            analytics.LogSelectContent("emote", config->Id);
    });

    EntityEvents& entities = gameContext.EntityManager().Events();
    entities.EntitySpawnedEvent.Join(*this, [this](Entity& entity) {
        auto* hook = dynamic_cast<HookEntity*>(&entity);
        if (!hook || !hook->IsMaster()) return;
        _currentBaitConfig = &hook->Bait();
        _currentFishConfig = nullptr;
        _currentFishScale = 0;
    });
    entities.EntityMessageEvent.Join(*this, &GameAnalyticsListener::OnEntityMessage);

    const std::string& stage = gameContext.GameParameters().GameStageConfig.Id;
    analytics.LogSelectContent("gameStage", stage);
    analytics.SetUserProperty("GameStage", stage);
    return *this;
}

void GameAnalyticsListener::LogSpent(const std::string& item, const GoodsInventory& cost) {
    for (const GoodsItem& paid : cost)
        if (paid.GoodsType == GoodsType::Loot)
            return _analytics->LogSpendVirtualCurrency(item, CurrencyOf(paid), paid.Amount);
}

// Logs how each cast ends. If the hook comes back with a fish, waits for EMFishCollected, which contains the value of
// the catch.
void GameAnalyticsListener::OnEntityMessage(const EntityMessage& message) {
    if (auto* bite = message.As<EMFishHooked>(); bite && bite->Hook->IsMaster()) {
        _currentFishConfig = &bite->Fish->Config();
        _currentFishScale = bite->Fish->ScaleFactor();
    } else if (auto* home = message.As<EMHookCollected>(); home && home->Boat->IsMaster()) {
        if (!home->Hook->HookedEntity()) LogActivity(false, 0, 0);
    } else if (auto* broken = message.As<EMLineBreak>(); broken && broken->Boat->IsMaster()) {
        LogActivity(false, 0, 0);
    } else if (auto* caught = message.As<EMFishCollected>(); caught && caught->Boat->IsMaster()) {
        LogActivity(true, caught->Catch.FishValue, caught->Catch.Multiplier);
    }
}

void GameAnalyticsListener::LogActivity(bool isCaught, int saleValue, int multiplier) {
    if (!_currentBaitConfig) return;
    const BaitConfig& bait = *_currentBaitConfig;
    FishingActivity activity{.BaitID = bait.Id, .BaitRarity = NameOf(bait.Rarity), .BaitMultiplier = multiplier};
    const ProductConfig* product =
        _gameContext->Databases().ProductDB().GetConfigByRewardGoodsTypeAndID(GoodsType::Bait, bait.HashedId());
    if (bait.IsInfinite) {
        activity.BaitCostCurrencyID = "free";
    } else if (product && product->Cost.GoodsType == GoodsType::Loot && product->Reward.Amount > 0) {
        activity.BaitCostCurrencyID = CurrencyOf(product->Cost);
        activity.BaitCostCurrencyAmount = float(product->Cost.Amount) / float(product->Reward.Amount);
    }
    activity.Outcome = "nothing";
    if (const FishConfig* fish = _currentFishConfig) {
        activity.FishID = fish->Id;
        activity.FishRarity = NameOf(fish->Rarity);
        activity.FishScale = _currentFishScale;
        // Analytics has one more rating than the game: the one above S is for fish of the maximum size.
        activity.FishRating = _currentFishScale >= FishUtil::FishScaleMax
                                  ? std::to_string(int(Rating::S) + 1)
                                  : NameOf(FishUtil::ComputeRatingFromFactor(_currentFishScale));
        activity.Outcome = isCaught ? "catch" : "break";
        if (isCaught) {
            activity.EarnedCurrencyID = NameOf(LootID::Coin);
            activity.EarnedCurrencyAmount = saleValue;
        }
    }
    _analytics->LogFishingActivity(activity);
}

}
