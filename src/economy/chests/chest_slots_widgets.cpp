#include "economy/chests/chest_slots_widgets.h"

#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "common/enum_util.h"
#include "fishing/effects/special_fx_bank.h"
#include "gamedata/game_databases.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_particle.h"
#include "hud/widgets/widget_timer.h"
#include "rewards_inventory/goods/widget_goods_helper.h"
#include "ui/orvel_extension.h"
#include "ui/orvel_meter.h"

#include <numeric>

namespace tidewake {

namespace {

using State = OrvelWidgetState;

constexpr float GridSlotSize = 5; // layout units
// By rarity, common first. Darker than the colours of the rarities' names, which are written on them.
constexpr Color ChanceColors[] = {Hex(0x6b655c), Hex(0x0c2f5c), Hex(0x2f7d2b), Hex(0x8a2f9e), Hex(0xb0701a)};

const StyleRef EntryStyle = OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const State&) {
    auto tinted = [](float alpha) { return Slice9("Slice9/Slice9DarkWithBorderPrefab", WHITE.WithAlpha(alpha)); };
    data.ButtonBackgroundRendererDescriptor = data.DisabledBackgroundRendererDescriptor = tinted(0.25f);
    data.PressedBackgroundRendererDescriptor = tinted(0.8f);
    data.Margin = OrvelSpacingInfo(Fixed(0.25f));
});
const StyleRef ReadyStyle = OrvelStyle::On(OrvelSettings::ButtonSpecialStyle(), [](OrvelStyleData& data, const State&) {
    data.Margin = OrvelSpacingInfo(Fixed(0.25f));
});
const StyleRef OpenLabelStyle =
    MenuStyles::Text({.Alignment = OrvelAlign::Bottom, .Margin = {Fixed(2.6f), Fixed(0.2f), Fixed(0.5f), Fixed(0.5f)}});
const StyleRef OpenNowLabelStyle = MenuStyles::Text({.Font = OrvelSettings::FontVerySmallLabel,
                                                     .Alignment = OrvelAlign::Bottom,
                                                     .Margin = {Fixed(1), Fixed(0.15f), Fixed(0.25f), Fixed(0.25f)},
                                                     .LineSpacing = -25});
const StyleRef TimerStyle = MenuStyles::Text(
    {.Font = OrvelSettings::FontSmallLabel, .Color = WHITE, .Margin = {Fixed(0), Fixed(0), Fixed(0.3f), Fixed(0)}});
const StyleRef TopBoxNoActionStyle =
    OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const State&) {
        data.Alignment = OrvelAlign::Top;
        data.BackgroundRendererDescriptor = Slice9("Slice9/Slice9DarkWithBorderPrefab", WHITE.WithAlpha(0.7f));
        data.Margin = OrvelSpacingInfo(Fixed(0), Fluid(0.7f), Fixed(0), Fixed(0));
    });
// Style of a bar as long as the chance of getting gear of this colour
StyleRef ChanceStyleOf(Color color) {
    return OrvelStyle::On(OrvelSettings::DefaultStyle(), [color](OrvelStyleData& data, const State&) {
        data.BaseRendererDescriptor = Slice9("Slice9/Slice9DarkBrownPrefab");
        data.FillRendererDescriptor = data.FullFillRendererDescriptor = Slice9(OrvelSettings::Slice9MeterFill, color);
        data.MeterFillPadding = data.MeterFullFillPadding = {0.13f, 0.15f};
    });
}
const StyleRef RewardDescriptionStyle = MenuStyles::Paragraph(OrvelSettings::FontSmallParagraph);

}

ChestSlotEntryWidget& ChestSlotEntryWidget::Create(GameMenuContext& context, const ChestSlot& slot) {
    auto& entry = OrvelUtil::Create<ChestSlotEntryWidget>(EntryStyle);
    entry._context = &context;
    entry._slot = slot;
    entry.UpdateLayout();
    return entry;
}

