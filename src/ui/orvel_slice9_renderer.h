// A picture that can be stretched to any rectangle while its corners keep their size. Nearly all panels and buttons are
// drawn this way.
#pragma once

#include "engine/render/mesh_renderer.h"
#include "ui/orvel_renderer.h"

namespace tidewake {

class OrvelSlice9RendererDescriptor : public OrvelRendererDescriptor {
public:
    explicit OrvelSlice9RendererDescriptor(std::string path, class Color color = WHITE, bool flipX = false,
                                           bool flipY = false)
        : OrvelRendererDescriptor(color)
        , Slice9Path(std::move(path))
        , _flipX(flipX)
        , _flipY(flipY) {}
    std::string GetId() const override { return Slice9Path; }
    OrvelRenderer& CreateRendererInstance(OrvelMaterialCache& materialCache) const override;

    std::string Slice9Path;

private:
    bool _flipX, _flipY;
};

class OrvelSlice9Renderer : public OrvelRenderer {
public:
    static OrvelSlice9Renderer& Create(OrvelMaterialCache& materialCache, std::string_view slice9Path);
    OrvelSlice9Renderer& Setup(OrvelMaterialCache& materialCache, std::string_view slice9Path);
    // flipX mirrors the picture from left to right. flipY doesn't mirror it, but rotates it by 180 degrees.
    void SetFlips(bool flipX, bool flipY);

    Renderer* GetRenderer() const override { return _meshRenderer; }
    void SetColor(class Color color) override;
    void Render() override;

    float GetResolution() const; // world units per pixel of the picture
    float GetMinimumWidth() const;
    float GetMinimumHeight() const;

private:
    OrvelMaterialCache* _materialCache = nullptr;
    MeshRenderer* _meshRenderer = nullptr;
    const Picture* _sprite = nullptr;
    Vec2 _flip{1, 1};
};

}
