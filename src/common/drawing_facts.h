// What the game must know of its drawings besides the pictures: where a fisher stands in a boat, where a rod ends.
#pragma once

#include "engine/json.h"
#include "engine/vector.h"

namespace tidewake {

struct DrawingFacts {
    static JsonNode Of(const char* kind);                   // "fisher"
    static JsonNode Of(const char* kind, const char* name); // "boats", "BoatRaft"; nothing when it is unknown
    static Vec2 Point(JsonNode node, Vec2 otherwise = {});  // [x, y] in world units
};

}
