#include "rewards_inventory/rewards/reward_reveal_view.h"

#include "app/session/game_context.h"
#include "common/localization.h"
#include "engine/log.h"
#include "engine/render/sprite_renderer.h"
#include "engine/resources.h"
#include "fishing/effects/special_fx_bank.h"
#include "gamedata/game_databases.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_horizontal_spacer.h"
#include "hud/widgets/widget_particle.h"
#include "hud/widgets/widget_rarity.h"
#include "rewards_inventory/goods/widget_goods_helper.h"
#include "ui/orvel_button.h"
#include "ui/orvel_extension.h"

namespace tidewake {

namespace {

constexpr float STAR_SIZE = 3, REWARD_SIZE = 10; // layout units

const StyleRef BackgroundStyle = MenuStyles::Backdrop(OrvelSettings::DarkMask);
const StyleRef TitleStyle = MenuStyles::Text({.Font = OrvelSettings::FontVeryBigLabel,
                                              .Alignment = OrvelAlign::Bottom,
                                              .Gradient = OrvelSettings::DefaultGradient});
StyleRef EffectStyle(const char* font) { // invisible until the effect is revealed
    return MenuStyles::Text({.Font = font, .Color = WHITE.WithAlpha(0)});
}
const StyleRef PrimaryDescriptionStyle = EffectStyle(OrvelSettings::FontMediumParagraph),
               PrimaryEffectValueStyle = EffectStyle(OrvelSettings::FontBigCleanLabel),
               DescriptionStyle = EffectStyle(OrvelSettings::FontSmallParagraph),
               EffectValueStyle = EffectStyle(OrvelSettings::FontMediumCleanLabel);
// Returns the style of a wooden plate, which keeps an effect readable in front of the rays.
StyleRef PlateOf(const char* slice, float side) {
    return MenuStyles::Box({.Background = Slice9(slice),
                            .Padding = {Fluid(0.2f), Fluid(0.08f), Fixed(1.2f), Fixed(1.2f)},
                            .Margin = {Fixed(-0.1f), Fixed(-0.1f), Fixed(4), Fixed(4)},
                            .BackgroundMargin = {Fixed(0), Fixed(0), Fixed(-side), Fixed(-side)}});
}
const StyleRef PrimaryPlateStyle = PlateOf("Slice9/Slice9RibbonPlatePrefab", 1.25f), // wider by its ribbon
    PlateStyle = PlateOf("Slice9/Slice9DarkPlatePrefab", 0);

// Adds a picture that isn't part of the layout, so that animations can move it freely.
SceneObject& ShowPicture(const std::string& path, SceneObject& parent) {
    SceneObject& shown = NewChild<SpriteRenderer>(parent).Setup(Resources::GetPicture(path)).Object();
    shown.SetLayer(parent.Layer());
    return shown;
}

}

RewardRevealView& RewardRevealView::Create(GameMenuContext& context, const ChestConfig* chest,
                                           const GoodsInventory& rewards, const Kit* kit) {
    auto& view = OrvelView::Create<RewardRevealView>(context.Canvas());
    view.DisableNotchPadding();
    view._context = &context;
    view._chest = chest;
    view._background = &view.Add(OrvelSpacer::Create(BackgroundStyle));

    view._titleLabel = &OrvelLabel::Create(TitleStyle, chest ? chest->Title() : "");
    view._titleLabel->SetSize(Fixed(4)).SetVisible(!kit && !rewards.IsEmpty());
    view._rarityLayout = &OrvelLayout::Create(OrvelDirection::Horizontal);
    view._rarityLayout->SetSize(Fixed(3));
    view._rarityLayout->Add(OrvelSpacer::Create());
    view._gridRewards = &OrvelDynamicGrid::Create(OrvelDirection::Vertical, 2, REWARD_SIZE);
    auto& rewardsPlace = OrvelSpacer::Create(5);
    rewardsPlace.Add(*view._gridRewards).SetMargin(Fixed(-2), Fixed(0)); // wider, because gear in the middle is larger
    view._boxTarget = &OrvelSpacer::Create(3);
    view._descriptionLayout = &view._boxTarget->Add(OrvelLayout::Create(OrvelDirection::Vertical));
    view._descriptionLayout->SetPadding(Fixed(1)).SetMargin({Fixed(-4), Fixed(0), Fixed(0), Fixed(0)});
    view._buttonsLayout = &OrvelLayout::Create(OrvelDirection::Horizontal);
    view._buttonsLayout->SetSize(Fixed(6)).SetPadding(Fixed(1));
    view._buttonsLayout->Add(OrvelButton::Create("txt_lootBoxContinueButton", {0})).AddCallback([&view] {
        if (auto done = std::exchange(view._onDone, {})) done();
    });
    view._buttonsLayout->SetVisible(false);
    view.Add(WidgetHorizontalSpacer::Create(OrvelSettings::DefaultStyle(), 32))
        .Add(Column(OrvelSpacer::Create(kit ? 1.f : 2.f), *view._titleLabel, *view._rarityLayout, rewardsPlace,
                    *view._boxTarget, *view._buttonsLayout))
        .SetPadding(Fixed(1));

    view.PrepareGoods(rewards);
    if (kit) view.PrepareKit(*kit);
    view._gridRewards->SetItemsPerSectionCount(std::clamp(int(view._rewards.size()), 2, 3));
    if (kit || view._rewards.size() == 1) view.ShowMainReward(view._rewards.back());
    return view;
}

void RewardRevealView::AddReward(int place, OrvelWidget& shown, std::string title, std::optional<Rarity> stars) {
    auto& holder = OrvelSpacer::Create();
    holder.Add(OrvelPivot::Create({0, 0, -2})).Add(shown);
    holder.SetVisible(false);
    _gridRewards->Insert(place, holder);
    _rewards.push_back({&holder, std::move(title), stars});
}

void RewardRevealView::PrepareGoods(const GoodsInventory& rewards) {
    for (const GoodsItem& item : rewards) {
        const GearConfig* gear = _context->Game().Databases().GearDB().GetConfigByHashedId(item.ID);
        if (gear) LogWarning("Chest will show a gear without the Kit information. It's probably unwanted");
        AddReward(int(_rewards.size()), WidgetGoodsHelper::CreateIconWithAmount(*_context, item),
                  gear ? gear->TitleId() : "", gear ? std::optional(gear->Rarity) : std::nullopt);
    }
}

// The kit is the main prize. It appears in the middle, one and a half times as large as the other rewards. Its first
// effect is the main one, and is written larger.
void RewardRevealView::PrepareKit(const Kit& kit) {
    const GearConfig& gear = kit.GearConfig();
    auto& icon = OrvelIcon::Create(gear.GetMenuPrefabPath());
    icon.SetMargin({Fixed(-1.5f), Fixed(2.5f), Fixed(-REWARD_SIZE / 4), Fixed(-REWARD_SIZE / 4)}); // above the text
    AddReward(int(_rewards.size()) / 2, icon, gear.TitleId(), gear.Rarity);
    const LocalizationManager& texts = _context->Game().Localization();
    float free = 3; // A plate takes at most a third of the column, so that it isn't much larger than its texts.
    auto& above = _descriptionLayout->Add(OrvelSpacer::Create());
    for (const Effect& effect : kit.Effects()) {
        bool isFirst = _effects.empty();
        if (!isFirst) _descriptionLayout->Add(OrvelSpacer::Create(Fixed(0.5f)));
        auto& plate = _descriptionLayout->Add(
            OrvelLayout::Create(isFirst ? PrimaryPlateStyle : PlateStyle, OrvelDirection::Vertical));
        auto& name = plate.Add(
            OrvelLabel::Create(isFirst ? PrimaryDescriptionStyle : DescriptionStyle, effect.ToStringNoValue(texts)));
        auto& value = plate.Add(
            OrvelLabel::Create(isFirst ? PrimaryEffectValueStyle : EffectValueStyle, effect.ToStringValue(texts)));
        name.SetAutoSizing(true, 0, isFirst ? 24 : 21).SetAlignment(OrvelAlign::Bottom);
        value.SetAutoSizing(true, 0, isFirst ? 34 : 27).SetAlignment(OrvelAlign::Top).SetSize(Fluid(1.3f));
        if (effect.ToStringValue(texts).empty()) { // a cosmetic effect: its name is in the middle of a lower plate
            plate.SetSize(Fluid(0.7f));
            name.SetAlignment(OrvelAlign::Center);
            value.SetSize(Fixed(0.01f)); // 0 is not allowed
        }
        free -= plate.Size()->Value();
        _effects.push_back({effect.Config->Rarity, &plate, &name, &value});
    }
    free = std::max(free, 0.01f);
    above.SetSize(Fluid(free * 0.4f));
    _descriptionLayout->Add(OrvelSpacer::Create(free * 0.6f));
}

void RewardRevealView::ShowMainReward(const RewardInfo& reward) {
    if (!reward.Title.empty()) {
        _titleLabel->SetText(reward.Title);
        _animateTitle = true;
    }
    if (!reward.Stars) return;
    _rarityWidget = &WidgetRarity::Create(&_context->Events, *reward.Stars, STAR_SIZE, true);
    _rarityWidget->SetSize(Fixed(float(*reward.Stars) * 2.25f)).SetVisible(false);
    _rarityLayout->Add(*_rarityWidget);
    _rarityLayout->Add(OrvelSpacer::Create());
}

void RewardRevealView::LayoutChildsImpl() {
    OrvelView::LayoutChildsImpl();
    if (std::exchange(_firstChildrenLayout, false)) Start(PlayCR());
}

Task RewardRevealView::PlayCR() {
    DOFade(*_background, 0, 0);
    DOFade(*_background, 1, 0.15f);
    for (EffectInfo& effect : _effects) DOFade(*effect.Pane, 0, 0);
    co_await NextFrame();
    if (_chest) {
        co_await OpenBoxCR();
    } else {
        _context->Events.LootBoxRewardRevealedEvent.Raise();
        co_await FlyOutCR({Canvas()->Camera().Middle(), 0, Object().WorldPosition().Z - 1});
    }
    if (_animateTitle) {
        DOFade(*_titleLabel, 0, 0);
        _titleLabel->SetVisible(true);
        DOFade(*_titleLabel, 1, 0.25f);
    }
    if (_rarityWidget) {
        _rarityWidget->SetVisible(true);
        _rarityWidget->AnimateStars();
        co_await Seconds(0.75f * _rarityWidget->GetAnimationDuration());
    }
    co_await RevealEffectsCR();
    _buttonsLayout->SetVisible(true);
}

Task RewardRevealView::OpenBoxCR() {
    constexpr float DROP = 0.2f, BOX_SIZE = 5;
    _context->Events.LootBoxAppearedEvent.Raise();
    SceneObject& closed = ShowPicture(_chest->GetPrefabPath(), Object());
    closed.SetPosition({0, -3, -3});
    closed.SetScale(0);
    const SpecialFXBank& bank = SpecialFXBank::Instance();
    auto look = std::ranges::find(bank.ChestOpenFX, _chest->ID, &FXTemplate::Name);
    size_t kind = look == bank.ChestOpenFX.end() ? 0 : size_t(look - bank.ChestOpenFX.begin());
    _boxTarget->Add(WidgetParticle::Create(&bank.ChestDropFX[kind], {})).Play();
    co_await Seconds(0.2f);
    float height = Object().ToLocal(_boxTarget->Object().WorldPosition()).Y;
    Tweens::MoveY(closed, DROP, height).Ease(Ease::InCubic);
    Tweens::Scale(closed, DROP, BOX_SIZE);
    co_await Seconds(DROP + 0.05f);

    _context->Events.LootBoxOpenedEvent.Raise();
    SceneObject& open = ShowPicture(_chest->GetOpenPrefabPath(), Object());
    open.SetPosition(closed.Position());
    open.SetScale(BOX_SIZE);
    closed.Destroy();
    _boxTarget->Add(WidgetParticle::Create(&bank.ChestOpenFX[kind], {0, 0, -1})).Play();
    Tweens::Sequence(open) // a short pulse, then it fades
        .Append(Tweens::Scale(open, 0.07f, BOX_SIZE * 1.4f))
        .Append(Tweens::Scale(open, 0.13f, BOX_SIZE).Ease(Ease::OutBack))
        .Wait(0.15f)
        .Append(Tweens::Between(open, 0.2f, 1.f, 0.f, [&open](float alpha) { SetAlphaBelow(open, alpha); }));
    co_await Seconds(0.2f);
    _context->Events.LootBoxRewardRevealedEvent.Raise();
    co_await FlyOutCR(open.WorldPosition());
}

Task RewardRevealView::FlyOutCR(Vec3 from) {
    constexpr float APART = 0.15f, FLIGHT = 0.4f;
    for (RewardInfo& reward : _rewards) {
        reward.Widget->SetVisible(true);
        reward.Widget->Object().SetScale(0);
    }
    co_await NextFrame();
    co_await NextFrame();
    for (RewardInfo& reward : _rewards) {
        SceneObject& flying = reward.Widget->Object();
        Vec3 home = flying.Position();
        if (reward.Stars) {
            auto& bursts = SpecialFXBank::Instance().LootBoxFX;
            size_t rarity = std::clamp(size_t(*reward.Stars), size_t(1), bursts.size());
            // Part of the background, because light in front of the reward and the texts would make them pale.
            Vec3 middle = _background->Object().ToLocal(flying.WorldPosition());
            _background->Add(WidgetParticle::Create(&bursts[rarity - 1], {middle.X, middle.Y, 0})).Play();
        }
        flying.SetWorldPosition(from - Vec3{0, 0, 1});
        Tweens::MoveX(flying, FLIGHT, home.X);
        Tweens::MoveY(flying, FLIGHT, home.Y).Ease(Ease::OutBack);
        Tweens::Scale(flying, FLIGHT, 1).Then([this, &reward, &flying, home] {
            flying.SetPosition(home);
            if (!reward.Stars || _rarityWidget) return;
            // Maximum width of the stars of one reward, so that three rewards fit side by side
            constexpr float WIDEST = 7.5f;
            auto& stars = WidgetRarity::Create(*reward.Stars, STAR_SIZE);
            stars.SetSize(Fixed(std::min(WIDEST, STAR_SIZE * float(*reward.Stars))));
            auto& row = reward.Widget->Add(Row(OrvelSpacer::Create(), stars, OrvelSpacer::Create()));
            row.SetMargin({Fixed(-0.5f), Fluid(0.8f), Fluid(0.1f), Fluid(0.1f)});
        });
        co_await Seconds(APART);
    }
    co_await Seconds(0.2f);
}

Task RewardRevealView::RevealEffectsCR() {
    for (EffectInfo& effect : _effects) {
        co_await Seconds(0.15f);
        Vec3 middle = Lerp(effect.Name->Object().WorldPosition(), effect.Value->Object().WorldPosition(), 0.5f);
        _context->Events.GearEffectRevealedEvent.Raise(int(effect.Strength), middle);
        DOFade(*effect.Pane, 1, 0.3f);
        DOFade(*effect.Name, 1, 0.3f);
        DOFade(*effect.Value, 1, 0.3f);
        co_await Seconds(0.3f);
    }
}

}
