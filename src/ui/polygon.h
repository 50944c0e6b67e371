#pragma once

#include "engine/render/mesh_renderer.h"

namespace tidewake {

// A mesh whose vertices all have the same colour.
class Polygon : public MeshRenderer {
public:
    static const MaterialRef& GetDefaultMaterial(); // shared by all polygons without a material of their own

    static Polygon& Create(MaterialRef material, std::vector<Vec2> vertices, std::span<const Vec2> uvs,
                           std::vector<uint16_t> triangles);
    Polygon& Setup(MaterialRef material, std::span<const Vec2> vertices, std::span<const Vec2> uvs,
                   std::vector<uint16_t> triangles);
    void SetColor(Color color);
    Polygon& UpdatePolygon(MaterialRef material, std::span<const Vec2> vertices, std::span<const Vec2> uvs);
    Polygon& UpdateMaterial(MaterialRef material);

private:
    Color _color;
};

// The unit square around its origin.
class Quad : public Polygon {
public:
    static Quad& Create(MaterialRef material = GetDefaultMaterial());
};

}
