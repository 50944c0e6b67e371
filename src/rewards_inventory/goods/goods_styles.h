// Common styles for goods in menus: the background tile, the amount in its corner, the name of the rarity, the icon,
// and the frame around the selected item.
#pragma once

#include "model/wire_enums.h"
#include "ui/orvel_style.h"

namespace tidewake {

class OrvelWidget;

const StyleRef& GoodsBackgroundStyle();
const StyleRef& GoodsCountStyle();
const StyleRef& GoodsRarityTitleStyle(Rarity rarity);
const StyleRef& WidgetGoodsIconStyle(); // also used for tiles without a background
// Light for a tile, behind the picture of the goods. It is brighter the rarer they are.
OrvelWidget& CreateGoodsLight(Rarity rarity);
// The same with a dark strip behind the name of the rarity
OrvelWidget& CreateRarityLight(Rarity rarity);
OrvelWidget& CreateGoodsSelector();

}
