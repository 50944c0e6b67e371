#pragma once

#include "engine/render/mesh_renderer.h"
#include "ui/orvel_renderer.h"

namespace tidewake {

// A disc that is filled up to a fraction, clockwise from the bottom.
class OrvelPieRenderer : public OrvelRenderer {
public:
    static OrvelPieRenderer& Create(class Color color, float fill);
    static OrvelPieRenderer& Create(MaterialRef material, float fill);

    void SetFill(float fill);
    Renderer* GetRenderer() const override { return _renderer; }
    void SetColor(class Color color) override;
    void Render() override;

private:
    MeshRenderer* _renderer = nullptr;
    float _fill = -1;
};

class OrvelPieRendererDescriptor : public OrvelRendererDescriptor {
public:
    explicit OrvelPieRendererDescriptor(class Color color = WHITE, std::string materialPath = "")
        : OrvelRendererDescriptor(color)
        , MaterialPath(std::move(materialPath)) {}
    std::string GetId() const override { return "Pie"; }
    OrvelRenderer& CreateRendererInstance(OrvelMaterialCache& materialCache) const override;

    std::string MaterialPath;
};

}
