#include "rewards_inventory/goods/goods_styles.h"

#include "common/mathfx.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_pivot.h"

namespace tidewake {

using State = OrvelWidgetState;

static Color WhiteOrDisabled(const State& state) {
    return state.IsInteractable() ? WHITE : OrvelSettings::ColorDisabled;
}

const StyleRef& GoodsBackgroundStyle() {
    static const StyleRef style =
        OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const State& state) {
            data.Color = WhiteOrDisabled(state);
            data.BackgroundRendererDescriptor = data.ButtonBackgroundRendererDescriptor =
                data.PressedBackgroundRendererDescriptor = data.DisabledBackgroundRendererDescriptor =
                    Slice9("Slice9/Slice9ItemDetailsPrefab", *data.Color);
        });
    return style;
}

const StyleRef& GoodsCountStyle() {
    static const StyleRef style =
        OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const State& state) {
            data.Alignment = OrvelAlign::BottomRight;
            data.FontName = OrvelSettings::FontSmallLabel;
            data.FontColor = WhiteOrDisabled(state);
        });
    return style;
}

const StyleRef& GoodsRarityTitleStyle(Rarity rarity) {
    static const auto styles = [] {
        std::array<StyleRef, int(Rarity::Legendary) + 1> all;
        for (size_t i = 0; i < all.size(); ++i)
            all[i] = OrvelStyle::On(OrvelSettings::DefaultStyle(),
                                    [color = ColorUtil::Parse(MenuConstants::ColorFromRarity(Rarity(i)))](
                                        OrvelStyleData& data, const State&) {
                                        data.Alignment = OrvelAlign::TopLeft;
                                        data.FontName = OrvelSettings::FontVerySmallLabel;
                                        data.FontColor = color;
                                        data.Margin = OrvelSpacingInfo(Fixed(0.5f), Fixed(0.3f));
                                    });
        return all;
    }();
    return styles[std::min(size_t(rarity), styles.size() - 1)];
}

const StyleRef& WidgetGoodsIconStyle() {
    static const StyleRef style =
        OrvelStyle::On(OrvelSettings::DefaultStyle(),
                       [](OrvelStyleData& data, const State& state) { data.Color = WhiteOrDisabled(state); });
    return style;
}

// Z offset of each widget between a tile and the picture of its goods. The picture is 0.1 in front of the tile, and up
// to four of these widgets are nested.
constexpr float BEHIND_PICTURE = -0.02f;

static size_t IndexOf(Rarity rarity) { return std::clamp(int(rarity), 1, int(Rarity::Legendary)) - 1; }

OrvelWidget& CreateGoodsLight(Rarity rarity) {
    constexpr std::array ICONS{"Icons/lightCommonPrefab", "Icons/lightUncommonPrefab", "Icons/lightRarePrefab",
                               "Icons/lightEpicPrefab", "Icons/lightLegendaryPrefab"};
    constexpr float RIM = 0.08f, LIP = 0.35f; // the tile's edge, in layout units
    auto& light = OrvelIcon::Create(ICONS[IndexOf(rarity)]);
    light.SetStyle(WidgetGoodsIconStyle()).SetMargin({Fixed(RIM), Fixed(LIP), Fixed(RIM), Fixed(RIM)});
    light.SetZOffset(BEHIND_PICTURE);
    return light;
}

OrvelWidget& CreateRarityStrip(Rarity rarity, float height) {
    static const auto styles = [] {
        constexpr std::array STRIPS{"Slice9/Slice9StripCommonPrefab", "Slice9/Slice9StripUncommonPrefab",
                                    "Slice9/Slice9StripRarePrefab", "Slice9/Slice9StripEpicPrefab",
                                    "Slice9/Slice9StripLegendaryPrefab"};
        std::array<StyleRef, STRIPS.size()> all;
        for (size_t i = 0; i < all.size(); ++i)
            all[i] = OrvelStyle::On(OrvelSettings::DefaultStyle(),
                                    [strip = STRIPS[i]](OrvelStyleData& data, const State& state) {
                                        data.BackgroundRendererDescriptor = Slice9(strip, WhiteOrDisabled(state));
                                    });
        return all;
    }();
    auto& strip = OrvelSpacer::Create(styles[IndexOf(rarity)], Fixed(height));
    auto& column = Column(strip, OrvelSpacer::Create());
    strip.SetZOffset(BEHIND_PICTURE);
    column.SetZOffset(BEHIND_PICTURE);
    return column;
}

OrvelWidget& CreateRarityLight(Rarity rarity) {
    constexpr float STRIP_HEIGHT = 1.35f; // layout units
    auto& place = OrvelSpacer::Create();
    place.Add(CreateGoodsLight(rarity));
    place.Add(CreateRarityStrip(rarity, STRIP_HEIGHT));
    place.SetZOffset(BEHIND_PICTURE);
    return place;
}

OrvelWidget& CreateGoodsSelector() {
    static const StyleRef style = MenuStyles::Box(
        {.Background = Slice9("Slice9/Slice9SelectorPrefab"), .Margin = OrvelSpacingInfo(Fixed(-0.8f))});
    auto& pivot = OrvelPivot::Create({0, 0, -1});
    pivot.Add(OrvelSpacer::Create(style));
    return pivot;
}

}
