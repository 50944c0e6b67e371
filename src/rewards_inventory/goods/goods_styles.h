// How goods look wherever they stand: their tile, their count in its corner, the word for their rarity, their icon, and
// the frame over the one that is selected.
#pragma once

#include "model/wire_enums.h"
#include "ui/orvel_style.h"

namespace tidewake {

class OrvelWidget;

const StyleRef& GoodsBackgroundStyle();
const StyleRef& GoodsCountStyle();
const StyleRef& GoodsRarityTitleStyle(Rarity rarity);
const StyleRef& WidgetGoodsIconStyle(); // also of a tile without its background
OrvelWidget& CreateGoodsSelector();

}