void ChestSlotEntryWidget::RefreshSlot(const ChestSlot& slot) {
    bool changed = slot.Status != _slot.Status || slot.Chest.ID != _slot.Chest.ID;
    _slot = slot;
    if (changed) UpdateLayout();
}

void ChestSlotEntryWidget::UpdateLayout() {
    _unlockTimer.Stop();
    _bounceAnim.Kill();
    _openCostLabel = nullptr;
    _chestIcon = nullptr;
    Clear();
    SetStyle(_slot.Is(SlotStatus::Unlocked) ? ReadyStyle : EntryStyle);
    SetInteractable(!_slot.Is(SlotStatus::Empty));
    if (_slot.Is(SlotStatus::Empty)) {
        Add(OrvelIcon::Create("Icons/iconChestEmptyPrefab")).SetMargin(Fixed(0.55f));
        return;
    }
    _chestIcon = &Add(WidgetGoodsHelper::CreateIcon(*_context, GoodsType::Chest, _slot.Chest.ID));
    _chestIcon->SetMargin(Fixed(0.8f)).SetPadding(Fixed(-0.45f));
    auto& front = Add(OrvelPivot::Create({0, 0, -1}));
    if (_slot.Is(SlotStatus::Unlocked)) {
        _chestIcon->SetMargin({Fixed(-0.75f), Fixed(0.9f), Fixed(0.75f), Fixed(0.75f)}).SetPadding(Fixed(-0.55f));
        Add(WidgetParticle::Create(&SpecialFXBank::Instance().ChestHaloFX, {0, 0, 1})).Play(); // behind the button
        front.Add(WidgetParticle::Create(&SpecialFXBank::Instance().ChestReadyFX, {0, 0.8f, 0})).Play();
        front.Add(OrvelLabel::Create(OpenLabelStyle, "txt_chestSlotOpen"));
    } else if (_slot.Is(SlotStatus::Unlocking)) {
        _chestIcon->SetMargin({Fixed(1), Fixed(0.65f), Fixed(0.3f), Fixed(0.3f)}).SetPadding(Fixed(-0.3f));
        auto& icon = OrvelIcon::Create("Icons/iconTimePrefab");
        icon.SetAlignment(OrvelAlign::Left).SetMargin({Fixed(-0.2f), Fixed(0), Fixed(-0.2f), Fixed(0.4f)});
        auto& timer = WidgetTimer::Create(TimerStyle, _context->Game().Time());
        timer.SetTimeComponentCount(2);
        timer.SetTargetDate(_slot.UnlockEndTime.value_or(DateTime::Min()), "");
        auto& box = front.Add(OrvelSpacer::Create(TopBoxNoActionStyle));
        box.Add(icon);
        box.Add(timer).SetMargin({Fixed(0), Fixed(0), Fixed(1.2f), Fixed(0.3f)});
        _openCostLabel = &front.Add(OrvelLabel::Create(OpenNowLabelStyle, ""));
        Start(_unlockTimer, WatchUnlockTimerCR());
    } else if (_slot.Is(SlotStatus::Queued)) {
        front.Add(OrvelSpacer::Create(TopBoxNoActionStyle))
            .Add(OrvelLabel::Create(MenuStyles::SmallLabel(), "txt_chestSlotQueued"))
            .SetMargin(Fixed(0.25f), Fixed(0.1f));
        _chestIcon->SetMargin({Fixed(1.25f), Fixed(0.2f), Fixed(0.4f), Fixed(0.4f)}).SetPadding(Fixed(-0.2f));
    }
}

void ChestSlotEntryWidget::LayoutChildsImpl() {
    OrvelButton::LayoutChildsImpl();
    if (_slot.Is(SlotStatus::Unlocked) && !_bounceAnim) _bounceAnim = DOBounce(*_chestIcon, 0.4f, 0.075f, 3);
}

