#include "engine/render/material.h"

#include "engine/log.h"

namespace tidewake {

namespace {

struct ShaderEntry {
    const char* Name;
    ShaderKind Kind = ShaderKind::Sprite;
    StencilState::Role Role = StencilState::Role::Content;
    bool Additive = false;
};

constexpr ShaderEntry SHADERS[] = {
    {"Quillfen/Sprite"},
    {"Quillfen/SpriteMasked"},
    {"Sprites/Default"},
    {"Quillfen/SpriteMask", ShaderKind::Mask, StencilState::Role::Mask},
    {"Quillfen/SpriteMaskedMask", ShaderKind::Mask, StencilState::Role::NestedMask},
    {"Quillfen/SpritesGrayscale", ShaderKind::Gray},
    {"Quillfen/SpriteMaskedGrayscale", ShaderKind::Gray},
    {"Quillfen/SpriteNoAlpha", ShaderKind::Opaque},
    {"Quillfen/SpriteSilhouette", ShaderKind::Silhouette},
    {"Quillfen/SpriteAdditive", ShaderKind::Sprite, StencilState::Role::Content, true},
    {"Quillfen/SpriteMaskedAdditive", ShaderKind::Sprite, StencilState::Role::Content, true},
    {"Text", ShaderKind::Text},
};

const ShaderEntry* FindShader(std::string_view name) {
    for (const ShaderEntry& shader : SHADERS)
        if (name == shader.Name) return &shader;
    return nullptr;
}

int lastId = 0;

}

Material::Material(std::string shader) : _id(++lastId) { SetShader(std::move(shader)); }

Material::Material(const Material& other)
    : _id(++lastId)
    , _shader(other._shader)
    , _texture(other._texture)
    , _font(other._font)
    , _textureScale(other._textureScale)
    , _tint(other._tint)
    , _numbers(other._numbers)
    , _stencil(other._stencil)
    , _kind(other._kind)
    , _additive(other._additive) {}

void Material::SetShader(std::string shader) {
    const ShaderEntry* entry = FindShader(shader);
    if (!entry) {
        LogWarning("There is no shader \"" + shader + "\"");
        entry = &SHADERS[0];
    }
    _shader = std::move(shader);
    _kind = entry->Kind;
    _additive = entry->Additive;
    UpdateStencil();
}

float Material::Number(std::string_view name) const {
    for (auto& [key, value] : _numbers)
        if (key == name) return value;
    return 0;
}

void Material::SetNumber(std::string_view name, float value) {
    auto found = std::find_if(_numbers.begin(), _numbers.end(), [&](auto& number) { return number.first == name; });
    if (found != _numbers.end())
        found->second = value;
    else
        _numbers.emplace_back(name, value);
    UpdateStencil();
}

void Material::UpdateStencil() {
    auto id = uint8_t(Number("_Stencil"));
    _stencil = {};
    if (id)
        _stencil = {FindShader(_shader) ? FindShader(_shader)->Role : StencilState::Role::Content, id,
                    uint8_t(Number("_ParentStencil"))};
}

}
