#include "gamedata/fish_collisions_database.h"

#include "common/drawing_facts.h"
#include "common/text_format.h"
#include "gamedata/fish_database.h"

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

}
