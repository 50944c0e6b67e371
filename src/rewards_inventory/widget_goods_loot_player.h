// A counter of what the player holds of one currency.
#pragma once

#include "engine/motion/tween.h"
#include "model/goods_item.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_label.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_settings.h"

namespace tidewake {

class PlayerGoodsManager;

class WidgetGoodsLootPlayer : public OrvelWidget {
public:
    static WidgetGoodsLootPlayer& Create(PlayerGoodsManager& goods, LootID lootId);
    OrvelIcon& ParticlePivot() const { return *_icon; } // where flying coins arrive
    void SetOffset(Vec3 offset) { _pivot->SetOffset(offset); }

private:
    void OnLootChanged(const LootItem& item, int delta);

    LootID _lootId = LootID::None;
    OrvelPivot* _pivot = nullptr;
    OrvelIcon* _icon = nullptr;
    OrvelLabel* _label = nullptr;
    int _shown = 0;
    Tween _count;
};

}
