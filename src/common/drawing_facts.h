// Facts about the drawings that the pictures themselves don't contain, such as where a fisher stands in a boat or where
// a rod ends.
#pragma once

#include "engine/json.h"
#include "engine/vector.h"

namespace tidewake {

struct DrawingFacts {
    static JsonNode Of(const char* kind);                   // all facts of a kind, such as "fisher"
    static JsonNode Of(const char* kind, const char* name); // such as "boats", "BoatRaft"; an empty node if unknown
    static Vec2 Point(JsonNode node, Vec2 otherwise = {});  // reads a point [x, y], in world units
};

}
