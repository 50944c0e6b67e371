#include "rewards_inventory/fish_book/widget_fish_visual.h"

#include "common/file_util.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_rarity.h"
#include "ui/orvel_extension.h"
#include "ui/orvel_material_cache.h"
#include "ui/orvel_settings.h"

namespace tidewake {

WidgetFishVisual& WidgetFishVisual::Create(const FishConfig& fish, bool isCaught, float starSize,
                                           const GameStageConfig* stage) {
    auto& widget = OrvelUtil::Create<WidgetFishVisual>(OrvelSettings::DefaultStyle());
    if (stage) widget.Add(CreateSea(*stage)).SetMargin({Fixed(0), Fixed(0.4f), Fixed(0), Fixed(0)});
    widget._drawing = &OrvelPrefab::Create(fish.GetMenuPrefabPath());
    widget._drawing->SetMargin(Fluid(stage ? 0.26f : 0.1f), Fluid(0.1f));
    widget.Add(stage && isCaught ? CreateSwimming(fish, *widget._drawing) : *widget._drawing);
    widget.SetCaught(isCaught);
    auto& stars = WidgetRarity::Create(fish.Rarity, starSize);
    stars.SetSize(Fixed(float(fish.Rarity) * starSize));
    auto& overlay =
        widget.Add(Column(OrvelSpacer::Create(3), Row(OrvelSpacer::Create(), stars, OrvelSpacer::Create())));
    overlay.SetPadding(OrvelSize::Default(), Fluid(0.05f)).SetZOffset(-0.5f);
    widget._overlay = &overlay;
    return widget;
}

void WidgetFishVisual::RaiseStars(float height) { _overlay->SetMargin({Fixed(0), Fixed(height), Fixed(0), Fixed(0)}); }

void WidgetFishVisual::Jump() { DOBerp(*_drawing, 1.5f, 0.5f); }

OrvelWidget& CreateSea(const GameStageConfig& stage) {
    auto& sea = OrvelSpacer::Create(MenuStyles::Box(
        {.Background = Slice9(stage.GetAquariumPath().c_str()), .BackgroundMargin = {Fixed(0.3f), Fixed(0.35f)}}));
    static const StyleRef frame = MenuStyles::Box({.Background = Slice9("Slice9/Slice9MatPrefab")});
    sea.Add(OrvelSpacer::Create(frame));
    return sea;
}

OrvelWidget& CreateSwimming(const FishConfig& fish, OrvelPrefab& drawing) {
    auto& water = OrvelPivot::Create({0, -0.2f, 0});
    water.Add(drawing);
    float duration = 1.2f + 0.3f * fish.GetLengthMeters(); // in seconds; large fish are slower
    DOOffset(water, {0, 0.2f, 0}, duration).Ease(Ease::InOutSine).Loop(FOREVER, Repeat::Yoyo);
    return water;
}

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
