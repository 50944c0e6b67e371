#include "rewards_inventory/level_up/level_up_menu_view.h"

#include "app/session/game_context.h"
#include "fishing/effects/special_fx_bank.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "hud/game_hud_view.h"
#include "hud/menu/game_menu_context.h"
#include "hud/stages/new_location_unlocked_view.h"
#include "hud/stages/widget_game_stage_button.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_fader.h"
#include "hud/widgets/widget_horizontal_spacer.h"
#include "hud/widgets/widget_particle.h"
#include "rewards_inventory/goods/widget_goods_helper.h"
#include "rewards_inventory/rewards/widget_reward.h"
#include "ui/orvel_extension.h"
#include "ui/orvel_grid.h"

namespace tidewake {

namespace {

constexpr int FIRST_VIP_LEVEL = 3;

const StyleRef BackgroundStyle = MenuStyles::Backdrop(OrvelSettings::DarkMask);
const StyleRef TitleStyle = MenuStyles::Text({.Font = OrvelSettings::FontHugeLabel,
                                              .Alignment = OrvelAlign::Bottom,
                                              .Gradient = OrvelSettings::DefaultGradient,
                                              .Margin = {Fixed(0), Fixed(-2.25f)}});
const StyleRef PlayerLevelStyle = MenuStyles::Text({.Font = OrvelSettings::FontVeryBigLabel});
const StyleRef MessageStyle = MenuStyles::Text({.Font = OrvelSettings::FontMediumParagraph, .Color = WHITE});
const StyleRef InstructionStyle = MenuStyles::Text({.Font = OrvelSettings::FontSmallParagraph, .Color = WHITE});

}

void LevelUpMenuView::Show(GameMenuContext& context, int playerLevel, const GoodsInventory& baseRewards,
                           const GoodsInventory& vipRewards, std::function<bool()> isVIP,
                           std::function<void()> onRewardCollected) {
    context.HudView().ResetHUDOffset(); // draw the HUD's level and money behind this screen, which needs the space
    auto& view = OrvelView::Create<LevelUpMenuView>(context.Canvas());
    view.DisableNotchPadding();
    view._context = &context;
    view._playerLevel = playerLevel;
    view._isVIP = std::move(isVIP);
    view._onRewardCollected = std::move(onRewardCollected);

    auto& fader = view.Add(WidgetFader::Create());
    fader.SetStyle(BackgroundStyle);
    fader.SetFadeDelay(0.5f);
    fader.SetFadeDuration(0.25f);
    fader.SetOnFadeInCompletion([&view] { view.StartAnimation(); });

    view._titleLabel = &OrvelLabel::Create(TitleStyle, "txt_levelUpMenuTitle");
    view._titleLabel->SetSize(Fluid(1.5f)).SetZOffset(-2);
    view._levelLayout = &OrvelSpacer::Create(5);
    view._levelIcon = &view._levelLayout->Add(OrvelIcon::Create("Icons/iconPlayerLevelBigPrefab"));
    view._levelIcon->SetMargin(Fluid(0.35f), Fluid(0.1f)).SetZOffset(-1);
    view._levelLabel = &view._levelLayout->Add(OrvelLabel::Create(PlayerLevelStyle, std::to_string(playerLevel)));
    view._levelLabel->SetZOffset(-2);
    view._messageLabel = &OrvelLabel::Create(MessageStyle, "txt_levelUpMenuMessage", {playerLevel});

    auto& boxes = Row(view.CreateBox(view._free, "Icons/iconLevelUpBoxPrefab", baseRewards,
                                     [&view] { view.Open(view._free, "Icons/iconLevelUpBoxOpenPrefab"); }));
    boxes.SetSize(Fluid(6));
    if (playerLevel >= FIRST_VIP_LEVEL)
        boxes.Add(view.CreateBox(view._vip, "Icons/iconLevelUpBoxVIPPrefab", vipRewards, [&view] {
            if (!view._isVIP()) return view.UpdateCloseButton(); // the pass may have expired since the screen opened
            view.StopVIPAnimations();
            view.Open(view._vip, "Icons/iconLevelUpBoxVIPOpenPrefab");
        }));

    view._gameStageLayout = &view.CreateGameStage();
    view._gameStageLayout->SetSize(Fluid(4));
    auto& bottom = OrvelSpacer::Create(Fixed(6));
    view._openBoxesInstruction = &bottom.Add(OrvelLabel::Create(InstructionStyle, "txt_levelUpMenuInstruction"));
    view._closeButton = &bottom.Add(OrvelButton::Create("OK"));
    view._closeButton->AddCallback([&view] { view.Collect(); }).SetMargin(Fluid(0.2f), Fixed(1));

    auto& column = WidgetHorizontalSpacer::Create(OrvelSettings::DefaultStyle(), 32);
    for (OrvelWidget* part : std::initializer_list<OrvelWidget*>{
             view._titleLabel, view._levelLayout, view._messageLabel, &boxes, view._gameStageLayout, &bottom})
        column.Add(*part);
    column.SetPadding(Fluid(0.036f), Fluid(0.018f));
    view.Add(column);
    for (OrvelWidget* later : std::initializer_list<OrvelWidget*>{
             view._titleLabel, view._levelIcon, view._levelLabel, view._messageLabel, view._free.Button,
             view._vip.Button, view._gameStageLayout, view._openBoxesInstruction, view._closeButton})
        if (later) later->SetVisible(false);
    context.Events.LevelUpEvent.Raise();
    context.Canvas().Push(view);
}

// Creates a box with its rewards below. The rewards stay hidden until the box is opened.
OrvelWidget& LevelUpMenuView::CreateBox(Box& box, const std::string& icon, const GoodsInventory& rewards,
                                        std::function<void()> onClick) {
    box.Button = &OrvelButton::Create(OrvelSettings::TransparentStyle());
    box.Button->AddCallback(std::move(onClick)).SetSize(Fluid(2.25f));
    box.Icon = &box.Button->Add(OrvelIcon::Create(icon));
    auto& place = OrvelSpacer::Create();
    auto& grid = place.Add(OrvelDynamicGrid::Create(OrvelDirection::Vertical, 3, 5));
    for (const GoodsItem& item : rewards) {
        if (item.Amount <= 0) continue;
        WidgetReward& reward = WidgetGoodsHelper::CreateReward(*_context, item);
        reward.SetMargin(Fixed(0.2f)).SetVisible(false);
        grid.Add(reward);
        box.Rewards.push_back(&reward);
    }
    return Column(*box.Button, place);
}

// Shows the stage that this level unlocks or, if there is none, the next stage that the player can unlock.
OrvelWidget& LevelUpMenuView::CreateGameStage() {
    const GameDatabases& databases = _context->Game().Databases();
    const std::string& mode = _context->Game().GameParameters().GameStageConfig.GameModeID;
    _unlockedStage = databases.GameStageDB().GetGameStageConfigUnlockedAtLevel(mode, _playerLevel);
    const GameStageConfig* stage =
        _unlockedStage ? _unlockedStage : databases.GameStageDB().GetNextUnlockGameStage(mode, _playerLevel);
    auto& area = OrvelLayout::Create(OrvelDirection::Vertical);
    if (!stage) return area;
    auto& instruction = area.Add(OrvelLabel::Create(
        InstructionStyle, _unlockedStage ? "txt_levelUpMenuNextLocationUnlocked" : "txt_levelUpMenuNextLocation"));
    instruction.SetAlignment(OrvelAlign::Bottom);
    area.Add(WidgetGameStageButton::Create(_context->Canvas(), databases, *stage, _unlockedStage, {}))
        .SetSize(Fluid(2));
    return area;
}

void LevelUpMenuView::StartAnimation() {
    auto grow = [](OrvelWidget& widget, float seconds, float delay) {
        widget.Object().SetScale(0);
        widget.SetVisible(true);
        return Tweens::Scale(widget.Object(), seconds, 1).Ease(Ease::OutBack).Delay(delay);
    };
    grow(*_titleLabel, 0.2f, 0);
    grow(*_levelIcon, 0.25f, 0.1f).Then([this] {
        constexpr float BEHIND = 0.15f; // the texts and boxes, but still in front of the dark background
        _levelLayout->Add(WidgetParticle::Create(&SpecialFXBank::Instance().LevelUpStarFX, {0, 0, BEHIND})).Play();
    });
    _levelLabel->Object().SetScale(6);
    Tweens::Scale(_levelLabel->Object(), 0.15f, 1)
        .Delay(0.2f)
        .OnStart([this] {
            _levelLabel->SetVisible(true);
            _context->Events.StampingStartedEvent.Raise();
        })
        .Then([this] {
            _context->Events.StampingEndedEvent.Raise(0, _levelLabel->Object().WorldPosition());
            ShowBoxes();
            _messageLabel->SetVisible(true);
            _openBoxesInstruction->SetVisible(true);
        });
}

void LevelUpMenuView::ShowBoxes() {
    for (Box* box : {&_free, &_vip}) {
        if (!box->Button) continue;
        box->Button->SetVisible(true);
        box->Button->Object().SetScale(5);
        Tweens::Scale(box->Button->Object(), 0.15f, 1).Then([this, box] {
            if (box == &_vip && !box->IsOpen) StartVIPAnimations();
        });
    }
}

void LevelUpMenuView::StartVIPAnimations() {
    constexpr float DELAY = 0.6f;
    _vipTweenBerp = DOBerp(*_vip.Icon, 1.08f, 1, DELAY);
    _vipTweenBerp.Loop();
    SceneObject& pivot = _vip.Icon->Pivot();
    _vipTweenRotation = Tweens::Sequence(*this);
    for (auto [degrees, seconds] : {std::pair{-10.f, 0.1f}, {20.f, 0.2f}, {-20.f, 0.2f}, {20.f, 0.2f}, {-10.f, 0.1f}})
        _vipTweenRotation.Append(Tweens::Turn(pivot, seconds, degrees).Relative());
    _vipTweenRotation.Wait(0.2f);
    _vipTweenRotation.Delay(DELAY).Loop();
    _vip.Icon->Add(WidgetParticle::Create(&SpecialFXBank::Instance().VIPChestFX, {0, 0.5f, -0.8f})).Play();
}

void LevelUpMenuView::StopVIPAnimations() {
    _vipTweenRotation.Kill();
    _vipTweenBerp.Kill();
    if (_vip.Icon) _vip.Icon->SetRotation(0);
}

void LevelUpMenuView::OnDestroy() {
    StopVIPAnimations();
    OrvelView::OnDestroy();
}

void LevelUpMenuView::Open(Box& box, const std::string& openIcon) {
    if (std::exchange(box.IsOpen, true)) return;
    _context->Events.LootBoxOpenedEvent.Raise();
    box.Icon->Destroy();
    box.Icon = &box.Button->Add(OrvelIcon::Create(openIcon));
    box.Button->SetInteractable(false);
    UpdateCloseButton();
    _context->Events.LootBoxRewardRevealedEvent.Raise();
    Start(RevealCR(box));
}

Task LevelUpMenuView::RevealCR(Box& box) {
    for (WidgetReward* reward : std::vector(box.Rewards)) {
        reward->SetVisible(true);
        _context->Events.RewardRevealedEvent.Raise(reward->Object().WorldPosition());
        co_await Seconds(0.15f);
    }
}

void LevelUpMenuView::UpdateCloseButton() {
    bool isDone = _free.IsOpen && (_vip.IsOpen || !_vip.Button || !_isVIP());
    if (isDone == _closeButton->IsVisible()) return;
    _closeButton->SetVisible(isDone);
    _openBoxesInstruction->SetVisible(!isDone);
    if (!isDone) return;
    DoFadeChildren(*_gameStageLayout, 0, 0);
    _gameStageLayout->SetVisible(true);
    DoFadeChildren(*_gameStageLayout, 1, 0.5f);
}

void LevelUpMenuView::Collect() {
    auto collected = std::exchange(_onRewardCollected, {});
    if (!collected) return; // the player has tapped the button twice
    std::vector<WidgetReward*> flying = _free.Rewards;
    if (_isVIP()) flying.insert(flying.end(), _vip.Rewards.begin(), _vip.Rewards.end());
    for (WidgetReward* reward : flying) reward->AnimateReward(collected);
    if (flying.empty()) collected(); // this level has no reward
    _context->HudView().BringToFront();
    _context->Canvas().Close(*this);
    // The player may already be on the unlocked stage, after joining a friend there.
    const std::string& here = _context->Game().GameParameters().GameStageConfig.Id;
    if (_unlockedStage && _unlockedStage->Id != here)
        NewLocationUnlockedView::ShowWhenReady(*_context, *_unlockedStage);
}

}
