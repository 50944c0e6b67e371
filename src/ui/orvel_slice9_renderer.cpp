#include "ui/orvel_slice9_renderer.h"

#include "engine/log.h"
#include "engine/scene.h"
#include "ui/orvel_material_cache.h"
#include "ui/orvel_settings.h"

namespace tidewake {

namespace {

// Along each axis, the picture has three parts: a border, the middle, and the other border. These are the positions of
// the parts' four edges: in the mesh, from -0.5 to 0.5, and in the texture, in pixels.
struct Cuts {
    std::array<float, 4> At, Pixel;
};

// Returns the cuts for one axis of the picture.
// size: the length at which the picture is drawn, in world units
// first, second: the two borders, in pixels
// resolution: world units per pixel
// start, length: the picture's part of the texture, in pixels
Cuts Cut(float size, float first, float second, float resolution, float start, float length) {
    // How much of each border is cut off if the two don't fit into the size. At first, only the second border is cut.
    // When half the length of both together has been cut off, the first border is cut, too.
    float borders = (first + second) * resolution;
    float paddingFirst = 0, paddingSecond = 0;
    if (size <= borders / 2) {
        paddingFirst = borders / 2 - size;
        paddingSecond = borders / 2;
    } else if (size < borders) {
        paddingSecond = borders - size;
    }
    Cuts cuts;
    cuts.At[0] = -0.5f;
    cuts.At[1] = first * resolution / size - 0.5f - paddingFirst / size;
    cuts.At[2] = cuts.At[1] + std::max(0.f, 1 - borders / size);
    cuts.At[3] = cuts.At[2] + second * resolution / size - paddingSecond / size;
    cuts.Pixel = {start, start + first - paddingFirst / resolution, start + length - second,
                  start + length - paddingSecond / resolution};
    return cuts;
}

}

OrvelRenderer& OrvelSlice9RendererDescriptor::CreateRendererInstance(OrvelMaterialCache& materialCache) const {
    auto& renderer = OrvelSlice9Renderer::Create(materialCache, Slice9Path);
    renderer.SetColor(Color);
    renderer.SetFlips(_flipX, _flipY);
    return renderer;
}

OrvelSlice9Renderer& OrvelSlice9Renderer::Create(OrvelMaterialCache& materialCache, std::string_view slice9Path) {
    auto& renderer = NewChild<OrvelSlice9Renderer>(Scene::Current().Root());
    renderer.Object().SetName("OrvelSlice9");
    return renderer.Setup(materialCache, slice9Path);
}

OrvelSlice9Renderer& OrvelSlice9Renderer::Setup(OrvelMaterialCache& materialCache, std::string_view slice9Path) {
    _materialCache = &materialCache;
    Object().SetLayer(int(OrvelSettings::UILayer::GUI));
    _sprite = GetSprite(slice9Path);
    if (!_sprite) {
        LogWarning("Unable to load sprite from slice9 path : " + std::string(slice9Path));
        return *this;
    }
    _meshRenderer = &Object().Add<MeshRenderer>();
    _meshRenderer->SetSharedMaterial(materialCache.GetFromTexture(_sprite->Texture()));
    return *this;
}

void OrvelSlice9Renderer::SetFlips(bool flipX, bool flipY) {
    _flip = {flipX != flipY ? -1.f : 1.f, flipY ? -1.f : 1.f};
    Render();
}

void OrvelSlice9Renderer::SetColor(class Color color) {
    if (color == _color) return;
    _color = color;
    Render();
}

float OrvelSlice9Renderer::GetResolution() const {
    return _sprite ? _materialCache->ReferenceRatio() / _sprite->PixelsPerUnit : 0;
}
float OrvelSlice9Renderer::GetMinimumWidth() const {
    return _sprite ? (_sprite->Borders.Left + _sprite->Borders.Right) * GetResolution() : 0;
}
float OrvelSlice9Renderer::GetMinimumHeight() const {
    return _sprite ? (_sprite->Borders.Bottom + _sprite->Borders.Top) * GetResolution() : 0;
}

void OrvelSlice9Renderer::Render() {
    if (!_meshRenderer) return;
    Mesh& mesh = _meshRenderer->Shape;
    mesh.Clear();
    float width = DrawnWidth(), height = DrawnHeight();
    Object().SetScale({width * _flip.X, height * _flip.Y, 1});
    Object().SetPosition({_rect.X, _rect.Y, 0});
    if (width <= 0 || height <= 0) return;

    const Borders& borders = _sprite->Borders;
    const Rect& pixels = _sprite->Pixels;
    Cuts x = Cut(width, borders.Left, borders.Right, GetResolution(), pixels.X, pixels.Width);
    Cuts y = Cut(height, borders.Bottom, borders.Top, GetResolution(), pixels.Y, pixels.Height);
    Vec2 page{float(_sprite->Page->Width), float(_sprite->Page->Height)};
    for (size_t row = 4; row-- > 0;)
        for (size_t column = 0; column < 4; ++column)
            mesh.Vertices.push_back(
                {{x.At[column], y.At[row]}, {x.Pixel[column] / page.X, y.Pixel[row] / page.Y}, _color});
    for (int cell : {0, 1, 2, 4, 5, 6, 8, 9, 10}) {
        if (cell == 5 && _sprite->Middle) continue;
        for (int corner : {0, 1, 4, 1, 5, 4}) mesh.Indices.push_back(uint16_t(cell + corner));
    }
    _meshRenderer->Plain.Clear();
    if (_sprite->Middle && _sprite->Middle->A > 0) // frames are empty in the middle
        _meshRenderer->Plain.AddQuad({x.At[1], y.At[1]}, {x.At[2], y.At[2]}, {}, {}, *_sprite->Middle * _color);
}

}
