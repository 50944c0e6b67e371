#include "rewards_inventory/fish_book/fish_details_views.h"

#include "app/session/game_context.h"
#include "app/session/inline_sprites.h"
#include "app/session/player_context.h"
#include "common/localization.h"
#include "economy/leaderboards/fisher_score_widgets.h"
#include "fishing/fish_book/player_fish_book.h"
#include "gamedata/fish_util.h"
#include "gamedata/game_parameters.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_popup.h"
#include "rewards_inventory/fish_book/fish_book_menu_controller.h"
#include "rewards_inventory/fish_book/widget_fish_book_entry.h"
#include "rewards_inventory/goods/widget_goods_helper.h"
#include "ui/orvel_clicks.h"
#include "ui/orvel_extension.h"

namespace tidewake {

namespace {

const StyleRef BonusStyle = MenuStyles::Paragraph(OrvelSettings::FontMediumParagraph),
               DescriptionStyle = MenuStyles::Paragraph(OrvelSettings::FontSmallParagraph, OrvelAlign::Bottom),
               MissingFishStyle = MenuStyles::Paragraph(OrvelSettings::FontVerySmallParagraph, OrvelAlign::Top),
               RewardTitleStyle = MenuStyles::Paragraph(OrvelSettings::FontVerySmallParagraph);
const StyleRef RewardBoxStyle =
    MenuStyles::Box({.Background = Slice9("Slice9/Slice9DarkPrefab", {0.5f, 0.5f, 0.5f, 0.5f}),
                     .Padding = OrvelSpacingInfo(Fixed(0.2f)),
                     .Margin = {Fixed(0), Fixed(-1.7f), Fixed(0.3f), Fixed(-0.3f)}}); // down to the ranking
const StyleRef RewardListStyle = MenuStyles::Box({.Background = Slice9("Slice9/Slice9PrizeBackgroundPrefab")}),
               TextStyle = MenuStyles::Box({.Background = Slice9("Slice9/Slice9MarginsPrefab")});
const StyleRef MaxedStyle = OrvelStyle::On(OrvelSettings::ButtonStyle(), [](OrvelStyleData& data, const auto&) {
    static const StyleRef text =
        MenuStyles::Text({.Color = WHITE, .Margin = {Fixed(2.5f), Fixed(0.4f), Fixed(1), Fixed(1)}});
    data.DisabledBackgroundRendererDescriptor = Slice9("Slice9/Slice9TrophyPrefab");
    data.ButtonLabelStyle = text;
});
const StyleRef PhotoViewStyle = MenuStyles::Backdrop(BLACK.WithAlpha(0.9f));

std::string Enlarge(const std::string& text) { return "<size=+3>" + text + "</size>"; }
FishBookEntryProfile EntryOf(GameMenuContext& context, const FishConfig& fish) {
    return context.Game().Player().FishBook().GetByHashedId(fish.HashedId());
}
WidgetFishVisual& CreateVisual(GameMenuContext& context, const FishConfig& fish) {
    auto& visual = WidgetFishVisual::Create(fish, EntryOf(context, fish).Scale > 0,
                                            context.Game().GameParameters().GameStageConfig);
    visual.SetSize(Fluid(1.5f));
    return visual;
}
// Returns a crown, and a light that runs over the plate of a fish that has reached the highest level.
OrvelWidget& CreateCrown() {
    auto& place = OrvelSpacer::Create();
    auto& path = place.Add(OrvelPivot::Create());
    auto& gleam = path.Add(OrvelIcon::Create("Icons/gleamPrefab"));
    gleam.SetMargin({Fixed(0.4f), Fixed(0.5f), Fixed(0), Fixed(0)});
    place.Add(OrvelIcon::Create("Icons/crownPrefab")).SetMargin({Fixed(0.5f), Fixed(3), Fixed(0), Fixed(0)});
    place.SetZOffset(-0.05f); // behind the text of the button
    for (OrvelWidget* part : place.GetChilds()) part->SetZOffset(0);
    gleam.SetZOffset(0);
    auto run = [&path, &gleam](float time) { // the light passes in the first of three seconds
        float way = std::min(3 * time, 1.f);
        path.SetOffset({(way - 0.5f) * 0.75f * path.ZoneWidth(), 0, 0});
        gleam.SetColor(WHITE.WithAlpha(std::sin(way * PI)));
    };
    Tweens::Between(path, 3, 0.f, 1.f, run).Ease(Ease::Linear).Loop();
    return place;
}
OrvelWidget& CreateRanking(GameMenuContext& context, const FishConfig& fish) {
    auto& ranking = WidgetBestFishRanking::Create(context, fish, EntryOf(context, fish));
    ranking.SetMargin(Fluid(0.05f), OrvelSize::Default()).SetSize(Fixed(6));
    return ranking;
}

}

FishBookUpgradeMenuView& FishBookUpgradeMenuView::Create(GameMenuContext& context, const FishConfig& fishConfig) {
    auto& view = OrvelView::Create<FishBookUpgradeMenuView>(context.Canvas());
    view._context = &context;
    view._fishConfig = &fishConfig;
    view._popup = &WidgetPopup::CreateClosable(view, "", WidgetPopup::POPUP_SIZE_MEDIUM);

    view._bonusLevelMeter = &OrvelMeter::Create(WidgetFishBookEntry::MeterStyle(), OrvelDirection::Horizontal, 0);
    view._bonusLevelMeter->SetMargin(Fluid(0.3f), OrvelSize::Default()).SetSize(Fixed(1.5f));
    view._bonusLevelMeterLabel = &view._bonusLevelMeter->Add(OrvelLabel::Create(""));
    auto& description = OrvelLabel::Create(DescriptionStyle, "txt_upgradeFishDescription",
                                           {context.Game().Localization().GetString(fishConfig.TitleId())});
    description.SetSize(Fixed(2));
    view._fishSizeBonusLabel = &OrvelLabel::Create(BonusStyle, "");
    view._fishSizeBonusLabel->SetSize(Fixed(2));

    view.UpgradeButton = &OrvelButton::Create("");
    view.UpgradeButton->SetPadding(Fixed(0.25f)).SetSize(Fluid(3));
    view._crown = &view.UpgradeButton->Add(CreateCrown());
    view._rewards = &OrvelSpacer::Create(RewardBoxStyle);
    auto& rewards = view._rewards->Add(OrvelLayout::Create(RewardListStyle, OrvelDirection::Vertical));
    rewards.SetPadding(Fixed(0.1f), Fixed(0.2f));
    auto& title = rewards.Add(OrvelLabel::Create(RewardTitleStyle, "txt_upgradeFishRewards"));
    title.SetDynamicTextFormatting(Enlarge);
    title.SetSize(Fluid(1.8f));
    for (std::string reward : {FormatText("+{0}%", {RoundToWhole(double(100 * FishUtil::GetFishSizeBonus(1)))}),
                               FormatText("+{0}{1}", {InlineSprites::XPStar, FishUpgradeConfig::XP}),
                               FormatText("+{0}{1}", {InlineSprites::Cash, FishUpgradeConfig::CASH})})
        rewards.Add(OrvelLabel::Create(reward)).SetMargin(OrvelSize::Default(), Fixed(0.07f)).SetSize(Fluid(2));
    auto& buttons = Row(OrvelSpacer::Create(), *view.UpgradeButton, *view._rewards);
    buttons.SetSize(Fixed(MenuConstants::BigButtonHeight));
    view._missingFishAmountLabel = &OrvelLabel::Create(MissingFishStyle, "");
    view._missingFishAmountLabel->SetMargin({Fixed(0.4f), Fixed(0.2f), Fluid(0.2f), Fluid(0.2f)}).SetSize(Fixed(2.2f));
    view._missingFishAmountLabel->SetDynamicTextFormatting(Enlarge);
    view._visual = &CreateVisual(context, fishConfig);
    auto& text = Column(*view._bonusLevelMeter, description, *view._fishSizeBonusLabel);
    text.SetStyle(TextStyle);
    text.SetSize(Fixed(5.5f));
    view._popup->Add(
        Column(*view._visual, text, buttons, *view._missingFishAmountLabel, CreateRanking(context, fishConfig)));
    view.RefreshFish(false);
    // Update the upgrade button now, because the tutorial checks it as soon as the popup opens.
    view.OnUpdate();
    context.Game().Player().FishBook().Events().FishBookUpdatedEvent.Join(
        view, [&view](const FishBookEntryProfile& entry, bool) {
            if (entry.HashedId == view._fishConfig->HashedId()) view.RefreshFish(true);
        });
    return view;
}

void FishBookUpgradeMenuView::OnUpdate() {
    const PlayerFishBook& book = _context->Game().Player().FishBook();
    UpgradeButton->SetInteractable(book.IsUpgradable(*_fishConfig) && !_context->FishBookMenu().AwaitsLevel());
}

void FishBookUpgradeMenuView::RefreshFish(bool animate) {
    const PlayerFishBook& book = _context->Game().Player().FishBook();
    const LocalizationManager& texts = _context->Game().Localization();
    FishBookEntryProfile entry = book.GetByHashedId(_fishConfig->HashedId());
    const FishUpgradeConfig* ladder = book.GetUpgradeConfig(*_fishConfig);
    bool isMaxed = entry.Level >= WidgetFishBookEntry::MAX_LEVEL;
    const GoodsItem* cost = ladder ? ladder->GetCost(entry.Level) : nullptr;
    int needed = ladder ? ladder->GetAmount(entry.Level) : INT32_MAX;
    bool hasFish = entry.Count >= needed;
    std::string name = texts.GetString(_fishConfig->TitleId());

    _popup->SetTitle("txt_upgradeFishViewTitle", {texts.GetString("txt_fishLevel", {entry.Level}), name});
    if (isMaxed) {
        _bonusLevelMeter->SetRatio(0);
        _bonusLevelMeterLabel->SetText("MAX");
    } else if (cost && needed > 0) {
        float ratio = std::min(1.f, float(entry.Count) / float(needed));
        _bonusLevelMeter->SetRatio(animate ? 0 : ratio);
        if (animate) _bonusLevelMeter->AnimateTo(ratio, 0.3f);
        _bonusLevelMeterLabel->SetText(FormatText("{0}/{1}", {entry.Count, needed}));
    }
    if (animate) DOBerp(*_fishSizeBonusLabel, 2.5f, 0.3f);
    if (std::exchange(_level, entry.Level) < entry.Level && animate) {
        _visual->Jump();
        _context->Events.FishLevelReachedEvent.Raise();
    }
    _fishSizeBonusLabel->SetText(
        FormatText("<size=+5>{0}%</size>", {RoundToWhole(double(100 * FishUtil::GetFishSizeBonus(entry.Level)))}));
    UpgradeButton->SetText(isMaxed   ? "txt_upgradeFishMaxed"
                           : hasFish ? "txt_upgradeFishButton"
                                     : "txt_upgradeFishButtonNotEnoughFish",
                           {cost ? MenuGoodsCostHelper::CostToString(*cost, *_context) : ""});
    if (isMaxed) UpgradeButton->SetStyle(MaxedStyle);
    _crown->SetVisible(isMaxed);
    _rewards->SetVisible(!isMaxed);
    _missingFishAmountLabel->SetVisible(cost && !hasFish);
    if (cost) _missingFishAmountLabel->SetText("txt_missingFishDetails", {std::max(0, needed - entry.Count), name});
}

FishBookFishDetailsView& FishBookFishDetailsView::Create(GameMenuContext& context, const FishConfig& fishConfig) {
    auto& view = OrvelView::Create<FishBookFishDetailsView>(context.Canvas());
    auto& popup = WidgetPopup::CreateClosable(view, fishConfig.TitleId(), WidgetPopup::POPUP_SIZE_MEDIUMSMALL);
    popup.Add(
        Column(CreateVisual(context, fishConfig), OrvelSpacer::Create(Fixed(1)), CreateRanking(context, fishConfig)));
    return view;
}

FishBookPhotoDetailsView& FishBookPhotoDetailsView::Create(GameMenuContext& context, const FishConfig& fishConfig,
                                                           const std::string& pictureName) {
    auto& view = OrvelView::Create<FishBookPhotoDetailsView>(context.Canvas());
    view.SetStyle(PhotoViewStyle);
    view._pictureLayout = &OrvelSpacer::Create();
    view._pictureLayout->SetConstraint(OrvelConstraint::Square).SetMargin(Fixed(2));
    if (OrvelIcon* photo = CreateFishPhoto(pictureName)) {
        view._pictureLayout->Add(*photo);
        auto& pivot = OrvelPivot::Create({0, -1, -1});
        view._pictureLayout->Add(Column(OrvelSpacer::Create(), pivot));
        pivot.SetSize(Fixed(MenuConstants::ButtonHeight));
        view.ShareButton = &pivot.Add(OrvelButton::Create("txt_fishCaughtButtonShare"));
        view.ShareButton->SetMargin(Fluid(0.15f), OrvelSize::Default());
        MenuStyles::AddIconAtLeft(*view.ShareButton, "Icons/iconSharePrefab");
    } else {
        view._pictureLayout->Add(CreateVisual(context, fishConfig));
    }
    view.Add(WidgetHorizontalSpacer::Create(OrvelSettings::DefaultStyle(), 40))
        .Add(Column(OrvelSpacer::Create(), *view._pictureLayout, OrvelSpacer::Create(),
                    CreateRanking(context, fishConfig), OrvelSpacer::Create()));
    return view;
}

void FishBookPhotoDetailsView::LayoutImpl(Rect zone) {
    constexpr float DefaultPictureHeight = 30, REST = 6.75f;
    if (Canvas()) {
        float height = std::min(zone.Height / Canvas()->Camera().ReferenceRatio - REST, DefaultPictureHeight);
        if (_pictureLayout->Size()->Units() != height) _pictureLayout->SetSize(Fixed(height));
    }
    OrvelView::LayoutImpl(zone);
}

bool FishBookPhotoDetailsView::HandleFinger(const FingerRef& finger) {
    // Check the share button first, because it sticks out of the photo.
    if (ShareButton && ShareButton->TouchIsInZone(finger->Touch)) return ShareButton->HandleFinger(finger), true;
    if (!OrvelView::HandleFinger(finger) && HasFocus() && OrvelClicks::Of(Scene()).AcceptClosingTouch(finger->Touch))
        Canvas()->Close(*this);
    return true;
}

}
