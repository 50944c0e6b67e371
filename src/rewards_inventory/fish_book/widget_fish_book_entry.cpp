#include "rewards_inventory/fish_book/widget_fish_book_entry.h"

#include "common/enum_util.h"
#include "common/mathfx.h"
#include "common/text_format.h"
#include "fishing/effects/special_fx_bank.h"
#include "fishing/fish_book/player_fish_book.h"
#include "gamedata/fish_util.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_particle.h"
#include "ui/orvel_extension.h"
#include "ui/orvel_settings.h"

namespace tidewake {

namespace {

using State = OrvelWidgetState;

const StyleRef& FishStyle(bool canUpgrade) {
    static const StyleRef plain = MenuStyles::Box({.Background = Slice9(OrvelSettings::Slice9Panel)}),
                          dark = MenuStyles::Box(
                              {.Background = Slice9(OrvelSettings::Slice9Panel, {0.6f, 0.6f, 0.6f, 1})});
    return canUpgrade ? dark : plain;
}
const StyleRef MistStyle = MenuStyles::Backdrop(WHITE.WithAlpha(0.25f)); // lightens the water behind silhouettes
// A frame with round corners, which covers the square corners of a photo
const StyleRef PhotoFrameStyle =
    MenuStyles::Box({.Background = Slice9("Slice9/Slice9MatPrefab"), .Margin = OrvelSpacingInfo(Fixed(-0.3f))});
const OrvelSpacingInfo PaneMargin{Fixed(0.05f), Fixed(0.2f), Fixed(0.05f), Fixed(0.05f)};
// Colours the rim of the pane
const StyleRef UpgradableStyle =
    MenuStyles::Box({.Background = Slice9("Slice9/Slice9PanePrefab", Hex(0xFFB800)), .Margin = PaneMargin});
const StyleRef NewFishStyle = MenuStyles::Text({.Font = OrvelSettings::FontSmallLabel,
                                                .Alignment = OrvelAlign::TopLeft,
                                                .Color = OrvelSettings::ColorGreenFlash,
                                                .Margin = {Fixed(0.25f), Fixed(0)},
                                                .Offset = Vec3{-0.1f, 0.5f, -0.6f}}); // above the eyes of the fish
const StyleRef QuestionStyle = MenuStyles::Text({.Font = OrvelSettings::FontMediumLabel,
                                                 .Margin = {Fixed(0.2f), Fixed(1.4f), Fixed(0), Fixed(0)},
                                                 .Offset = Vec3{0, 0, -0.6f}}); // in front of the silhouette
StyleRef BonusLevelStyle(Rarity rarity) {
    Color color = ColorUtil::Parse(MenuConstants::ColorFromRarity(rarity)).WithAlpha(0.6f);
    return OrvelStyle::On(OrvelSettings::DefaultStyle(), [color](OrvelStyleData& data, const State&) {
        data.BackgroundRendererDescriptor = Slice9("Slice9/Slice9WhiteGradientPrefab", color);
        data.BackgroundMargin = {Fixed(0.6f), Fixed(0), Fixed(0), Fixed(0)}; // covers little of the fish
        data.FontName = OrvelSettings::FontSmallLabel;
        data.Offset = Vec3{0, 0, -0.5f};
    });
}

// Returns an arrow that points up and bounces, on the meter of a fish that can be levelled up.
OrvelWidget& CreateUpgradeArrow() {
    auto& pivot = OrvelPivot::Create({0, -0.06f, 0});
    pivot.Add(OrvelIcon::Create("Icons/upgradeArrowPrefab"))
        .SetAlignment(OrvelAlign::Right)
        .SetMargin({Fixed(4.3f), Fixed(-0.9f), Fixed(3.9f), Fixed(-0.3f)});
    pivot.SetZOffset(-1.3f);
    DOOffset(pivot, {0, 0.08f, 0}, 0.4f).Ease(Ease::InOutSine).Loop(FOREVER, Repeat::Yoyo);
    return pivot;
}

}

const StyleRef& WidgetFishBookEntry::MeterStyle() {
    static const StyleRef style = OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const State&) {
        data.Padding = OrvelSpacingInfo(Fixed(0.1f));
        data.BaseRendererDescriptor = Slice9(OrvelSettings::Slice9MeterBase, Hex(0x011945));
        data.FillRendererDescriptor = Slice9(OrvelSettings::Slice9MeterFill, Hex(0x30B6F5));
        data.FullFillRendererDescriptor = Slice9(OrvelSettings::Slice9MeterFillGlow, Hex(0x36D200));
        data.MeterFullFillPadding = {-0.8f, -0.7f};
    });
    return style;
}

