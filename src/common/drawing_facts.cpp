#include "common/drawing_facts.h"

#include "engine/device/files.h"

namespace tidewake {

JsonNode DrawingFacts::Of(const char* kind) {
    static const JsonDocument facts(Files::Read(Files::AssetsFolder() + "/pictures/parts.json").value_or("{}"));
    return facts.Root().Member(kind);
}

JsonNode DrawingFacts::Of(const char* kind, const char* name) {
    JsonNode all = Of(kind);
    return all ? all.Member(name) : JsonNode();
}

Vec2 DrawingFacts::Point(JsonNode node, Vec2 otherwise) {
    if (!node) return otherwise;
    std::vector<JsonNode> numbers = node.Items();
    double x = otherwise.X, y = otherwise.Y;
    if (numbers.size() == 2) numbers[0].Read(x), numbers[1].Read(y);
    return {float(x), float(y)};
}

}
