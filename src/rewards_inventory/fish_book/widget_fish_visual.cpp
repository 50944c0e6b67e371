#include "rewards_inventory/fish_book/widget_fish_visual.h"

#include "common/file_util.h"
#include "hud/widgets/widget_rarity.h"
#include "ui/orvel_extension.h"
#include "ui/orvel_material_cache.h"
#include "ui/orvel_settings.h"

namespace tidewake {

WidgetFishVisual& WidgetFishVisual::Create(const FishConfig& fish, bool isCaught, float starSize) {
    auto& widget = OrvelUtil::Create<WidgetFishVisual>(OrvelSettings::DefaultStyle());
    widget.Add(OrvelIcon::Create("Icons/fishWaterPrefab")).SetMargin(Fluid(0.04f));
    widget._drawing = &widget.Add(OrvelPrefab::Create(fish.GetMenuPrefabPath()));
    widget._drawing->SetMargin(Fluid(0.1f));
    widget.SetCaught(isCaught);
    auto& stars = WidgetRarity::Create(fish.Rarity, starSize);
    stars.SetSize(Fixed(float(fish.Rarity) * starSize));
    auto& overlay =
        widget.Add(Column(OrvelSpacer::Create(3), Row(OrvelSpacer::Create(), stars, OrvelSpacer::Create())));
    overlay.SetPadding(OrvelSize::Default(), Fluid(0.05f)).SetZOffset(-0.5f);
    return widget;
}

void WidgetFishVisual::Jump() { DOBerp(*_drawing, 1.5f, 0.5f); }

OrvelIcon* CreateFishPhoto(const std::string& pictureName) {
    std::optional<Image> photo = FileUtil::LoadTexture(pictureName);
    if (!photo) return nullptr;
    static int count = 0; // makes texture names unique: a newer photo may have the same file name
    auto material = std::make_shared<Material>(OrvelMaterialCache::SpriteNoAlhaShaderName);
    material->SetMainTexture(
        Texture::Create(pictureName + " " + std::to_string(++count), photo->Width, photo->Height, photo->Pixels));
    auto& icon = OrvelIcon::Create(OrvelQuadRenderer::Create(material));
    icon.SetConstraint(OrvelConstraint::Square);
    return &icon;
}

}
