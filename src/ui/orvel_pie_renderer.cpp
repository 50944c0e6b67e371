#include "ui/orvel_pie_renderer.h"

#include "engine/scene.h"
#include "ui/orvel_material_cache.h"
#include "ui/polygon.h"

namespace tidewake {

OrvelRenderer& OrvelPieRendererDescriptor::CreateRendererInstance(OrvelMaterialCache& materialCache) const {
    auto& renderer = MaterialPath.empty() ? OrvelPieRenderer::Create(Color, 1)
                                          : OrvelPieRenderer::Create(materialCache.Get(MaterialPath), 1);
    renderer.SetColor(Color);
    return renderer;
}

OrvelPieRenderer& OrvelPieRenderer::Create(class Color color, float fill) {
    auto& renderer = Create(Polygon::GetDefaultMaterial(), fill);
    renderer.SetColor(color);
    return renderer;
}

OrvelPieRenderer& OrvelPieRenderer::Create(MaterialRef material, float fill) {
    auto& renderer = NewChild<OrvelPieRenderer>(tidewake::Scene::Current().Root());
    renderer.Object().SetName("Pie");
    renderer._renderer = &renderer.Object().Add<MeshRenderer>();
    renderer._renderer->SetSharedMaterial(std::move(material));
    renderer.SetFill(fill);
    return renderer;
}

void OrvelPieRenderer::SetFill(float fill) {
    fill = std::clamp(fill, 0.f, 1.f);
    if (fill == _fill) return;
    _fill = fill;
    constexpr int TRIANGLES = 32;
    Mesh& mesh = _renderer->Shape;
    mesh.Clear();
    auto rim = [fill](float share) {
        float angle = -PI / 2 - 2 * PI * share * fill;
        return Vec2{std::cos(angle), std::sin(angle)} / 2;
    };
    for (int k = 0; k < TRIANGLES; ++k) {
        float t = float(k) / TRIANGLES, next = float(k + 1) / TRIANGLES;
        mesh.Vertices.push_back({{0, 0}, {t, 0}, _color});
        mesh.Vertices.push_back({rim(next), {t, 1}, _color});
        mesh.Vertices.push_back({rim(t), {t, 1}, _color});
        for (int i = 0; i < 3; ++i) mesh.Indices.push_back(uint16_t(3 * k + i));
    }
}

void OrvelPieRenderer::SetColor(class Color color) {
    if (color == _color) return;
    _color = color;
    for (Vertex& vertex : _renderer->Shape.Vertices) vertex.Color = color;
}

void OrvelPieRenderer::Render() {
    Object().SetScale({DrawnWidth(), DrawnHeight(), 1});
    Object().SetPosition({_rect.X, _rect.Y, 0});
}

}
