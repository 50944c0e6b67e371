// The second step of the data build, after all sheets have been read: generates data that is not in the sheets, and
// checks that the stages which the code relies on exist.
#include "common/drawing_facts.h"
#include "common/enum_util.h"
#include "common/text_format.h"
#include "gamedata/game_databases.h"

#include <map>

namespace tidewake {

void FishCollisionsDatabase::Generate() {
    for (const FishConfig& fish : _fishDB.GetConfigs()) {
        JsonNode drawing = DrawingFacts::Of("fish", fish.Id.c_str());
        JsonNode collider = drawing ? drawing.Member("collider") : drawing;
        JsonNode mouth = drawing ? drawing.Member("mouth") : drawing;
        if (!collider || !mouth) {
            LogWarning(FormatText("Unable to generate collision config for {0} : Missing {1}",
                                  {fish.Id, !drawing    ? "prefab " + fish.GetPrefabPath()
                                            : !collider ? "BoxCollider2D"
                                                        : "MouthPivot"}));
            continue;
        }
        _rows.push_back({fish.Id,
                         {DrawingFacts::Point(collider.Member("offset"))},
                         {DrawingFacts::Point(collider.Member("size"))},
                         {DrawingFacts::Point(mouth)}});
    }
}

void FishDatabase::Generate() {
    // Assigns a fish to the region (A, B or C) that has the lowest count so far.
    using Regions = std::array<int, 3>;
    auto place = [](FishConfig& fish, Regions& counts) {
        auto fewest = std::ranges::min_element(counts);
        ++*fewest;
        fish.RegionId = std::string(1, char('A' + (fewest - counts.begin())));
    };
    std::map<std::string, Regions> special;
    std::map<std::pair<std::string, Rarity>, Regions> alike;
    for (FishConfig& fish : _rows) {
        if (!fish.HasSpecialVariant) continue;
        place(fish, special[fish.WorldId]);
        ++alike[{fish.WorldId, fish.Rarity}][size_t(fish.RegionId[0] - 'A')];
    }
    for (FishConfig& fish : _rows)
        if (!fish.HasSpecialVariant) place(fish, alike[{fish.WorldId, fish.Rarity}]);

    for (size_t i = 0, count = _rows.size(); i < count; ++i) {
        if (!_rows[i].HasSpecialVariant) continue;
        for (Element element :
             {Element::Dark, Element::Electric, Element::Fire, Element::Grass, Element::Ice, Element::Light}) {
            FishConfig fish = _rows[i];
            fish.Id += EnumUtil::Name(element);
            fish.HasSpecialVariant = false;
            fish.Element = element;
            fish.Rarity = Rarity::Legendary;
            fish.Rank += 100;
            fish.MaxSpeed *= 1.25f;
            fish.FishPower = 16;
            _rows.push_back(std::move(fish));
        }
    }
}

bool FishFilterDatabase::SatisfiesFilter(const FishConfig& fishConfig, const FishFilterConfig& filter) {
    const bool rarities[] = {false, filter.Common, filter.Uncommon, filter.Rare, filter.Epic, filter.Legendary};
    const bool elements[] = {false, filter.Dark, filter.Electric, filter.Fire, filter.Grass, filter.Ice, filter.Light};
    if (fishConfig.SpecialFish())
        return size_t(fishConfig.Element) < std::size(elements) && elements[size_t(fishConfig.Element)];
    return size_t(fishConfig.Rarity) < std::size(rarities) && rarities[size_t(fishConfig.Rarity)];
}

void FishFilterDatabase::Generate() {
    for (FishFilterConfig& filter : _rows) {
        std::vector<std::string> chosen;
        auto add = [&chosen](const std::string& id) {
            if (!id.empty() && std::ranges::find(chosen, id) == chosen.end()) chosen.push_back(id);
        };
        for (const FishConfig& fish : _fishDB.GetConfigs()) {
            bool isNear = (filter.WorldID.empty() || fish.WorldId == filter.WorldID) &&
                          (filter.RegionID.empty() || fish.RegionId == filter.RegionID);
            if (isNear && SatisfiesFilter(fish, filter)) add(fish.Id);
        }
        for (const std::string& id : filter.FishIDs) {
            bool isKnown = std::ranges::any_of(_fishDB.GetConfigs(), [&](auto& fish) { return fish.Id == id; });
            if (!isKnown) LogError("Invalid fishID '" + id + "' in filter '" + filter.FilterID + "'");
            add(id);
        }
        filter.FishIDs = std::move(chosen);
        if (filter.FishIDs.empty()) LogError("FishFilter " + filter.FilterID + " doesn't match any fish");
        if (filter.FishIDs.size() > 100) LogWarning("FishFilter " + filter.FilterID + " matched over 100 fish");
    }
}

void GameStageDatabase::Generate() {
    auto check = [this](const char* id, const char* message) {
        if (std::ranges::none_of(_rows, [id](auto& stage) { return stage.Id == id; }))
            LogError(FormatText(message, {id}));
    };
    check(TutorialGameStageID, "Tutorial game stage is missing from database (expected game stage with ID: {0})");
    check(AdventureFirstGameStageID,
          "Firstadventure game stage is missing from database (expected game stage with ID: {0})");
}

}
