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
// A dark strip behind the name of the rarity, at the top of a tile. The height is in layout units.
OrvelWidget& CreateRarityStrip(Rarity rarity, float height);
// Both the light and the strip
OrvelWidget& CreateRarityLight(Rarity rarity);
OrvelWidget& CreateGoodsSelector();

}
