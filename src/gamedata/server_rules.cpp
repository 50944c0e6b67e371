#include "gamedata/server_rules.h"

#include "engine/device/files.h"
#include "engine/json.h"
#include "gamedata/authoring/csv_data.h"

namespace tidewake {

bool ServerRules::Load(const std::string& folder) {
    auto json = Files::Read(folder + "/" + FILE_NAME);
    if (json && FromJson(*json, *this)) return true;
    LogError("The rules of the game server are missing: " + folder + "/" + FILE_NAME + ". Build the game data anew.");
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

void ServerRules::ParseConfig(const std::map<std::string, CSVData>& sheets) {
    const CSVData& values = sheets.at("ServerRules");
    int known = 0;
    auto read = [&]<class T>(const char* name, T& value) {
        int line = 0;
        while (line < values.Count() && values.GetString(line, "Key") != name) ++line;
        if (line == values.Count()) return values.AddError(0, "there is no row '" + std::string(name) + "'");
        ++known;
        if constexpr (std::is_same_v<T, int>)
            value = values.GetInt(line, "Value");
        else if constexpr (std::is_same_v<T, float>)
            value = values.GetFloat(line, "Value");
        else
            value = values.GetReferences(line, "Value", "Chest");
    };
    Values(read);
    if (known < values.Count()) values.AddError(0, "holds rows that nobody knows");

    auto& catches = sheets.at("ServerCatch");
    for (int line = 0; line < catches.Count(); ++line)
        Catches.push_back({catches.GetEnum(line, "Rarity", Rarity::None), catches.GetInt(line, "SaleValue"),
                           catches.GetInt(line, "XP")});
    auto& spawns = sheets.at("ServerSpawn");
    for (int line = 0; line < spawns.Count(); ++line)
        Spawns.push_back({spawns.GetReference(line, "GameStageID", "GameStage"), spawns.GetListInt(line, "Weights")});
    auto& baits = sheets.at("ServerBait");
    for (int line = 0; line < baits.Count(); ++line)
        Baits.push_back({baits.GetReference(line, "BaitID", "Bait"), baits.GetFloat(line, "Lure")});
    auto& chests = sheets.at("ServerChest");
    for (int line = 0; line < chests.Count(); ++line)
        Chests.push_back({chests.GetReference(line, "ChestID", "Chest"), chests.GetInt(line, "Coins"),
                          chests.GetInt(line, "Shrimp")});
}

}
