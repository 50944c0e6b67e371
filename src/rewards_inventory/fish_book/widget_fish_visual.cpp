#include "rewards_inventory/fish_book/widget_fish_visual.h"

#include "common/file_util.h"
#include "common/mathfx.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "fishing/effects/special_fx_bank.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_particle.h"
#include "hud/widgets/widget_rarity.h"
#include "ui/orvel_extension.h"
#include "ui/orvel_material_cache.h"
#include "ui/orvel_settings.h"

namespace tidewake {

namespace {

struct Water {
    const char* Picture;
    Color Light;         // colours the sea floor
    Color Shade = WHITE; // darkens the water behind small pictures of fish that have the same colour as the water
};
// Special fish have the water of their element, others that of their rarity.
const Water& WaterOf(const FishConfig& fish) {
    static const Water Common{"Icons/waterCommonPrefab", WHITE};
    static const std::map<Rarity, Water> Rarities = {
        {Rarity::Uncommon, {"Icons/waterUncommonPrefab", Hex(0xD8ECFF)}},
        {Rarity::Rare, {"Icons/waterRarePrefab", Hex(0xA8D8B0)}},
        {Rarity::Epic, {"Icons/waterEpicPrefab", Hex(0xB088F0)}},
        {Rarity::Legendary, {"Icons/waterLegendaryPrefab", Hex(0xFFD890)}},
    };
    static const std::map<Element, Water> Elements = {
        {Element::Dark, {"Icons/waterDarkPrefab", Hex(0x8468C8)}},
        {Element::Electric, {"Icons/waterElectricPrefab", Hex(0x9C94F0)}},
        {Element::Fire, {"Icons/waterFirePrefab", Hex(0xE08878), Hex(0x6A4FA0)}},
        {Element::Grass, {"Icons/waterGrassPrefab", Hex(0xB8E0A0), Hex(0x3A7890)}},
        {Element::Ice, {"Icons/waterIcePrefab", Hex(0xB8D8FF), Hex(0x8898D0)}},
        {Element::Light, {"Icons/waterLightPrefab", Hex(0xFFC8E0), Hex(0xA878B8)}},
    };
    if (auto water = Elements.find(fish.Element); water != Elements.end()) return water->second;
    auto water = Rarities.find(fish.Rarity);
    return water == Rarities.end() ? Common : water->second;
}

}

// Returns by how many degrees the picture of a fish is tilted in small frames. Slender fish fill them better like that.
static float TiltOf(const FishConfig& fish) {
    const Picture* picture = Resources::FindPicture(fish.GetMenuPrefabPath());
    return picture ? std::clamp(12 * (picture->Pixels.Width / picture->Pixels.Height - 1.2f), 0.f, 26.f) : 0;
}

// Returns the picture of a fish, tilted with the head up.
static OrvelPrefab& CreatePosed(const FishConfig& fish) {
    const Picture* picture = Resources::FindPicture(fish.GetMenuPrefabPath());
    if (!picture) return OrvelPrefab::Create(fish.GetMenuPrefabPath());
    SceneObject& holder = Scene::Current().Root().NewChild("Fish");
    SceneObject& drawing = NewChild<SpriteRenderer>(holder).Setup(picture).Object();
    drawing.SetRotation(-TiltOf(fish));
    drawing.SetPosition(-BoundsWithin(holder).Center());
    return OrvelPrefab::Create(holder);
}

WidgetFishVisual& WidgetFishVisual::Create(const FishConfig& fish, bool isCaught, float starSize,
                                           const GameStageConfig* stage) {
    auto& widget = OrvelUtil::Create<WidgetFishVisual>(OrvelSettings::DefaultStyle());
    if (stage) widget.Add(CreateSea(*stage, fish)).SetMargin({Fixed(0), Fixed(0.4f), Fixed(0), Fixed(0)});
    widget._fish = &fish;
    widget._drawing = stage ? &OrvelPrefab::Create(fish.GetMenuPrefabPath()) : &CreatePosed(fish);
    widget._drawing->SetMargin(Fluid(stage ? 0.26f : 0.1f), Fluid(0.1f));
    if (stage) {
        if (!isCaught) widget.Add(CreateHalo(fish.Rarity)).SetMargin(Fluid(0.2f), Fixed(0.3f));
        widget._drawing->SetZOffset(-0.2f); // in front of the sea floor
        widget.Add(isCaught ? CreateSwimming(fish, *widget._drawing) : *widget._drawing);
    } else {
        widget._drawing->SetZOffset(-0.2f); // in front of the light behind unknown fish
        widget.Add(*widget._drawing);
    }
    widget.SetCaught(isCaught);
    auto& stars = WidgetRarity::Create(fish.Rarity, starSize);
    stars.SetSize(Fixed(float(fish.Rarity) * starSize));
    auto& overlay =
        widget.Add(Column(OrvelSpacer::Create(3), Row(OrvelSpacer::Create(), stars, OrvelSpacer::Create())));
    overlay.SetPadding(OrvelSize::Default(), Fluid(0.05f)).SetZOffset(-0.5f);
    widget._overlay = &overlay;
    return widget;
}

void WidgetFishVisual::SetCaught(bool isCaught) { _drawing->SetColor(isCaught ? WHITE : BLACK); }

void WidgetFishVisual::FillTile(bool isCaught, bool hasLevel) {
    if (isCaught) {
        // Caught fish stick out of the frame, because they are hard to tell apart if small. They are further to the
        // left, because the grade is at the right. A tilted picture may be larger, because its corners are empty.
        float corner = 0.015f * TiltOf(*_fish);
        float bottom = hasLevel ? 1.2f : 0.6f;
        auto place = [corner, bottom](OrvelPrefab& drawing, float x, float y) {
            drawing.SetMargin({Fixed(-0.7f - corner / 2 + y), Fixed(bottom + 0.1f - corner - y),
                               Fixed(-0.4f - corner + x), Fixed(-0.25f - corner - x)});
        };
        place(*_drawing, 0, 0);
        auto& shadow = Add(CreatePosed(*_fish));
        place(shadow, 0.1f, 0.18f);
        shadow.SetColor(Hex(0x3A1B10).WithAlpha(0.3f));
        shadow.SetZOffset(-0.19f); // behind the fish
    } else if (hasLevel) {
        _drawing->SetMargin({Fixed(0.4f), Fixed(1.2f), Fixed(0.4f), Fixed(0.4f)});
    }
    if (hasLevel) _overlay->SetMargin({Fixed(0), Fixed(0.95f), Fixed(0), Fixed(0)});
}

void WidgetFishVisual::Jump() {
    const SpecialFXBank& effects = SpecialFXBank::Instance();
    DOBerp(*_drawing, 1.5f, 0.5f);
    for (const FXTemplate* effect : {&effects.ImpactFX[3], &effects.GearUpgradeFX})
        Add(WidgetParticle::Create(effect, {0, 0, -0.1f})).Play(); // between the water and the fish
}

OrvelWidget& CreateSea(const GameStageConfig& stage, const FishConfig& fish) {
    const Water& water = WaterOf(fish);
    auto layer = [](DescriptorRef picture) -> OrvelWidget& {
        return OrvelSpacer::Create(
            MenuStyles::Box({.Background = std::move(picture), .BackgroundMargin = {Fixed(0.3f), Fixed(0.35f)}}));
    };
    auto& sea = layer(Sprite(water.Picture, WHITE, OrvelStretch::Full));
    sea.Add(layer(Slice9(stage.GetReefPath().c_str(), water.Light)));
    static const StyleRef frame = MenuStyles::Box({.Background = Slice9("Slice9/Slice9MatPrefab")});
    sea.Add(OrvelSpacer::Create(frame));
    return sea;
}

OrvelWidget& CreatePane(const FishConfig& fish, std::optional<Color> light) {
    auto& pane = OrvelSpacer::Create(MenuStyles::Box(
        {.Background = Sprite(WaterOf(fish).Picture, light.value_or(WaterOf(fish).Shade), OrvelStretch::Full),
         .BackgroundMargin = OrvelSpacingInfo(Fixed(0.25f))}));
    static const StyleRef rim = MenuStyles::Box({.Background = Slice9("Slice9/Slice9PanePrefab")});
    pane.Add(OrvelSpacer::Create(rim));
    return pane;
}

OrvelWidget& CreateHalo(Rarity rarity) {
    constexpr float TINT = 0.5f; // share of the rarity's colour, which would be too strong by itself
    Color light =
        rarity <= Rarity::Common ? WHITE : Lerp(WHITE, ColorUtil::Parse(MenuConstants::ColorFromRarity(rarity)), TINT);
    return OrvelSpacer::Create(MenuStyles::Box({.Background = Sprite("Icons/mysteryPrefab", light, OrvelStretch::Full),
                                                .BackgroundMargin = OrvelSpacingInfo(Fixed(0.25f))}));
}

OrvelWidget& CreateSwimming(const FishConfig& fish, OrvelPrefab& drawing) {
    auto& water = OrvelPivot::Create({0, -0.2f, 0});
    water.Add(drawing);
    float duration = 1.2f + 0.3f * fish.GetLengthMeters(); // in seconds; large fish are slower
    DOOffset(water, {0, 0.2f, 0}, duration).Ease(Ease::InOutSine).Loop(FOREVER, Repeat::Yoyo);
    return water;
}

OrvelWidget& CreateBurst(float overhang) {
    auto& burst = OrvelPivot::Create();
    burst.Add(OrvelIcon::Create("Icons/bannerBurstPrefab")).SetMargin(Fixed(-overhang));
    Tweens::Between(burst, 12, 0.f, 360.f, [&burst](float angle) { burst.SetRotation(angle); })
        .Ease(Ease::Linear)
        .Loop();
    return burst;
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
