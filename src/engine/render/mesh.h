// Triangles with colours, in the space of the object that draws them.
#pragma once

#include "engine/vector.h"

namespace tidewake {

struct Vertex {
    Vec2 Position;
    Vec2 Uv; // from the texture's lower left corner
    class Color Color;
    uint8_t Mode = 0; // for shaders that draw several kinds of triangles at once, such as text
};

struct Mesh {
    std::vector<Vertex> Vertices;
    std::vector<uint16_t> Indices; // three per triangle, in clockwise or counter-clockwise order

    void Clear() {
        Vertices.clear();
        Indices.clear();
    }
    void AddQuad(Vec2 min, Vec2 max, Vec2 uvMin, Vec2 uvMax, Color color) {
        auto first = uint16_t(Vertices.size());
        Vertices.push_back({min, uvMin, color});
        Vertices.push_back({{max.X, min.Y}, {uvMax.X, uvMin.Y}, color});
        Vertices.push_back({max, uvMax, color});
        Vertices.push_back({{min.X, max.Y}, {uvMin.X, uvMax.Y}, color});
        for (int i : {0, 1, 2, 0, 2, 3}) Indices.push_back(uint16_t(first + i));
    }
    Bounds LocalBounds() const {
        Bounds bounds;
        for (const Vertex& vertex : Vertices) bounds.Add(vertex.Position);
        return bounds;
    }
};

}
