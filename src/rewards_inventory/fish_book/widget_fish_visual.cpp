#include "rewards_inventory/fish_book/widget_fish_visual.h"

#include "common/enum_util.h"
#include "common/file_util.h"
#include "common/mathfx.h"
#include "common/text_format.h"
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
    const char* Find;    // what lies on the sea floor; see FindOf
    Color Light;         // colours the sea floor
    Color Shade = WHITE; // darkens the water behind small pictures of fish that have the same colour as the water
};
// Special fish have the water of their element, others that of their rarity.
const Water& WaterOf(const FishConfig& fish) {
    static const Water Common{"Icons/waterCommonPrefab", "Icons/findCommon", WHITE};
    static const std::map<Rarity, Water> Rarities = {
        {Rarity::Uncommon, {"Icons/waterUncommonPrefab", "Icons/findUncommon", Hex(0xD8ECFF)}},
        {Rarity::Rare, {"Icons/waterRarePrefab", "Icons/findRare", Hex(0xA8D8B0)}},
        {Rarity::Epic, {"Icons/waterEpicPrefab", "Icons/findEpic", Hex(0xB088F0)}},
        {Rarity::Legendary, {"Icons/waterLegendaryPrefab", "Icons/findLegendaryPrefab", Hex(0xFFD890)}},
    };
    static const std::map<Element, Water> Elements = {
        {Element::Dark, {"Icons/waterDarkPrefab", "Icons/findDarkPrefab", Hex(0x8468C8)}},
        {Element::Electric, {"Icons/waterElectricPrefab", "Icons/findElectricPrefab", Hex(0x9C94F0)}},
        {Element::Fire, {"Icons/waterFirePrefab", "Icons/findFirePrefab", Hex(0xE08878), Hex(0x6A4FA0)}},
        {Element::Grass, {"Icons/waterGrassPrefab", "Icons/findGrassPrefab", Hex(0xB8E0A0), Hex(0x3A7890)}},
        {Element::Ice, {"Icons/waterIcePrefab", "Icons/findIcePrefab", Hex(0xB8D8FF), Hex(0x8898D0)}},
        {Element::Light, {"Icons/waterLightPrefab", "Icons/findLightPrefab", Hex(0xFFC8E0), Hex(0xA878B8)}},
    };
    if (auto water = Elements.find(fish.Element); water != Elements.end()) return water->second;
    auto water = Rarities.find(fish.Rarity);
    return water == Rarities.end() ? Common : water->second;
}

// True if each world has its own light and its own find in the water of this fish. The waters of legendary and special
// fish are the same in all worlds.
bool DependsOnWorld(const FishConfig& fish) { return !fish.SpecialFish() && fish.Rarity < Rarity::Legendary; }
std::string FindOf(const FishConfig& fish) {
    return WaterOf(fish).Find + (DependsOnWorld(fish) ? StringUtil::UppercaseFirst(fish.WorldId) : "");
}
Color SunlightOf(const FishConfig& fish) {
    static const std::map<std::string, Color> Worlds = {
        {"world2", Hex(0xA8D0F8)}, {"world3", Hex(0xB0FFF0)}, {"world4", Hex(0x7894F0)}};
    auto light = Worlds.find(fish.WorldId);
    return DependsOnWorld(fish) && light != Worlds.end() ? light->second : WHITE;
}

// The size of the fish book's tiles on a phone, in layout units. On larger tiles, the margins around fish are the same.
constexpr Vec2 TILE{4.65f, 4.5f};

// The part of a tile that a fish may fill, in layout units from the tile's lower left corner
struct TileSpace {
    Bounds Box;
    float Corner = INFINITY; // the largest sum of X and Y, which keeps the upper right corner free
};

struct Pose {
    float Tilt = 0; // in degrees; lifts the head
    OrvelSpacingInfo Margin;
};

