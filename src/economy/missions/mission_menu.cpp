#include "economy/missions/mission_menu.h"

#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "economy/goods/player_goods_manager.h"
#include "gamedata/game_databases.h"
#include "hud/game_hud_view.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/toast_notifications.h"
#include "hud/widgets/widget_popup.h"
#include "hud/widgets/widget_titled_box.h"
#include "hud/widgets/widget_tutorial_info_pointer.h"
#include "rewards_inventory/goods/widget_goods_helper.h"
#include "rewards_inventory/rewards/reward_menu_controller.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_viewport.h"

namespace tidewake {

namespace {

constexpr float BoxHeight = 9; // layout units

const StyleRef TitledBoxStyle = MenuStyles::Box({.Background = Slice9("Background/Slice9PopupInsertPrefab")});
const StyleRef HeaderStyle = MenuStyles::Text({.Font = OrvelSettings::FontSmallLabel, .Alignment = OrvelAlign::Left});
const StyleRef DescriptionStyle = MenuStyles::Paragraph(OrvelSettings::FontSmallParagraph, OrvelAlign::TopLeft);
const StyleRef MeterSliderStyle =
    OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const OrvelWidgetState&) {
        data.BaseRendererDescriptor = Slice9("Background/Slice9MeterBasePrefab", Hex(0x244664));
        data.FillRendererDescriptor = Slice9(OrvelSettings::Slice9MeterFill, Hex(0x56baed));
    });
const StyleRef MeterLabelStyle =
    MenuStyles::Text({.Font = OrvelSettings::FontVerySmallLabel, .Offset = Vec3{0, 0, -0.5f}});
const StyleRef RewardPanelStyle =
    MenuStyles::Box({.Background = Slice9("Slice9/Slice9DarkPrefab", WHITE.WithAlpha(0.3f))});

MissionManager& ManagerOf(const GameMenuContext& context) { return context.Game().MissionManager(); }

}

MissionBoxWidget& MissionBoxWidget::Create(GameMenuContext& context, Mission& mission) {
    auto& widget = OrvelUtil::Create<MissionBoxWidget>(OrvelSettings::DefaultStyle());
    widget._context = &context;
    widget._mission = &mission;
    auto& box = WidgetTitledBox::Create();
    box.SetStyle(TitledBoxStyle);
    box.TitleLabel->SetText(mission.Config.TitleID()).SetStyle(HeaderStyle);
    widget._meter = &OrvelMeter::Create(MeterSliderStyle, OrvelDirection::Horizontal, 0);
    widget._meterProgressLabel = &OrvelLabel::Create(MeterLabelStyle, "");
    auto& progress = OrvelSpacer::Create();
    progress.Add(*widget._meter);
    progress.Add(*widget._meterProgressLabel);
    box.TitleLayout->Add(Row(OrvelSpacer::Create(2), progress)).SetPadding(Fixed(0.5f), Fixed(0.4f));
    widget._descriptionLabel = &OrvelLabel::Create(DescriptionStyle, "");
    widget._descriptionLabel->SetMargin(Fixed(0.3f)).SetSize(Fluid(2));
    widget._rewardHolder = &OrvelSpacer::Create();
    box.Add(*widget._descriptionLabel);
    box.Add(OrvelSpacer::Create(Fixed(0.5f)));
    box.Add(*widget._rewardHolder);
    widget.Add(Column(box, OrvelSpacer::Create(Fixed(0.75f))));
    widget.RefreshMission();
    ManagerOf(context).MissionsUpdatedEvent.Join(widget, [&widget](const std::vector<Mission*>& changed) {
        if (std::ranges::find(changed, widget._mission) != changed.end()) widget.RefreshMission();
    });
    return widget;
}

void MissionBoxWidget::RefreshMission() {
    std::pair now(_mission->RedeemedLevel, _mission->Data);
    // If nothing has changed, don't rebuild the box: the player may be tapping its button.
    if (std::exchange(_shown, now) == now) return;
    int target = _mission->GetNextTarget();
    bool isMaxed = _mission->IsMaxed();
    if (isMaxed) {
        _descriptionLabel->SetText("txt_missionMenuCompleted");
        _meterProgressLabel->SetText(FormatText("{0:N0}", {_mission->Data}));
    } else {
        _descriptionLabel->SetText(_mission->Config.DescID(), {FormatText("{0:N0}", {target})});
        _meterProgressLabel->SetText(FormatText("{0:N0}/{1:N0}", {_mission->Data, target}));
        _meter->SetRatio(float(_mission->Data) / float(std::max(1, target)));
    }
    _meter->SetVisible(!isMaxed);

    _rewardHolder->Clear();
    auto& panel = OrvelLayout::Create(RewardPanelStyle, OrvelDirection::Vertical);
    if (isMaxed) {
        panel.Add(OrvelIcon::Create("Icons/iconCheckmarkPrefab")).SetMargin(Fixed(1.5f));
        return void(_rewardHolder->Add(panel));
    }
    auto& reward = WidgetGoodsHelper::CreateRewardCompact(_context->Game().Databases(), _mission->NextRedeemReward());
    auto& caption = OrvelLabel::Create(MenuStyles::SmallLabel(), _mission->IsRedeemable() ? "txt_missionMenuRewardClaim"
                                                                                          : "txt_missionMenuReward");
    if (!_mission->IsRedeemable()) {
        panel.SetPadding(Fixed(0.25f));
        panel.Add(caption);
        panel.Add(reward);
        return void(_rewardHolder->Add(panel));
    }
    panel.Destroy();
    auto& button = _rewardHolder->Add(OrvelButton::Create());
    button.TakeEveryTouch().SetClickSFX("MissionRedeemedSFX").AddCallback([this, &button] {
        Redeem(button.Object().WorldPosition());
    });
    button.Add(Column(caption, reward)).SetMargin(Fixed(0.5f));
    if (!_showRedeemPointer) return;
    auto& pointer = button.Add(WidgetTutorialInfoPointer::Create(ArrowDirection::Down, "txt_missionPointerRedeem"));
    pointer.SetOffset({0, -1}); // moves the pointer's tip to the button's edge
    pointer.SetZOffset(-1);
}