WidgetFishBookEntry& WidgetFishBookEntry::Create(const PlayerFishBook& fishBook, const FishConfig& config,
                                                 FishBookKind kind, const std::string& pictureName) {
    auto& widget = OrvelUtil::Create<WidgetFishBookEntry>(OrvelSettings::DefaultStyle());
    widget._fishBook = &fishBook;
    widget._fishConfig = &config;
    widget._fishBox = &OrvelSpacer::Create(FishStyle(false));
    bool isCaught = fishBook.GetByHashedId(config.HashedId()).Scale > 0;
    if (OrvelIcon* photo = kind.HasPhotos && isCaught ? CreateFishPhoto(pictureName) : nullptr) {
        widget._fishBox->SetStyle(OrvelSettings::DefaultStyle());
        widget._fishBox->Add(*photo).Add(OrvelSpacer::Create(PhotoFrameStyle));
    } else {
        auto& pane = widget._fishBox->Add(CreatePane(config));
        pane.SetMargin(PaneMargin);
        // Without this light, these fish would be hard to see: their water has the same colours.
        if (config.Rarity == Rarity::Legendary && !config.SpecialFish()) pane.Add(CreateHalo(Rarity::Common));
        widget._mystery = &pane.Add(CreatePane(config, WHITE));
        widget._mystery->Add(OrvelSpacer::Create(MistStyle)).SetMargin(Fixed(0.25f));
        widget._mystery->Add(CreateHalo(config.Rarity));
        widget._mystery->Add(OrvelLabel::Create(QuestionStyle, "?"));
        widget._fishWidget = &widget._fishBox->Add(WidgetFishVisual::CreateOnTile(config, isCaught, kind.HasUpgrades));
    }

    widget._ratingLayout = &OrvelSpacer::Create();
    auto& ratingRow = Row(OrvelSpacer::Create(3), *widget._ratingLayout);
    widget._fishBox->Add(Column(ratingRow, OrvelSpacer::Create(3))).SetZOffset(-0.6f);
    if (!kind.HasUpgrades) {
        widget.Add(*widget._fishBox);
        return widget;
    }
    widget._bonusLevelLabel = &OrvelLabel::Create(BonusLevelStyle(config.Rarity), "");
    widget._bonusLevelLabel->SetMargin(Fixed(0.25f)).SetSize(Fixed(1.5f));
    // The texts are in front of the glitter on fish that can be levelled up.
    widget._fishBox->Add(Column(OrvelSpacer::Create(), *widget._bonusLevelLabel)).SetZOffset(-0.6f);
    widget._upgradableFrame = &widget._fishBox->Add(OrvelSpacer::Create(UpgradableStyle));
    widget._upgradableFrame->SetZOffset(-0.25f); // between the pane and the fish
    widget._upgradeArrow = &widget._fishBox->Add(CreateUpgradeArrow());
    widget._bonusLevelMeter = &OrvelMeter::Create(MeterStyle(), OrvelDirection::Horizontal, 0);
    widget._bonusLevelMeter->SetSize(Fixed(1.5f));
    widget._bonusLevelMeter->SetMargin({Fixed(-0.1f), Fixed(0.3f), Fixed(0), Fixed(0)}); // above the frame of the grid
    widget._bonusLevelMeterLabel = &widget._bonusLevelMeter->Add(OrvelLabel::Create(""));
    widget._bonusLevelMeterLabel->SetMargin(Fixed(0), Fixed(0.05f));
    widget._bonusLevelMeterLabel->SetZOffset(-1.2f);
    widget.Add(Column(*widget._fishBox, *widget._bonusLevelMeter));
    widget._crown = &OrvelIcon::Create("Icons/crownPrefab");
    widget._crown->SetMargin({Fixed(-0.3f), Fixed(0.1f), Fixed(0), Fixed(0)}).SetSize(Fixed(1.5f));
    widget.Add(Column(OrvelSpacer::Create(), *widget._crown)).SetZOffset(-1.3f); // in front of the tile's edge
    return widget;
}

