#include "economy/chests/chest_slot_popups.h"

#include "app/session/game_context.h"
#include "app/session/inline_sprites.h"
#include "app/session/player_context.h"
#include "economy/chests/chest_slots_widgets.h"
#include "fishing/effects/special_fx_bank.h"
#include "gamedata/game_databases.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_particle.h"
#include "hud/widgets/widget_popup.h"
#include "hud/widgets/widget_timer.h"
#include "rewards_inventory/goods/widget_goods_helper.h"
#include "rewards_inventory/rewards/widget_reward.h"
#include "ui/orvel_pivot.h"

namespace tidewake {

namespace {

constexpr float PopupSize = 27, ActionLayoutSize = 4.5f, QueueLayoutSize = 5; // layout units

const StyleRef PopupStyle =
    OrvelStyle::On(WidgetPopup::PopupContentStyle(), [](OrvelStyleData& data, const OrvelWidgetState&) {
        data.Margin = OrvelSpacingInfo(Fixed(0.4f), Fixed(0), Fixed(0.4f), Fixed(0.4f));
    });
const StyleRef ContentBackgroundStyle = MenuStyles::Box(
    {.Background = Slice9(OrvelSettings::Slice9WindowContent), .Padding = OrvelSpacingInfo(Fixed(0.5f))});
// Style of a text box whose right edge is hidden behind the button next to it
StyleRef BoxStyleOf(const char* slice, Color color) {
    return MenuStyles::Box({.Background = Slice9(slice, color),
                            .Padding = {Fixed(0.2f), Fixed(0.2f), Fixed(0.8f), Fixed(1.4f)},
                            .Margin = {Fixed(0.6f), Fixed(0.6f), Fixed(0), Fixed(-1)}});
}
const StyleRef ActionBoxStyle = BoxStyleOf("Slice9/Slice9PrizeBackgroundPrefab", WHITE),
               QueueBoxStyle = BoxStyleOf(OrvelSettings::Slice9WindowContent, WHITE),
               WarningBoxStyle = BoxStyleOf("Slice9/Slice9WhiteRoundedPrefab", Hex(0x49add9));
const StyleRef WarningMessageStyle = MenuStyles::Text({.Font = OrvelSettings::FontVerySmallLabel, .Color = WHITE}),
               MessageStyle = MenuStyles::Paragraph(OrvelSettings::FontVerySmallParagraph, OrvelAlign::Left),
               TimerTitleStyle = MenuStyles::Paragraph(OrvelSettings::FontSmallParagraph, OrvelAlign::Left),
               PopupTimerStyle = MenuStyles::Text(
                   {.Font = OrvelSettings::FontMediumLabel, .Alignment = OrvelAlign::Left, .Color = WHITE}),
               SlotFullMessageStyle =
                   MenuStyles::Text({.Font = OrvelSettings::FontMediumParagraph, .Color = Hex(0x69421e)});

// The chest's picture sticks out above the window, so the window sits lower than other popups.
WidgetPopup& CreateWindow(OrvelView& view, float size) {
    auto& popup = WidgetPopup::CreateClosable(view, "", size);
    popup.SetContentStyle(PopupStyle);
    popup.SetVerticalOffset(-4);
    return popup;
}

// The chest's picture, with light behind it
OrvelWidget& CreatePicture(GameMenuContext& context, const GoodsItem& chest) {
    auto& place = OrvelSpacer::Create();
    place.Add(WidgetParticle::Create(&SpecialFXBank::Instance().ChestShineFX, {})).Play();
    place.Add(WidgetGoodsHelper::CreateIcon(context, GoodsType::Chest, chest.ID));
    return place;
}

OrvelWidget& InFront(OrvelWidget& widget) {
    auto& pivot = OrvelPivot::Create({0, 0, -1});
    pivot.Add(widget);
    return pivot;
}

OrvelWidget& CreateHeader(GameMenuContext& context, const GoodsItem& chest) {
    auto& picture = CreatePicture(context, chest);
    picture.SetMargin({Fixed(-12), Fixed(0.15f), Fluid(0.15f), Fluid(0.15f)});
    auto& title = OrvelLabel::Create(WidgetGoodsHelper::GetTitle(context, GoodsType::Chest, chest.ID));
    auto& header = Column(picture, InFront(title)); // the chest's light would hide the title's outline
    header.SetSize(Fixed(5));
    return header;
}

OrvelLayout& CreateContent(GameMenuContext& context, const GoodsItem& chest) {
    auto& content = OrvelLayout::Create(ContentBackgroundStyle, OrvelDirection::Vertical);
    content.Add(CreateChestPotentialRewardWidget(context, chest)).SetSize(Fluid(2));
    return content;
}

// The text is as large as fits on two or three lines.
OrvelWidget& CreateMessageBox(const StyleRef& boxStyle, const StyleRef& textStyle, const char* text) {
    auto& box = OrvelLayout::Create(boxStyle, OrvelDirection::Vertical);
    box.Add(OrvelLabel::Create(textStyle, text)).SetWordWrapping(true).SetAutoSizing(true, 0, 17);
    return box;
}

}

ChestSlotDetailsPopup& ChestSlotDetailsPopup::Create(GameMenuContext& context, const ChestSlot& slot) {
    auto& view = OrvelView::Create<ChestSlotDetailsPopup>(context.Canvas());
    view._context = &context;
    view._manager = &context.Game().Player().ChestSlotsManager();
    view._slot = slot;
    bool canBeQueued = view._manager->IsUnlockingSlot() && !slot.Is(SlotStatus::Unlocking);
    bool offersAd = view.CanOfferAdWatch();
    auto& popup =
        CreateWindow(view, PopupSize + (canBeQueued ? QueueLayoutSize : 0) + (offersAd ? ActionLayoutSize : 0));
    auto& content = CreateContent(context, slot.Chest);
    auto& action = content.Add(Row());
    action.SetSize(Fixed(ActionLayoutSize));
    view.FillActionLayout(action);
    if (offersAd) {
        view._adLayout = &content.Add(view.CreateAdWatchLayout());
        view._adLayout->SetSize(Fixed(ActionLayoutSize));
    }
    auto& column = popup.Add(Column(CreateHeader(context, slot.Chest), content));
    if (canBeQueued) {
        column.Add(OrvelSpacer::Create(Fixed(0.5f)));
        column.Add(view.CreateQueueLayout()).SetSize(Fixed(QueueLayoutSize - 0.5f));
    }
    return view;
}

bool ChestSlotDetailsPopup::CanOfferAdWatch() const {
    const GameDatabases& db = _context->Game().Databases();
    const ChestConfig* chest = db.ChestDB().GetConfig(db.KeyValueDB().Get(KeyValue::WatchAdSkipTimerChestId, ""));
    return chest && chest->HashedID() == _slot.Chest.ID;
}

void ChestSlotDetailsPopup::FillActionLayout(OrvelLayout& row) {
    if (_slot.Is(SlotStatus::Unlocking)) {
        auto& icon = OrvelIcon::Create("Icons/iconTimePrefab");
        icon.SetAlignment(OrvelAlign::Left).SetMargin({Fixed(0.25f), Fixed(0.25f), Fixed(-0.1f), Fixed(0)});
        auto& timer = WidgetTimer::Create(PopupTimerStyle, _context->Game().Time());
        timer.SetTimeComponentCount(2);
        timer.SetTargetDate(_slot.UnlockEndTime.value_or(DateTime::Min()), "");
        timer.SetSize(Fluid(6));
        auto& time = Row(icon, timer);
        time.SetSize(Fluid(2));
        auto& box = OrvelLayout::Create(ActionBoxStyle, OrvelDirection::Vertical);
        box.Add(OrvelLabel::Create(TimerTitleStyle, "txt_chestSlotRemainingTime"));
        box.Add(time);
        row.Add(box);
        row.Add(CreateOpenNowButton(row));
    } else if (_manager->IsUnlockingSlot()) {
        row.Add(CreateMessageBox(WarningBoxStyle, WarningMessageStyle, "txt_chestSlotAlreadyInProgress"));
        row.Add(CreateOpenNowButton(row));
    } else {
        std::string time =
            TimeUtil::FormatTime(_context->Game().Localization(), _slot.UnlockDurationHours * 60 * 60, 1);
        auto& button = row.Add(OrvelButton::Create("txt_chestSlotStartUnlock", {time}));
        button.SetMargin(Fluid(0.15f), Fixed(0.25f));
        button.Label()->SetMargin({Fixed(0), Fixed(0), Fixed(2.5f), Fixed(0.4f)});
        button.Add(OrvelIcon::Create("Icons/iconTimePrefab"))
            .SetAlignment(OrvelAlign::Left)
            .SetMargin({Fixed(0.5f), Fixed(0.5f), Fixed(0.25f), Fixed(0)});
        button.AddCallback([this] { OpenClickedEvent.Raise(); });
    }
}

OrvelWidget& ChestSlotDetailsPopup::CreateOpenNowButton(OrvelLayout& row) {
    auto& button = OrvelButton::Create("");
    button.AddCallback([this] { OpenClickedEvent.Raise(); }).SetMargin(Fixed(0.2f), Fixed(0.25f));
    Start(UnlockTimerCR(row, button));
    return InFront(button);
}

// Updates the price. When the chest becomes ready, a button that opens it for free replaces all other ways to open it.
Task ChestSlotDetailsPopup::UnlockTimerCR(OrvelLayout& row, OrvelButton& openNow) {
    const GameDateTime& clock = _context->Game().Time();
    do {
        if (auto cost = _manager->GetOpenNowCost(_slot))
            openNow.SetText("txt_chestSlotOpenNow", {MenuGoodsCostHelper::CostToString(*cost, *_context)});
        co_await Seconds(0.5f);
    } while (!_slot.Is(SlotStatus::Unlocking) || !_slot.UnlockEndTime || clock.UtcNow() < *_slot.UnlockEndTime);
    row.Clear();
    if (_adLayout) _adLayout->Destroy();
    auto& open = row.Add(OrvelButton::Create("txt_chestSlotOpen"));
    open.AddCallback([this] { OpenClickedEvent.Raise(); }).SetMargin(Fluid(0.15f), Fixed(0.25f));
}

OrvelWidget& ChestSlotDetailsPopup::CreateAdWatchLayout() {
    auto& button = OrvelButton::Create("txt_chestSlotWatchAdsButton", {InlineSprites::Video});
    button.AddCallback([this] { WatchAdClickedEvent.Raise(); });
    if (!_manager->IsUnlockingSlot()) {
        button.SetMargin(Fluid(0.15f), Fixed(0.25f));
        return Row(button);
    }
    button.SetMargin(Fixed(0.2f), Fixed(0.25f));
    return Row(CreateMessageBox(ActionBoxStyle, MessageStyle, "txt_chestSlotWatchAds"), InFront(button));
}

OrvelWidget& ChestSlotDetailsPopup::CreateQueueLayout() {
    bool isVIP = _manager->IsQueuingAllowed();
    auto& message = CreateMessageBox(QueueBoxStyle, MessageStyle,
                                     isVIP ? "txt_chestSlotQueueMessage" : "txt_chestSlotQueueNotAvailable");
    auto& button = OrvelButton::Create(OrvelSettings::ButtonSpecialStyle());
    button.AddCallback([this] { QueueClickedEvent.Raise(); }).SetMargin(Fixed(0.2f), Fixed(0.25f));
    if (isVIP) {
        button.SetText("txt_chestSlotQueueButton");
    } else {
        auto& pass = OrvelIcon::Create("Icons/licenseAdventureVIPPrefab");
        pass.SetMargin(Fixed(0.3f)).SetSize(Fluid(2));
        auto& label = OrvelLabel::Create("txt_chestSlotVIPButton");
        label.SetAlignment(OrvelAlign::Left).SetSize(Fluid(3));
        button.Add(Row(pass, label));
    }
    auto& row = Row(message, InFront(button));
    row.SetMargin(Fixed(0.5f), Fixed(0)); // in line with the rows above, which are inside the paper
    return row;
}

OrvelView& ChestSlotOpenConfirmationPopup::Create(GameMenuContext& context, const GoodsItem& chest,
                                                  const GoodsItem& openCost,
                                                  std::function<void(OrvelView&)> onOpenButtonClicked) {
    auto& view = OrvelView::Create<OrvelView>(context.Canvas());
    auto& popup = CreateWindow(view, PopupSize);
    auto& button = OrvelButton::Create("txt_chestSlotOpenNow", {MenuGoodsCostHelper::CostToString(openCost, context)});
    button.AddCallback([&view, onOpenButtonClicked] { onOpenButtonClicked(view); })
        .SetMargin(Fixed(0.2f), Fixed(0.25f));
    auto& content = CreateContent(context, chest);
    content.Add(Row(button)).SetSize(Fixed(ActionLayoutSize));
    popup.Add(Column(CreateHeader(context, chest), content));
    return view;
}

OrvelView& ChestSlotRewardPopup::Create(GameMenuContext& context, const GoodsItem& chest, const GoodsItem& openCost,
                                        std::function<void(OrvelView&)> onDiscardChest,
                                        std::function<void(OrvelView&)> onOpenButtonClicked) {
    auto& view = OrvelView::Create<OrvelView>(context.Canvas());
    auto& popup =
        view.Add(WidgetPopup::Create(context.Canvas(), WidgetGoodsHelper::GetTitle(context, GoodsType::Chest, chest.ID),
                                     WidgetPopup::POPUP_SIZE_MEDIUMSMALL));
    auto& full = OrvelLabel::Create(SlotFullMessageStyle, "txt_chestSlotFullMsg1");
    full.SetSize(Fluid(2));
    auto& reward = OrvelSpacer::Create(7);
    reward.SetMargin(Fixed(0), Fixed(-1));
    reward.Add(WidgetParticle::Create(&SpecialFXBank::Instance().GoodsShineFX, {0, 0, 0.36f})).Play();
    reward.Add(WidgetGoodsHelper::CreateReward(context, chest));
    auto& choice = OrvelLabel::Create(SlotFullMessageStyle, "txt_chestSlotFullMsg2");
    choice.SetAlignment(OrvelAlign::Top).SetMargin(Fixed(0.25f), Fixed(0.5f)).SetSize(Fluid(3));
    popup.Add(Column(full, OrvelSpacer::Create(), reward, OrvelSpacer::Create(), choice));
    popup.AddButton(
        "txt_chestSlotFullDiscardButton", [&view, onDiscardChest] { onDiscardChest(view); },
        OrvelSettings::ButtonNegativeStyle());
    popup.AddButton("", [&view, onOpenButtonClicked] { onOpenButtonClicked(view); })
        .SetText("txt_chestSlotOpenNow", {MenuGoodsCostHelper::CostToString(openCost, context)});
    return view;
}

}
