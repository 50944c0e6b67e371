// The materials that the renderers of a canvas share, and variants of them for masking.
#pragma once

#include "engine/component.h"
#include "engine/render/material.h"

namespace tidewake {

class OrvelMaterialCache : public Component {
public:
    static constexpr const char* GrayscaleShaderName = "Quillfen/SpritesGrayscale";
    static constexpr const char* SpriteNoAlhaShaderName = "Quillfen/SpriteNoAlpha";

    float ReferenceRatio() const { return _referenceRatio; } // world units per layout unit
    void SetReferenceRatio(float referenceRatio) { _referenceRatio = referenceRatio; }

    // Returns the material cached under this path, or a material for the texture at this path. Null if there is
    // neither.
    MaterialRef Get(const std::string& path);
    void CacheMaterial(const std::string& path, MaterialRef material);
    MaterialRef GetFromTexture(const std::shared_ptr<Texture>& texture);

    MaterialRef GetMaskedVariant(const MaterialRef& material, int maskId);                 // for content inside a mask
    MaterialRef GetMaskVariant(const MaterialRef& material, int maskId, int parentMaskId); // for the mask itself
    // There is one variant per material and maskId. Later calls return it even for another shader or parentMaskId.
    MaterialRef GetMaterialVariant(const MaterialRef& material, const std::string& shader, int maskId,
                                   int parentMaskId);

protected:
    void OnCreate() override;

private:
    struct Variants {
        std::weak_ptr<Material> Source;
        std::unordered_map<int, MaterialRef> ByMask;
    };

    std::unordered_map<std::string, MaterialRef> _cachedMaterials; // by path, or by the texture's name
    std::unordered_map<int, Variants> _cachedMaskMaterials;        // by the id of the original material
    float _referenceRatio = 1;
};

}