void WidgetFishBookEntry::UpdateFish(const FishBookEntryProfile& profile, bool isNewFish, bool canAffordUpgradeCost) {
    if (_fishWidget) {
        _fishWidget->SetCaught(profile.Scale > 0);
        _mystery->SetVisible(profile.Scale <= 0);
    }
    _ratingLayout->Clear();
    if (profile.Scale > 0) {
        std::string letter(EnumUtil::Name(FishUtil::ComputeRatingFromFactor(profile.Scale)));
        auto& grade = OrvelIcon::Create("Icons/rating" + letter + "Prefab");
        _ratingLayout->Add(grade).SetMargin(Fixed(-0.5f));
        // Small, and far in the corner, so that the fish has more space
        grade.SetOffset({0.15f, 0.1f, 0}).Pivot().SetScale({0.78f, 0.78f, 1});
    }
    if (isNewFish && !_newLabel) {
        _newLabel = &_fishBox->Add(OrvelLabel::Create(NewFishStyle, "txt_fishBookNew"));
        Highlight();
    }
    if (_bonusLevelMeter) UpdateLevel(profile, canAffordUpgradeCost);
}

void WidgetFishBookEntry::Highlight() {
    if (_light) return;
    _light = &Insert(0, CreateBurst(1.2f));
    _light->SetMargin({Fixed(0), Fixed(_bonusLevelMeter ? 1.5f : 0), Fixed(0), Fixed(0)}); // not behind the meter
    _light->SetZOffset(-0.05f);
}

void WidgetFishBookEntry::UpdateLevel(const FishBookEntryProfile& profile, bool canAffordUpgradeCost) {
    bool isMaxed = profile.Level >= MAX_LEVEL;
    if (std::exchange(_level, profile.Level) < profile.Level) Highlight();
    _bonusLevelLabel->SetText("txt_fishLevel", {profile.Level});
    int needed = isMaxed ? 0 : _fishBook->GetUpgradeFishAmountNeeded(*_fishConfig, profile.Level);
    if (isMaxed) {
        _bonusLevelMeter->SetRatio(0);
        _bonusLevelMeterLabel->SetText("MAX");
    } else if (needed > 0) {
        _bonusLevelMeter->SetRatio(std::min(1.f, float(profile.Count) / float(needed)));
        _bonusLevelMeterLabel->SetText(FormatText("{0}/{1}", {profile.Count, needed}));
    }
    _bonusLevelMeter->SetVisible(!isMaxed && (profile.Level > 0 || profile.Count > 0));

    bool canUpgrade = canAffordUpgradeCost && _bonusLevelMeter->Ratio() >= 1;
    _fishBox->SetStyle(FishStyle(canUpgrade));
    _upgradableFrame->SetVisible(canUpgrade);
    _upgradeArrow->SetVisible(canUpgrade);
    _crown->SetVisible(isMaxed);
    if (_fishWidget) _fishWidget->SetLeaping(canUpgrade);
    if (canUpgrade && !_upgradableFX) {
        _upgradableFX =
            &_fishBox->Add(WidgetParticle::Create(&SpecialFXBank::Instance().FishUpgradeAvailableFX, {0, -1, -0.8f}));
        _upgradableFX->Play();
    } else if (!canUpgrade && _upgradableFX) {
        std::exchange(_upgradableFX, nullptr)->Destroy();
    }
}

}
