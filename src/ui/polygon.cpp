#include "ui/polygon.h"

#include "engine/scene.h"

namespace tidewake {

const MaterialRef& Polygon::GetDefaultMaterial() {
    static const auto material = std::make_shared<Material>("Quillfen/Sprite");
    return material;
}

Polygon& Polygon::Create(MaterialRef material, std::vector<Vec2> vertices, std::span<const Vec2> uvs,
                         std::vector<uint16_t> triangles) {
    return NewChild<Polygon>(Scene::Current().Root()).Setup(std::move(material), vertices, uvs, std::move(triangles));
}

Polygon& Polygon::Setup(MaterialRef material, std::span<const Vec2> vertices, std::span<const Vec2> uvs,
                        std::vector<uint16_t> triangles) {
    Shape.Indices = std::move(triangles);
    return UpdatePolygon(std::move(material), vertices, uvs);
}

void Polygon::SetColor(Color color) {
    _color = color;
    for (Vertex& vertex : Shape.Vertices) vertex.Color = color;
}

Polygon& Polygon::UpdatePolygon(MaterialRef material, std::span<const Vec2> vertices, std::span<const Vec2> uvs) {
    Shape.Vertices.clear();
    for (size_t i = 0; i < vertices.size(); ++i)
        Shape.Vertices.push_back({vertices[i], i < uvs.size() ? uvs[i] : Vec2{}, _color});
    return UpdateMaterial(std::move(material));
}

Polygon& Polygon::UpdateMaterial(MaterialRef material) {
    SetSharedMaterial(std::move(material));
    return *this;
}

Quad& Quad::Create(MaterialRef material) {
    static constexpr Vec2 CORNERS[] = {{-0.5f, -0.5f}, {0.5f, -0.5f}, {0.5f, 0.5f}, {-0.5f, 0.5f}};
    static constexpr Vec2 UVS[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    auto& quad = NewChild<Quad>(Scene::Current().Root());
    quad.Setup(std::move(material), CORNERS, UVS, {2, 1, 0, 3, 2, 0});
    return quad;
}

}
