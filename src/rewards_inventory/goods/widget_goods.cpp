#include "rewards_inventory/goods/widget_goods.h"

#include "app/session/inline_sprites.h"
#include "common/enum_util.h"
#include "rewards_inventory/goods/goods_styles.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_settings.h"

namespace tidewake {

namespace {

constexpr Color NOT_OWNED{0.2f, 0.2f, 0.2f, 1};
constexpr const char* LICENSE_ICON = "Icons/licenseAdventureVIPPrefab";

const StyleRef IconAmount = OrvelStyle::On(GoodsCountStyle(), [](OrvelStyleData& data, const OrvelWidgetState&) {
    data.FontName = OrvelSettings::FontMediumLabel;
});

}

template<class T> T& WidgetGoods::New(uint16_t hashedId) {
    auto& widget = OrvelUtil::Create<T>(OrvelSettings::DefaultStyle());
    widget._hashedId = hashedId;
    return widget;
}

OrvelIcon& WidgetGoods::MakeIcon(const std::string& icon, SizeRef margin) {
    auto& made = OrvelIcon::Create(icon);
    made.SetStyle(WidgetGoodsIconStyle()).SetMargin(std::move(margin));
    return made;
}

void WidgetGoods::MakeTile(const Look& look, const std::string& icon, Rarity rarity, const std::string& amount) {
    SetStyle(GoodsBackgroundStyle()).SetConstraint(OrvelConstraint::Square);
    _rarityLight = &Add(CreateRarityLight(rarity));
    _tileIcon = &Add(MakeIcon(icon, Fluid(0.2f)));
    _rarityLabel =
        &Add(OrvelLabel::Create(GoodsRarityTitleStyle(rarity), "txt_rarity" + std::string(EnumUtil::Name(rarity))));
    _countLabel = &Add(OrvelLabel::Create(GoodsCountStyle(), amount));
    SetAmountLabelMargin(Fixed(look.CountMargin), Fixed(0.1f));
}

void WidgetGoods::MakeCompact(const Look& look, const std::string& icon, int amount) {
    auto &plus = OrvelLabel::Create("+"), &count = OrvelLabel::Create(std::to_string(amount));
    auto& tile = OrvelSpacer::Create(GoodsBackgroundStyle(), Fluid(3));
    tile.SetConstraint(OrvelConstraint::Square);
    tile.Add(MakeIcon(icon, Fluid(look.CompactMargin)));
    plus.SetAlignment(OrvelAlign::Right).SetSize(Fluid(look.CompactPlus));
    count.SetAlignment(OrvelAlign::Left).SetSize(Fluid(3));
    Add(Row(plus, tile, count));
}

void WidgetGoods::MakeIconWithAmount(const std::string& icon, std::optional<int> amount) {
    SetConstraint(OrvelConstraint::Square);
    auto& picture = Add(MakeIcon(icon, Fluid(0.2f)));
    if (!amount) return;
    _countLabel = &picture.Add(OrvelLabel::Create(IconAmount, std::to_string(*amount)));
    SetAmountLabelMargin(Fixed(-0.2f), Fixed(-0.5f));
}

void WidgetGoods::SetAmount(const std::string& amount) {
    if (_countLabel) _countLabel->SetText(amount);
}

void WidgetGoods::RemoveIconBackground() {
    SetStyle(WidgetGoodsIconStyle());
    if (_rarityLight) std::exchange(_rarityLight, nullptr)->Destroy();
}
void WidgetGoods::RemoveAllButIcon() {
    ClearBackground();
    if (_rarityLight) std::exchange(_rarityLight, nullptr)->Destroy();
    if (_rarityLabel) std::exchange(_rarityLabel, nullptr)->Destroy();
    if (_countLabel) std::exchange(_countLabel, nullptr)->Destroy();
}
void WidgetGoods::SetIconMargin(SizeRef margin) {
    if (_tileIcon) _tileIcon->SetMargin(std::move(margin));
}
void WidgetGoods::SetRarityLabelMargin(SizeRef horizontal, SizeRef vertical) {
    if (_rarityLabel) _rarityLabel->SetMargin(std::move(horizontal), std::move(vertical));
}
void WidgetGoods::SetAmountLabelMargin(SizeRef horizontal, SizeRef vertical) {
    if (_countLabel) _countLabel->SetMargin(std::move(horizontal), std::move(vertical));
}

// ---- Bait

static constexpr float BAIT_COUNT_MARGIN = 0.55f;

WidgetGoodsBait& WidgetGoodsBait::CreateInventory(BaitItem bait, const BaitConfig* config) {
    auto& widget = CreateReward(config, bait.Amount);
    widget._isInfinite = config && config->IsInfinite;
    widget.UpdateBait(bait);
    return widget;
}

WidgetGoodsBait& WidgetGoodsBait::CreateReward(const BaitConfig* config, int amount) {
    auto& widget = New<WidgetGoodsBait>(config ? config->HashedId() : 0);
    if (config)
        widget.MakeTile({.CountMargin = BAIT_COUNT_MARGIN}, config->GetMenuPrefabPath(), config->Rarity,
                        std::to_string(amount));
    return widget;
}

WidgetGoodsBait& WidgetGoodsBait::CreateRewardCompact(const BaitConfig* config, const GoodsItem& item) {
    auto& widget = New<WidgetGoodsBait>(item.ID);
    if (config) widget.MakeCompact({.CompactPlus = 3, .CompactMargin = 0.1f}, config->GetMenuPrefabPath(), item.Amount);
    return widget;
}

WidgetGoodsBait& WidgetGoodsBait::CreateIcon(const BaitConfig* config, std::optional<int> amount) {
    auto& widget = New<WidgetGoodsBait>(config ? config->HashedId() : 0);
    if (config) widget.MakeIconWithAmount(config->GetMenuPrefabPath(), amount);
    return widget;
}

void WidgetGoodsBait::UpdateBait(BaitItem bait) {
    if (bait.HashedId == _hashedId)
        SetAmount(_isInfinite ? std::string(InlineSprites::Infinity) : std::to_string(bait.Amount));
}

// ---- Power-ups

WidgetGoodsPowerUp& WidgetGoodsPowerUp::CreateInventory(const GoodsItem& item, const PowerUpConfig* config) {
    return CreateReward(config, item.Amount);
}

WidgetGoodsPowerUp& WidgetGoodsPowerUp::CreateReward(const PowerUpConfig* config, int amount) {
    auto& widget = New<WidgetGoodsPowerUp>(config ? config->HashedId() : 0);
    if (config) widget.MakeTile({}, config->GetPrefabPath(), config->RarityVisual, std::to_string(amount));
    return widget;
}

WidgetGoodsPowerUp& WidgetGoodsPowerUp::CreateRewardCompact(const PowerUpConfig* config, const GoodsItem& item) {
    auto& widget = New<WidgetGoodsPowerUp>(item.ID);
    if (config) widget.MakeCompact({}, config->GetPrefabPath(), item.Amount);
    return widget;
}

WidgetGoodsPowerUp& WidgetGoodsPowerUp::CreateIcon(const PowerUpConfig* config, std::optional<int> amount) {
    auto& widget = New<WidgetGoodsPowerUp>(config ? config->HashedId() : 0);
    if (config) widget.MakeIconWithAmount(config->GetPrefabPath(), amount);
    return widget;
}

void WidgetGoodsPowerUp::UpdateGoods(const GoodsItem& item) {
    if (item.ID == _hashedId) SetAmount(std::to_string(item.Amount));
}

// ---- Chests

WidgetGoodsChest& WidgetGoodsChest::CreateIcon(const ChestConfig* config, std::optional<int> amount) {
    auto& widget = New<WidgetGoodsChest>(config ? config->HashedID() : 0);
    if (!config) return widget;
    auto& place = widget.Add(OrvelSpacer::Create());
    place.SetConstraint(OrvelConstraint::Square);
    place.Add(widget.MakeIcon(config->GetPrefabPath(), Fixed(0)));
    if (!amount) return widget;
    widget._countLabel = &place.Add(OrvelLabel::Create(GoodsCountStyle(), std::to_string(*amount)));
    widget.SetAmountLabelMargin(Fixed(0.5f), Fixed(0.1f));
    return widget;
}

WidgetGoodsChest& WidgetGoodsChest::CreateReward(const ChestConfig* config, int amount) {
    auto& widget = CreateIcon(config, amount);
    widget.SetPadding(Fluid(0.1f));
    if (amount == 1) widget.SetAmount("");
    return widget;
}

WidgetGoodsChest& WidgetGoodsChest::CreateRewardCompact(const ChestConfig* config, const GoodsItem& item) {
    if (item.Amount <= 1) return CreateIcon(config);
    auto& widget = New<WidgetGoodsChest>(item.ID);
    if (config) widget.MakeCompact({.CompactMargin = 0.1f}, config->GetPrefabPath(), item.Amount);
    return widget;
}

// ---- Gear

WidgetGoodsGear& WidgetGoodsGear::CreateInventory(const GearConfig* config, bool isOwned) {
    auto& widget = New<WidgetGoodsGear>(config ? config->HashedId() : 0);
    if (!config) return widget;
    widget.SetStyle(GoodsBackgroundStyle()).SetConstraint(OrvelConstraint::Square);
    auto& icon = widget.Add(OrvelIcon::Create(config->GetMenuPrefabPath()));
    icon.SetMargin(Fixed(1));
    icon.SetColor(isOwned ? WHITE : NOT_OWNED);
    return widget;
}

WidgetGoodsGear& WidgetGoodsGear::CreateReward(const GearConfig* config, int) {
    auto& widget = New<WidgetGoodsGear>(config ? config->HashedId() : 0);
    if (!config) return widget;
    // Show no amount: gear isn't counted, because each kit is unique.
    widget.MakeTile({}, config->GetMenuPrefabPath(), config->Rarity, "");
    widget.SetIconMargin(Fluid(0.1f));
    return widget;
}

WidgetGoodsGear& WidgetGoodsGear::CreateRewardCompact(const GearConfig* config, const GoodsItem& item) {
    auto& widget = New<WidgetGoodsGear>(item.ID);
    if (config) widget.MakeCompact({.CompactPlus = 3, .CompactMargin = 0.1f}, config->GetMenuPrefabPath(), item.Amount);
    return widget;
}

WidgetGoodsGear& WidgetGoodsGear::CreateIcon(const GearConfig* config) {
    auto& widget = New<WidgetGoodsGear>(config ? config->HashedId() : 0);
    if (config) widget.Add(widget.MakeIcon(config->GetMenuPrefabPath(), Fixed(0)));
    return widget;
}

// ---- VIP pass

WidgetGoodsLicense& WidgetGoodsLicense::CreateIcon() {
    auto& widget = New<WidgetGoodsLicense>(uint16_t(LicenseID::AdventureVIP));
    widget.SetConstraint(OrvelConstraint::Square);
    widget.Add(OrvelIcon::Create(LICENSE_ICON)).SetMargin(Fixed(1));
    return widget;
}

WidgetGoodsLicense& WidgetGoodsLicense::CreateInventory(bool isOwned) {
    auto& widget = CreateIcon();
    if (!isOwned) static_cast<OrvelIcon*>(widget.GetChilds().front())->SetColor(NOT_OWNED);
    return widget;
}

WidgetGoodsLicense& WidgetGoodsLicense::CreateReward(int) {
    auto& widget = CreateIcon();
    widget.GetChilds().front()->SetMargin(Fluid(0.1f));
    return widget;
}

WidgetGoodsLicense& WidgetGoodsLicense::CreateRewardCompact(const GoodsItem& item) {
    auto& widget = New<WidgetGoodsLicense>(item.ID);
    widget.MakeCompact({.CompactPlus = 3, .CompactMargin = 0.1f}, LICENSE_ICON, item.Amount);
    return widget;
}

}