void MissionBoxWidget::ShowRedeemPointer() {
    _showRedeemPointer = true;
    _shown.reset();
    RefreshMission();
}

// Claims the reward and adds it at once. The server also adds the reward, and its next update sets the final amount.
void MissionBoxWidget::Redeem(Vec3 place) {
    GoodsItem reward = _mission->NextRedeemReward();
    ManagerOf(*_context).Redeem(*_mission);
    _context->Game().Player().GoodsManager().DoTransaction({}, reward);
    _context->Events.MissionRedeemedEvent.Raise();
    if (SceneObject* counter = _context->HudView().GetGoodsItemInventoryTransform(reward))
        _context->Reward().SpawnLoot(LootID(reward.ID), reward.Amount,
                                     {.StartPos = place, .EndPos = counter->WorldPosition()});
}

void MissionMenuView::Show(GameMenuContext& context) {
    ManagerOf(context).Sync();
    context.Toasts().Clear(); // the menu shows the same missions as the toasts
    auto& view = OrvelView::Create<MissionMenuView>(context.Canvas());
    view._context = &context;
    auto& popup = WidgetPopup::CreateClosable(view, "txt_missionMenuTitle", WidgetPopup::POPUP_SIZE_BIG);
    auto& viewport = popup.Add(OrvelViewport::Create(OrvelSettings::Slice9PanelInsert));
    view._scroller = &viewport.Add(OrvelScroller::Create(OrvelDirection::Vertical, 1));
    view._scroller->Add(OrvelSpacer::Create(Fixed(0.5f)));
    view.RefreshMissions();
    ManagerOf(context).MissionsUpdatedEvent.Join(view,
                                                 [&view](const std::vector<Mission*>&) { view.RefreshMissions(); });
    context.Canvas().Push(view);
}

void MissionMenuView::RefreshMissions() {
    std::vector<Mission*> missions = ManagerOf(*_context).GetMissions();
    std::erase_if(_missionBoxes, [&](auto& entry) {
        bool isOver = std::ranges::find(missions, entry.first) == missions.end();
        if (isOver) _scroller->Remove(*entry.second).Destroy();
        return isOver;
    });
    int place = 0;
    bool isMoved = false;
    for (Mission* mission : missions) {
        MissionBoxWidget*& box = _missionBoxes[mission];
        if (!box) {
            box = &MissionBoxWidget::Create(*_context, *mission);
            box->SetSize(Fixed(BoxHeight));
            _scroller->Insert(place, *box);
            isMoved = true;
        } else if (_scroller->GetChilds()[size_t(place)] != box) {
            _scroller->Remove(*box);
            _scroller->Insert(place, *box);
            isMoved = true;
        }
        ++place;
    }
    const Mission* next = ManagerOf(*_context).GetRedeemable();
    // If only the progress has changed, don't scroll: the player may have scrolled to another mission.
    bool isOther = std::exchange(_next, next) != next;
    if (isMoved || (isOther && !HasRedeemableInSight())) ScrollToRedeemable();
}

// Returns true if a mission with a reward to claim is visible. Updates then don't scroll the list, because the player
// may be about to tap that mission.
bool MissionMenuView::HasRedeemableInSight() const {
    return std::ranges::any_of(_missionBoxes, [this](auto& entry) {
        return entry.first->IsRedeemable() && _scroller->ScreenPositionIsInZone(entry.second->GetScreenPosition());
    });
}

void MissionMenuView::OnFocus() {
    OrvelView::OnFocus();
    ScrollToRedeemable();
}

void MissionMenuView::ScrollToRedeemable() {
    if (Mission* mission = ManagerOf(*_context).GetRedeemable())
        if (MissionBoxWidget* box = _missionBoxes[mission])
            _scroller->ScrollToOverTime(*box, OrvelScrollerScrollBehavior::Middle, 0.25f);
}

ToastNotificationMissionController&
ToastNotificationMissionController::Setup(GameMenuContext& context, ToastNotificationController& toastController) {
    _context = &context;
    _toastController = &toastController;
    ManagerOf(context).MissionsUpdatedEvent.Join(*this, &ToastNotificationMissionController::OnMissionsUpdated);
    return *this;
}

void ToastNotificationMissionController::OnMissionsUpdated(const std::vector<Mission*>& missions) {
    bool isListOpen = std::ranges::any_of(_context->Canvas().Stack().Views(),
                                          [](OrvelView* view) { return dynamic_cast<MissionMenuView*>(view); });
    for (const Mission* mission : missions) {
        if (!mission->IsRedeemable()) continue;
        auto [seen, isNew] = _toastSeen.try_emplace(mission, mission->RedeemedLevel);
        if (!isNew && seen->second >= mission->RedeemedLevel) continue;
        seen->second = mission->RedeemedLevel;
        if (!_isFirstUpdateDone || isListOpen) continue;
        std::string target = FormatText("{0:N0}", {mission->GetNextTarget()}); // formatted as in the menu
        std::string description = _context->Game().Localization().GetString(mission->Config.DescID(), {target});
        auto& toast = ToastNotificationWidget::Create("txt_toastMissionTitle", description, "Icons/iconMissionPrefab");
        toast.Button->AddCallback([this] { MissionMenuView::Show(*_context); });
        _toastController->MaybeShowToast(toast);
    }
    _isFirstUpdateDone = true;
}

}
