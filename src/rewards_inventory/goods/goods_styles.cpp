#include "rewards_inventory/goods/goods_styles.h"

#include "common/mathfx.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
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

OrvelWidget& CreateGoodsSelector() {
    static const StyleRef style = MenuStyles::Box(
        {.Background = Slice9("Slice9/Slice9SelectorPrefab"), .Margin = OrvelSpacingInfo(Fixed(-0.8f))});
    auto& pivot = OrvelPivot::Create({0, 0, -1});
    pivot.Add(OrvelSpacer::Create(style));
    return pivot;
}

}
