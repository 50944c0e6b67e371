#include "economy/goods/player_bait_manager.h"

#include "app/session/entities/entity_manager.h"
#include "fishing/hook/hook_entity.h"

namespace tidewake {

PlayerBaitManager::PlayerBaitManager(const BaitDatabase& baitDB, PlayerGoodsManager& goodsManager,
                                     EntityManager& entityManager)
    : _baitDB(baitDB)
    , _goodsManager(goodsManager) {
    goodsManager.Events().GoodsInventoryChangedEvent.Join(*this, &PlayerBaitManager::OnGoodsChanged);
    entityManager.Events().EntitySpawnedEvent.Join(*this, &PlayerBaitManager::OnEntitySpawned);
}

void PlayerBaitManager::SetBaitMultiplier(int value) {
    _baitMultiplier = value;
    _events.BaitMultiplierChangedEvent.Raise(value);
}

bool PlayerBaitManager::HasEnoughToCast(uint16_t hashedId) const {
    const BaitConfig* bait = _baitDB.GetConfigByHashedId(hashedId);
    return bait && (bait->IsInfinite || Get(hashedId).Amount > 0);
}

int PlayerBaitManager::GetBaitCastCount(uint16_t hashedId) const {
    const BaitConfig* bait = _baitDB.GetConfigByHashedId(hashedId);
    if (!bait) return 0;
    return bait->IsInfinite ? 1 : std::min(Get(hashedId).Amount, _baitMultiplier);
}

bool PlayerBaitManager::ConsumeBait(uint16_t hashedId) {
    const BaitConfig* bait = _baitDB.GetConfigByHashedId(hashedId);
    if (!bait || bait->IsInfinite) return bait;
    return _goodsManager.DoTransaction(GoodsItem(GoodsType::Bait, hashedId, GetBaitCastCount(hashedId)), {});
}

const BaitConfig& PlayerBaitManager::GetConfigByHashedId(uint16_t hashedId) const {
    if (const BaitConfig* bait = _baitDB.GetConfigByHashedId(hashedId)) return *bait;
    LogWarning(FormatText("Could not find config for bait with hashed id '{0}', will use default", {hashedId}));
    // Returned if the table has no default bait either.
    static const BaitConfig nothing{.Id = BaitDatabase::DefaultBaitID, .IsInfinite = true};
    const BaitConfig* plainest = _baitDB.GetDefaultConfig();
    return plainest ? *plainest : nothing;
}

bool PlayerBaitManager::HasReachedMaxCapacity(uint16_t baitHashedId) const {
    const BaitConfig* bait = _baitDB.GetConfigByHashedId(baitHashedId);
    return bait && Get(baitHashedId).Amount >= bait->MaxCapacity;
}

void PlayerBaitManager::OnGoodsChanged(const GoodsItem& item, int delta) {
    if (item.GoodsType == GoodsType::Bait) _events.BaitInventoryChangedEvent.Raise(Get(item.ID), delta);
}

void PlayerBaitManager::OnEntitySpawned(Entity& entity) {
    auto* hook = dynamic_cast<HookEntity*>(&entity);
    if (!hook || !hook->IsMaster() || hook->Bait().HashedId() == _currentBaitHashedID) return;
    _currentBaitHashedID = hook->Bait().HashedId();
    _events.BaitEquippedEvent.Raise(hook->Bait());
}

}
