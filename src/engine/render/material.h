// How triangles are drawn: a shader by name, a texture, a colour, and the stencil state.
#pragma once

#include "engine/render/texture.h"
#include "engine/vector.h"

namespace tidewake {

// How drawing uses the stencil buffer.
struct StencilState {
    enum class Role : uint8_t { Off, Mask, NestedMask, Content };
    Role Does = Role::Off;
    uint8_t Id = 0;     // for a mask: its own id; for content: the id of the mask around it
    uint8_t Parent = 0; // for a nested mask: the id of the mask around it
    bool IsMask() const { return Does == Role::Mask || Does == Role::NestedMask; }
    bool operator==(const StencilState&) const = default;
};

// The shader programs. Several of the shader names below may use the same program.
enum class ShaderKind : uint8_t { Sprite, Plain, Mask, Gray, Opaque, Silhouette, Text, COUNT };

class Material {
public:
    // Names of the shaders:
    //   Quillfen/Sprite, Sprites/Default   texture times colour; plain colour without a texture
    //   Quillfen/SpriteMask                the same, and its shape becomes a mask
    //   Quillfen/SpriteMaskedMask          the same, for a mask inside another one
    //   Quillfen/SpriteMasked              draws only inside its mask
    //   Quillfen/SpritesGrayscale, Quillfen/SpriteMaskedGrayscale
    //   Quillfen/SpriteNoAlpha             opaque, whatever the alpha of the texture
    //   Quillfen/SpriteSilhouette          the shape of the texture in a single colour
    //   Quillfen/SpriteAdditive, Quillfen/SpriteMaskedAdditive   adds light to what lies behind
    //   Text                               distance fields; see engine/text
    explicit Material(std::string shader);
    Material(const Material& other); // a copy has an id of its own
    Material& operator=(const Material&) = delete;

    int Id() const { return _id; } // never used twice

    const std::string& Shader() const { return _shader; }
    void SetShader(std::string shader);

    const std::shared_ptr<Texture>& MainTexture() const { return _texture; }
    void SetMainTexture(std::shared_ptr<Texture> texture) { _texture = std::move(texture); }
    const std::shared_ptr<Texture>& FontTexture() const { return _font; } // second texture, for glyphs
    void SetFontTexture(std::shared_ptr<Texture> texture) { _font = std::move(texture); }
    Vec2 TextureScale() const { return _textureScale; }
    void SetTextureScale(Vec2 scale) { _textureScale = scale; }
    Color Tint() const { return _tint; }
    void SetTint(Color tint) { _tint = tint; }

    // Numbers by name. Only two names have an effect: "_Stencil" is the id of a mask, and "_ParentStencil" the id of
    // the mask around it. They set the stencil state.
    float Number(std::string_view name) const; // 0 if it was never set
    void SetNumber(std::string_view name, float value);

    const StencilState& Stencil() const { return _stencil; }
    ShaderKind Kind() const { return _kind; }

    bool IsAdditive() const { return _additive; }

private:
    void UpdateStencil();

    int _id;
    std::string _shader;
    std::shared_ptr<Texture> _texture, _font;
    Vec2 _textureScale{1, 1};
    Color _tint;
    std::vector<std::pair<std::string, float>> _numbers;
    StencilState _stencil;
    ShaderKind _kind = ShaderKind::Sprite;
    bool _additive = false;
};

using MaterialRef = std::shared_ptr<Material>;

}
