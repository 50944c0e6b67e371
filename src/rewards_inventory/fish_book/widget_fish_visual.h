// A species as menus show it: its picture, with stars for its rarity. The picture is black until the player has caught
// the species.
#pragma once

#include "gamedata/fish_database.h"
#include "gamedata/game_stage_database.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_prefab.h"

namespace tidewake {

class WidgetFishVisual : public OrvelWidget {
public:
    // If stage isn't null, the fish is shown in that stage's sea.
    static WidgetFishVisual& Create(const FishConfig& fish, bool isCaught, float starSize,
                                    const GameStageConfig* stage = nullptr);
    void SetCaught(bool isCaught);
    // Places the fish on its tile in the fish book. If the tile has a level, the fish and its stars move up, so that
    // the text fits below them.
    void FillTile(bool isCaught, bool hasLevel);
    void Jump(); // celebrates a new level

private:
    const FishConfig* _fish = nullptr;
    OrvelPrefab* _drawing = nullptr;
    OrvelWidget* _overlay = nullptr;
};

// Returns a framed view into the sea of a stage, in the water of this fish: rare fish and special ones have their own.
OrvelWidget& CreateSea(const GameStageConfig& stage, const FishConfig& fish);

// Returns a small framed picture of the water of this fish, in light of this colour. By default, the water is shaded
// so that the fish stands out.
OrvelWidget& CreatePane(const FishConfig& fish, std::optional<Color> light = {});

// Returns the light behind the silhouette of a fish that the player hasn't caught yet. It has the colour of the rarity.
OrvelWidget& CreateHalo(Rarity rarity);

// Returns a widget in which the picture of a fish drifts up and down.
OrvelWidget& CreateSwimming(const FishConfig& fish, OrvelPrefab& drawing);

// Returns a slowly turning star of light, for what the player should notice. It sticks out of its zone by this many
// layout units.
OrvelWidget& CreateBurst(float overhang);

// Creates an icon with the player's saved photo of a species. Null if there is none.
OrvelIcon* CreateFishPhoto(const std::string& pictureName);

}