// Returns the pose in which a fish is as large as this space allows.
Pose FindPose(const Picture& picture, const TileSpace& space) {
    std::vector<Vec2> outline;
    for (const Vertex& vertex : picture.Shape.Vertices) outline.push_back(vertex.Position);
    Vec2 low = picture.Corner(), high = low + picture.Size();
    if (outline.empty()) // the picture is a rectangle, in which most fish leave the corners empty
        for (Vec2 point : {Vec2{0.2f, 0}, {0.8f, 0}, {1, 0.2f}, {1, 0.8f}, {0.8f, 1}, {0.2f, 1}, {0, 0.8f}, {0, 0.2f}})
            outline.push_back({Lerp(low.X, high.X, point.X), Lerp(low.Y, high.Y, point.Y)});

    Vec2 room = space.Box.Size();
    float cornerRoom = space.Corner - space.Box.Min.X - space.Box.Min.Y, largest = 0;
    Pose pose;
    bool isSlender = picture.Pixels.Width > 2 * picture.Pixels.Height; // and would look dull if it were level
    for (float tilt = isSlender ? 15 : 0; tilt <= 24; tilt += 3) {
        auto turn = [c = std::cos(tilt * DEGREES), s = std::sin(tilt * DEGREES)](Vec2 p) {
            return Vec2{p.X * c + p.Y * s, p.Y * c - p.X * s};
        };
        Bounds shape, frame;
        float corner = -INFINITY; // like TileSpace::Corner
        for (Vec2 point : outline) {
            Vec2 turned = turn(point);
            shape.Add(turned);
            corner = std::max(corner, turned.X + turned.Y);
        }
        corner -= shape.Min.X + shape.Min.Y;
        float scale = std::min({room.X / shape.Size().X, room.Y / shape.Size().Y, cornerRoom / corner});
        if (scale <= largest) continue;
        largest = scale;

        Vec2 rest = room - shape.Size() * scale;
        float cornerRest = cornerRoom - corner * scale;
        float x = std::min(rest.X, cornerRest) / 2, y = std::min(rest.Y / 2, cornerRest - x);
        Vec2 pivot = space.Box.Min + Vec2{x, y} - shape.Min * scale;
        for (Vec2 point : {low, {low.X, high.Y}, high, {high.X, low.Y}}) frame.Add(pivot + turn(point) * scale);
        pose = {tilt,
                {Fixed(TILE.Y - frame.Max.Y), Fixed(frame.Min.Y), Fixed(frame.Min.X), Fixed(TILE.X - frame.Max.X)}};
    }
    return pose;
}

OrvelPrefab& CreatePosed(const Picture& picture, const Pose& pose) {
    SceneObject& holder = Scene::Current().Root().NewChild("Fish");
    SceneObject& drawing = NewChild<SpriteRenderer>(holder).Setup(&picture).Object();
    drawing.SetRotation(-pose.Tilt);
    drawing.SetPosition(-BoundsWithin(holder).Center());
    auto& posed = OrvelPrefab::Create(holder);
    posed.SetMargin(pose.Margin);
    return posed;
}

}

WidgetFishVisual& WidgetFishVisual::Create(const FishConfig& fish, bool isCaught, const GameStageConfig& stage) {
    auto& widget = OrvelUtil::Create<WidgetFishVisual>(OrvelSettings::DefaultStyle());
    widget.Add(CreateSea(stage, fish)).SetMargin({Fixed(0), Fixed(0.4f), Fixed(0), Fixed(0)});
    if (!isCaught) widget.Add(CreateHalo(fish.Rarity)).SetMargin(Fluid(0.2f), Fixed(0.3f));
    widget._drawing = &widget.Add(OrvelPrefab::Create(fish.GetMenuPrefabPath()));
    widget._drawing->SetMargin({Fluid(0.07f), Fluid(0.2f), Fluid(0.2f), Fluid(0.2f)}); // above the stars
    widget._drawing->SetZOffset(-0.4f); // in front of the sea floor and of the effects in Jump()
    widget.SetCaught(isCaught);
    widget.AddStars(fish.Rarity, 1.25f);
    return widget;
}

WidgetFishVisual& WidgetFishVisual::CreateOnTile(const FishConfig& fish, bool isCaught, bool hasLevel) {
    auto& widget = OrvelUtil::Create<WidgetFishVisual>(OrvelSettings::DefaultStyle());
    const Picture* picture = Resources::GetPicture(fish.GetMenuPrefabPath());
    float bottom = hasLevel ? 1.6f : 1.1f; // above most of the stars
    // A caught fish fills the space between its grade and its stars.
    TileSpace space = isCaught ? TileSpace{{{0.15f, bottom}, {TILE.X - 0.15f, TILE.Y - 0.1f}}, TILE.X + TILE.Y - 1.5f}
                               : TileSpace{{{0.4f, bottom + 0.1f}, {TILE.X - 0.4f, TILE.Y - 0.3f}}};
    Pose pose = FindPose(*picture, space);
    widget._body = &widget.Add(OrvelPivot::Create());
    widget._body->SetZOffset(-0.2f); // in front of the light behind unknown fish
    if (isCaught) {
        auto& shadow = widget._body->Add(OrvelPivot::Create({0.07f, -0.1f, 0}));
        shadow.Add(CreatePosed(*picture, pose)).SetColor(Hex(0x3A1B10).WithAlpha(0.3f));
        shadow.SetZOffset(0);
        float phase = float(fish.HashedId() % 100) / 100;
        Tweens::Between(*widget._body, 3, phase, phase + 1, [&widget](float time) { widget.Swim(time); })
            .Ease(Ease::Linear)
            .Loop();
    }
    widget._drawing = &widget._body->Add(CreatePosed(*picture, pose));
    widget.SetCaught(isCaught);
    auto& stars = widget.AddStars(fish.Rarity, 0.75f);
    if (hasLevel) stars.SetMargin({Fixed(0), Fixed(0.95f), Fixed(0), Fixed(0)});
    return widget;
}

