// A species as menus show it: its picture, with stars for its rarity. The picture is black until the player has caught
// the species.
#pragma once

#include "gamedata/fish_database.h"
#include "gamedata/game_stage_database.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_pivot.h"
#include "ui/orvel_prefab.h"

namespace tidewake {

class WidgetFishVisual : public OrvelWidget {
public:
    // Returns the fish in the sea of a stage.
    static WidgetFishVisual& Create(const FishConfig& fish, bool isCaught, const GameStageConfig& stage);
    // Returns the fish as the fish book shows it. If the tile has a level, the text fits below the fish and its stars.
    static WidgetFishVisual& CreateOnTile(const FishConfig& fish, bool isCaught, bool hasLevel);
    void SetCaught(bool isCaught);
    void SetLeaping(bool leaps) { _leaps = leaps; } // makes a caught fish on a tile leap now and then
    void Jump();                                    // celebrates a new level of a fish that isn't on a tile

private:
    OrvelWidget& AddStars(Rarity rarity, float size);
    void Swim(float time);

    OrvelPrefab* _drawing = nullptr;
    OrvelPivot* _body = nullptr; // moves the drawing and its shadow; null if the fish isn't on a tile
    bool _leaps = false;
};

// Returns a framed view into the sea of a stage, in the water of this fish: each rarity and each element has its own,
// and its own find on the sea floor, such as a wreck. The find may be this wide, as a share of the width of the view.
OrvelWidget& CreateSea(const GameStageConfig& stage, const FishConfig& fish, float findWidth = 0.5f);

// Returns a small framed picture of the water of this fish, in light of this colour. By default, the water is shaded
// so that the fish stands out.
OrvelWidget& CreatePane(const FishConfig& fish, std::optional<Color> light = {});

// Returns the light behind the silhouette of a fish that the player hasn't caught yet. It has the colour of the rarity.
OrvelWidget& CreateHalo(Rarity rarity);

// Returns dark shapes of these fish, which glide back and forth.
OrvelWidget& CreateDistantFish(const std::vector<const FishConfig*>& fish);

// Returns a slowly turning star of light, for what the player should notice. It sticks out of its zone by this many
// layout units.
OrvelWidget& CreateBurst(float overhang);

// Creates an icon with the player's saved photo of a species. Null if there is none.
OrvelIcon* CreateFishPhoto(const std::string& pictureName);

}
