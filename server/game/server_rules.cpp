#include "server/game/server_rules.h"

#include "engine/device/files.h"
#include "engine/json.h"

namespace tidewake {

bool ServerRules::Load(const std::string& folder) {
    auto json = Files::Read(folder + "/" + FILE_NAME);
    if (json && FromJson(*json, *this)) return true;
    LogError("Cannot read the server rules: " + folder + "/" + FILE_NAME + ". Rebuild the game data.");
    return false;
}

static const ServerRules::Catch& CatchOf(const ServerRules& rules, Rarity rarity) {
    static const ServerRules::Catch NONE;
    auto found = std::ranges::find(rules.Catches, rarity, &ServerRules::Catch::Rarity);
    return found == rules.Catches.end() ? NONE : *found;
}

int ServerRules::SaleValue(const FishConfig& fish, float scale, const GameStageConfig& stage) const {
    return int(RoundToWhole(double(float(CatchOf(*this, fish.Rarity).SaleValue) * scale * stage.FishValueMult)));
}

int ServerRules::CatchXP(const FishConfig& fish, float scale, bool isNewSpecies) const {
    return int(RoundToWhole(double(float(CatchOf(*this, fish.Rarity).XP) * scale))) + (isNewSpecies ? NewSpeciesXP : 0);
}

GoodsInventory ServerRules::GiftsFor(Occasion occasion) const {
    GoodsInventory gifts;
    for (const Gift& gift : Gifts)
        if (gift.Occasion == occasion) gifts.Add(gift.Reward);
    return gifts;
}
}