OrvelWidget& WidgetFishVisual::AddStars(Rarity rarity, float size) {
    auto& stars = WidgetRarity::Create(rarity, size);
    stars.SetSize(Fixed(float(rarity) * size));
    auto& overlay = Add(Column(OrvelSpacer::Create(3), Row(OrvelSpacer::Create(), stars, OrvelSpacer::Create())));
    overlay.SetPadding(OrvelSize::Default(), Fluid(0.05f)).SetZOffset(-0.5f);
    return overlay;
}

void WidgetFishVisual::SetCaught(bool isCaught) { _drawing->SetColor(isCaught ? WHITE : BLACK); }

void WidgetFishVisual::Swim(float time) {
    float wave = std::sin(time * 2 * PI), moment = time - std::floor(time);
    float leap = _leaps && moment < 0.25f ? std::sin(moment * 4 * PI) : 0;
    _body->SetOffset({0, 0.04f * wave, 0});
    _body->SetRotation(1.5f * wave - 6 * leap);
    _body->SetScale({1 + 0.1f * leap, 1 + 0.1f * leap, 1});
}

void WidgetFishVisual::Jump() {
    const SpecialFXBank& effects = SpecialFXBank::Instance();
    DOBerp(*_drawing, 1.5f, 0.5f);
    for (const FXTemplate* effect : {&effects.ImpactFX[3], &effects.GearUpgradeFX})
        Add(WidgetParticle::Create(effect, {0, 0, -0.1f})).Play(); // between the water and the fish
}

// Returns bubbles that rise from the middle of the widget or, for special fish, the motes of their element.
static OrvelWidget& CreateMotes(Element element) {
    constexpr int COUNT = 3;
    auto& water = OrvelSpacer::Create();
    water.SetZOffset(0); // otherwise, the motes would rise in front of the tiles in the fish book
    for (int i = 0; i < COUNT; ++i) {
        auto& mote = water.Add(OrvelPivot::Create());
        mote.SetZOffset(0);
        mote.Add(OrvelIcon::Create(element == Element::None ? "Particles/bubble"
                                                            : "Particles/mote" + std::string(EnumUtil::Name(element))))
            .SetMargin(Fluid(0.44f + 0.015f * float(i)));
        auto rise = [&mote, start = float(i) / COUNT](float time) {
            float way = std::fmod(time + start, 1.f), size = std::min({1.f, 6 * way, 4 * (1 - way)});
            mote.SetOffset(
                {0.12f * mote.ZoneWidth() * std::sin(6 * (way + start)), 0.75f * way * mote.ZoneHeight(), 0});
            mote.SetScale({size, size, 1});
        };
        Tweens::Between(mote, 7, 0.f, 1.f, rise).Ease(Ease::Linear).Loop();
    }
    return water;
}

OrvelWidget& CreateSea(const GameStageConfig& stage, const FishConfig& fish, float findWidth) {
    const Water& water = WaterOf(fish);
    auto layer = [](DescriptorRef picture) -> OrvelWidget& {
        return OrvelSpacer::Create(
            MenuStyles::Box({.Background = std::move(picture), .BackgroundMargin = {Fixed(0.3f), Fixed(0.35f)}}));
    };
    auto& sea = layer(Sprite(water.Picture, SunlightOf(fish), OrvelStretch::Full));
    sea.Add(layer(Slice9(stage.GetReefPath().c_str(), water.Light)));
    if (findWidth > 0) {
        auto& place = sea.Add(OrvelSpacer::Create());
        place.SetMargin({Fluid(0.5f), Fixed(0.9f), Fluid(1 - findWidth), Fixed(0.7f)});
        place.SetZOffset(0); // otherwise, the find would cover a fish that isn't caught yet
        place.Add(OrvelIcon::Create(FindOf(fish))).SetAlignment(OrvelAlign::BottomRight);
        place.Add(CreateMotes(fish.Element));
    }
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

OrvelWidget& CreateDistantFish(const std::vector<const FishConfig*>& fish) {
    auto& water = OrvelSpacer::Create();
    water.SetZOffset(0.15f); // so that the fish are behind the sea floor

    auto phase = float(fish.front()->HashedId() % 6); // so that not all sections look alike
    for (int i = 0; i < 3; ++i) {
        auto& drawing = OrvelPrefab::Create(fish[size_t(i) % fish.size()]->GetMenuPrefabPath());
        drawing.SetColor(Hex(0x0E3158).WithAlpha(0.2f));
        float y = 0.25f * float(i);
        drawing.SetMargin({Fluid(0.05f + y), Fluid(0.5f - y), Fluid(0.33f), Fluid(0.33f)});
        auto& path = water.Add(OrvelPivot::Create());
        path.Add(drawing);
        auto glide = [&path, start = phase + 2.3f * float(i)](float turn) { // back and forth; the pictures face left
            path.SetOffset({0.32f * path.ZoneWidth() * std::cos(turn + start), 0, 0});
            path.SetScale({std::clamp(6 * std::sin(turn + start), -1.f, 1.f), 1, 1});
        };
        Tweens::Between(path, 24 + 5 * float(i), 0.f, 2 * PI, glide).Ease(Ease::Linear).Loop();
    }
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