Task ChestSlotEntryWidget::WatchUnlockTimerCR() {
    for (; _openCostLabel; co_await Seconds(0.5f))
        if (auto cost = _context->Game().Player().ChestSlotsManager().GetOpenNowCost(_slot))
            _openCostLabel->SetText("txt_chestSlotOpenNowShort", {MenuGoodsCostHelper::CostToString(*cost, *_context)});
}

ChestSlotsWidgets& ChestSlotsWidgets::Create(GameMenuContext& context) {
    auto& widget = OrvelUtil::Create<ChestSlotsWidgets>(OrvelSettings::DefaultStyle());
    widget._context = &context;
    widget._grid = &OrvelGrid::Create(1, SlotState::COUNT);
    widget._grid->SetSize(Fixed(SlotState::COUNT * GridSlotSize));
    widget.Add(Column(*widget._grid))._activeLayoutWarning = false;
    widget.UpdateSlots(context.Game().Player().ChestSlotsManager().GetSlots());
    return widget;
}

void ChestSlotsWidgets::UpdateSlots(const PlayerChestSlotsManager::Slots& slots, bool isAwaited) {
    for (auto& [index, slot] : slots) {
        ChestSlotEntryWidget*& entry = _slots[index];
        if (entry) {
            if (!entry->IsAwaitingChest && !(isAwaited && entry->Slot().Is(SlotStatus::Empty)))
                entry->RefreshSlot(slot);
            continue;
        }
        entry = &_grid->Add(ChestSlotEntryWidget::Create(*_context, slot));
        entry->AddCallback([this, i = index] { ClickedEvent.Raise(i); });
    }
    SetSize(Fixed(0.01f + GridSlotSize * float(_grid->GetChilds().size())));
}

ChestSlotEntryWidget* ChestSlotsWidgets::Find(SlotStatus status) const {
    for (auto& [index, entry] : _slots)
        if (entry->Slot().Is(status)) return entry;
    return nullptr;
}

ChestSlotEntryWidget* ChestSlotsWidgets::FindAwaited(const PlayerChestSlotsManager::Slots& slots) const {
    for (auto& [index, entry] : _slots) {
        auto now = slots.find(index);
        bool isTaken = now != slots.end() && !now->second.Is(SlotStatus::Empty);
        if (isTaken && entry->Slot().Is(SlotStatus::Empty) && !entry->IsAwaitingChest) return entry;
    }
    return nullptr;
}

OrvelWidget& CreateChestPotentialRewardWidget(GameMenuContext& context, const GoodsItem& chest) {
    auto& column = Column();
    const ChestConfig* config = context.Game().Databases().ChestDB().GetConfigByHashedId(chest.ID);
    if (config && !config->RewardWeights.empty()) {
        column.Add(OrvelLabel::Create(RewardDescriptionStyle, "txt_chestDetailsRewardDescription")).SetSize(Fluid(8));
        column.Add(OrvelSpacer::Create());
        auto total = float(std::accumulate(config->RewardWeights.begin(), config->RewardWeights.end(), 0));
        for (size_t i = 0; i < config->RewardWeights.size(); ++i) {
            if (config->RewardWeights[i] <= 0) continue;
            auto rarity = Rarity(i + 1);
            std::string name =
                context.Game().Localization().GetString("txt_rarity" + std::string(EnumUtil::Name(rarity)));
            auto percent = int(std::nearbyint(float(config->RewardWeights[i]) / total * 100));
            auto& row = column.Add(OrvelSpacer::Create(Fixed(2)));
            row.Add(OrvelMeter::Create(ChanceStyleOf(ChanceColors[i]), OrvelDirection::Horizontal,
                                       float(config->RewardWeights[i]) / total))
                .SetMargin(Fixed(3), Fixed(0.1f));
            row.Add(OrvelPivot::Create({0, 0, -1})) // in front of the bar
                .Add(OrvelLabel::Create(FormatText("{0}% - <color={1}>{2}</color>",
                                                   {percent, MenuConstants::ColorFromRarity(rarity), name})));
        }
    }
    column.Add(OrvelSpacer::Create());
    return column;
}

}
