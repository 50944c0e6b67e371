#include "ui/orvel_material_cache.h"

#include "engine/log.h"
#include "engine/resources.h"

namespace tidewake {

void OrvelMaterialCache::OnCreate() {
    CacheMaterial(GrayscaleShaderName, std::make_shared<Material>(GrayscaleShaderName));
}

MaterialRef OrvelMaterialCache::Get(const std::string& path) {
    if (path.empty()) return nullptr;
    if (auto found = _cachedMaterials.find(path); found != _cachedMaterials.end()) return found->second;
    if (auto texture = Resources::FindTexture(path)) return GetFromTexture(texture);
    LogWarning("Unable to load material or texture from path : " + path);
    return nullptr;
}

void OrvelMaterialCache::CacheMaterial(const std::string& path, MaterialRef material) {
    if (!material) return LogWarning("Unable to load material or texture from path : " + path);
    _cachedMaterials[path] = std::move(material);
}

MaterialRef OrvelMaterialCache::GetFromTexture(const std::shared_ptr<Texture>& texture) {
    if (!texture) return nullptr;
    MaterialRef& material = _cachedMaterials[texture->Name()];
    if (!material) material = std::make_shared<Material>("Quillfen/Sprite");
    material->SetMainTexture(texture);
    return material;
}

MaterialRef OrvelMaterialCache::GetMaskedVariant(const MaterialRef& material, int maskId) {
    if (material && material->IsAdditive())
        return GetMaterialVariant(material, "Quillfen/SpriteMaskedAdditive", maskId, 0);
    bool gray = material == _cachedMaterials[GrayscaleShaderName];
    return GetMaterialVariant(material, gray ? "Quillfen/SpriteMaskedGrayscale" : "Quillfen/SpriteMasked", maskId, 0);
}

MaterialRef OrvelMaterialCache::GetMaskVariant(const MaterialRef& material, int maskId, int parentMaskId) {
    return GetMaterialVariant(material, parentMaskId ? "Quillfen/SpriteMaskedMask" : "Quillfen/SpriteMask", maskId,
                              parentMaskId);
}

MaterialRef OrvelMaterialCache::GetMaterialVariant(const MaterialRef& material, const std::string& shader, int maskId,
                                                   int parentMaskId) {
    if (!material) return nullptr;
    // Before storing variants of another material, remove the variants of materials that no longer exist, such as the
    // materials of photos.
    if (!_cachedMaskMaterials.contains(material->Id()))
        std::erase_if(_cachedMaskMaterials, [](auto& known) { return known.second.Source.expired(); });
    Variants& variants = _cachedMaskMaterials[material->Id()];
    variants.Source = material;
    MaterialRef& variant = variants.ByMask[maskId];
    if (!variant) {
        variant = std::make_shared<Material>(*material);
        if (variant->Kind() != ShaderKind::Text) variant->SetShader(shader); // texts keep their own shader
        variant->SetNumber("_Stencil", float(maskId));
        variant->SetNumber("_ParentStencil", float(parentMaskId));
        variant->SetNumber("_StencilComp", 4);
    }
    return variant;
}

}
