#include "rewards_inventory/goods/widget_goods_loot.h"

#include "app/session/inline_sprites.h"
#include "common/enum_util.h"
#include "common/text_format.h"
#include "rewards_inventory/goods/goods_styles.h"
#include "ui/orvel_extension.h"
#include "ui/orvel_settings.h"

namespace tidewake {

static const StyleRef RewardAmount =
    OrvelStyle::On(GoodsCountStyle(), [](OrvelStyleData& data, const OrvelWidgetState&) {
        data.FontName = OrvelSettings::FontMediumLabel;
    });

static WidgetGoodsLoot& New() { return OrvelUtil::Create<WidgetGoodsLoot>(OrvelSettings::DefaultStyle()); }

void WidgetGoodsLoot::AddIcon(const LootConfig* config, const std::string& warningDetail) {
    if (!config) return LogWarning("WidgetGoodsLoot can't display the loot icon. LootConfig is null" + warningDetail);
    _icon = &Add(OrvelIcon::Create(config->GetPrefabPath()));
    _icon->SetMargin(Fixed(-0.4f)).SetAlignment(OrvelAlign::Left);
}

WidgetGoodsLoot& WidgetGoodsLoot::CreateInventory(LootItem loot, const LootConfig* config) {
    auto& widget = New();
    widget._loot = loot;
    widget._labelAnimType = AnimType::Lerp;
    widget.AddIcon(config, ". LootId = " + std::string(EnumUtil::Name(loot.Id)));
    widget._label = &widget.Add(OrvelLabel::Create(""));
    constexpr float ICON = 2.4f; // space for the icon, so that large amounts don't overlap it
    widget._label->SetMargin({Fluid(0.1f), Fluid(0.1f), Fixed(ICON), Fixed(0.5f)}).SetAlignment(OrvelAlign::Right);
    widget.SetLabel(loot.Amount);
    return widget;
}

WidgetGoodsLoot& WidgetGoodsLoot::CreateReward(const LootConfig* config, int amount) {
    auto& widget = New();
    if (!config) return widget;
    widget._loot = {config->Id, amount};
    widget.SetConstraint(OrvelConstraint::Square);
    widget._icon = &widget.Add(OrvelIcon::Create(config->GetPrefabPath()));
    widget._icon->SetStyle(WidgetGoodsIconStyle()).SetMargin(Fluid(0.2f));
    widget._label = &widget._icon->Add(OrvelLabel::Create(RewardAmount, ""));
    widget._label->SetMargin(Fixed(-0.2f), Fixed(-0.5f));
    widget.SetLabel(amount);
    return widget;
}

WidgetGoodsLoot& WidgetGoodsLoot::CreateRewardCompact(const GoodsItem& item) {
    auto& widget = New();
    widget.Add(
        OrvelLabel::Create(FormatText("+{0}{1:N0}", {InlineSprites::FromGoods(item.GoodsType, item.ID), item.Amount})));
    return widget;
}

WidgetGoodsLoot& WidgetGoodsLoot::CreateIcon(const LootConfig* config) {
    auto& widget = New();
    widget.AddIcon(config, "");
    return widget;
}

void WidgetGoodsLoot::SetLabel(int amount) {
    _displayedAmount = amount;
    if (_label) _label->SetText(FormatText("{0:N0}", {amount}));
}

void WidgetGoodsLoot::SetLabelStyle(StyleRef style) {
    if (_label) _label->SetStyle(std::move(style));
}

void WidgetGoodsLoot::RefreshLoot(LootItem newInventory, bool isNews) {
    if (newInventory.Id != _loot.Id) return;
    int before = std::exchange(_loot, newInventory).Amount;
    if (before == _loot.Amount || !_label) return;
    if (!isNews) return SetLabel(_loot.Amount);
    auto does = [this](AnimType type) { return int(_labelAnimType) & int(type); };
    if (does(AnimType::Berp)) DOBerp(*_label, 2.5f, 0.3f);
    if (!does(AnimType::Lerp)) return SetLabel(_loot.Amount);
    constexpr float SECONDS = 0.5f;
    _amountTweener.Kill(); // the new animation continues from the number on the screen
    _amountTweener =
        Tweens::Between(*this, SECONDS, _displayedAmount, _loot.Amount, [this](int amount) { SetLabel(amount); });
}

}
