#include "rewards_inventory/fish_book/fish_book_menu_view.h"

#include "app/session/game_context.h"
#include "app/session/inline_sprites.h"
#include "app/session/player_context.h"
#include "common/enum_util.h"
#include "economy/goods/player_goods_manager.h"
#include "fishing/effects/special_fx_bank.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_particle.h"
#include "hud/widgets/widget_popup.h"
#include "rewards_inventory/fish_book/widget_fish_visual.h"
#include "rewards_inventory/goods/widget_goods_helper.h"
#include "ui/orvel_grid.h"
#include "ui/orvel_viewport.h"

namespace tidewake {

namespace {

constexpr float HEADER = 2, GAP = 0.75f; // layout units

const StyleRef HeaderLabelStyle = MenuStyles::Text({.Font = OrvelSettings::FontMediumParagraph, .Color = WHITE});
const StyleRef ObjectiveLabelStyle = MenuStyles::Paragraph(OrvelSettings::FontSmallParagraph),
               StatLabelStyle = MenuStyles::Paragraph(OrvelSettings::FontMediumParagraph);
const StyleRef PanelStyle = MenuStyles::Box({.Background = Slice9("Slice9/Slice9DarkPrefab", WHITE.WithAlpha(0.3f))});
const StyleRef CardStyle = MenuStyles::Box({.Background = Slice9("Slice9/Slice9PrizeBackgroundPrefab")});
const StyleRef ReadyStyle = MenuStyles::Box( // like that of a fish that can be levelled up
    {.Background = Slice9("Slice9/Slice9SelectorPrefab"), .Margin = OrvelSpacingInfo(Fixed(-0.5f))});
const StyleRef SectionHeaderStyle =
    MenuStyles::Box({.Background = Slice9("Slice9/Slice9DarkBrownPrefab"), .Padding = {Fixed(0.75f), Fixed(0.2f)}});
const StyleRef ScoreStyle = OrvelStyle::On(StatLabelStyle, [](OrvelStyleData& data, const OrvelWidgetState&) {
    data.BackgroundRendererDescriptor = Slice9(OrvelSettings::Slice9Panel);
});

}

FishBookMenuView& FishBookMenuView::Create(GameMenuContext& context, FishBookKind kind) {
    auto& view = OrvelView::Create<FishBookMenuView>(context.Canvas());
    GameContext& game = context.Game();
    const GameStageConfig& stage = game.GameParameters().GameStageConfig;
    view._context = &context;
    view._kind = kind;
    view._fishBook = &game.Player().FishBook();
    view._microCollection = &game.Player().MicroCollection();
    if (const FishFilterConfig* filter = game.Databases().FishFilterDB().GetConfig(stage.FishFilterID))
        view._fishIDs = filter->FishIDs;

    auto& popup = WidgetPopup::CreateClosable(view, "txt_fishBookMenuTitle", WidgetPopup::POPUP_SIZE_BIG);
    auto skyline = Sprite(stage.GetSkylinePath().c_str(), WHITE, OrvelStretch::Full);
    auto& title = OrvelSpacer::Create(MenuStyles::Box({.Background = skyline}), Fixed(3));
    title.Add(OrvelLabel::Create(StatLabelStyle, stage.TitleId())).SetMargin(Fluid(0.3f), Fixed(0.6f)); // on the board
    auto& viewport = OrvelViewport::Create(OrvelSettings::Slice9PanelInsert);
    auto& column = popup.Add(Column(title));
    bool isPlain = !kind.HasUpgrades && !kind.HasPhotos;
    if (isPlain) column.Add(view.CreateScore());
    column.Add(viewport);
    view._scroller = &viewport.Add(OrvelScroller::Create(OrvelDirection::Vertical, 1));
    view._scroller->Add(OrvelSpacer::Create(Fixed(0.5f)));
    if (isPlain) {
        for (auto [fish, text, sprite] : {std::tuple{view._fishBook->GetNormalFishConfigs(view._fishIDs),
                                                     "txt_fishBookFishListRegular", InlineSprites::FishRegular},
                                          {view._fishBook->GetSpecialFishConfigs(view._fishIDs),
                                           "txt_fishBookFishListSpecial", InlineSprites::FishSpecial}}) {
            if (fish.empty() && sprite == InlineSprites::FishSpecial) continue;
            std::ranges::stable_sort(fish, {}, [](const FishConfig* f) { return std::pair(f->Rarity, f->Rank); });
            auto& count = OrvelLabel::Create(
                HeaderLabelStyle,
                FormatText("{0} {1}/{2}", {sprite, view._fishBook->GetFishCaughtCount(fish), fish.size()}));
            count.SetAlignment(OrvelAlign::Right);
            view._scroller->Add(view.CreateSection(text, &count, fish, nullptr));
        }
    } else {
        const LocalizationManager& texts = game.Localization();
        for (const MicroCollection& collection : view._microCollection->Collections()) {
            if (collection.FishConfigs.empty()) continue;
            std::string name = texts.GetString("txt_rarity" + std::string(EnumUtil::Name(collection.Rarity)));
            if (collection.Element != Element::None)
                name += " " + texts.GetString("txt_element" + std::string(EnumUtil::Name(collection.Element)));
            OrvelWidget* mark = nullptr;
            if (auto rating = view._fishBook->FindBestCompletedRating(collection.FishConfigs)) {
                mark = &OrvelIcon::Create("Icons/rating" + std::string(EnumUtil::Name(*rating)) + "Prefab");
                mark->SetConstraint(OrvelConstraint::Square).SetMargin(Fixed(-0.75f)).SetAlignment(OrvelAlign::Right);
            }
            view._scroller->Add(OrvelSpacer::Create(Fixed(GAP)));
            view._scroller->Add(view.CreateSection(name, mark, collection.FishConfigs, &collection));
        }
    }
    view._scroller->Add(OrvelSpacer::Create(Fixed(GAP)));
    if (!isPlain) view._scroller->Add(view.CreateStatPanel());
    view.UpdateScoreLabels();

    view._fishBook->Events().FishBookUpdatedEvent.Join(view, [&view](const FishBookEntryProfile& entry, bool isBest) {
        view.UpdateEntry(entry.HashedId, isBest);
        view.UpdateScoreLabels();
    });
    game.Player().GoodsManager().Events().GoodsInventoryChangedEvent.Join(view,
                                                                          &FishBookMenuView::OnGoodsInventoryChanged);
    view._microCollection->CollectionUpdatedEvent.Join(view, &FishBookMenuView::RefreshCollectionRewards);
    return view;
}

OrvelWidget& FishBookMenuView::CreateSection(const std::string& title, OrvelWidget* headerMark, const Configs& fish,
                                             const MicroCollection* rewarded) {
    bool pays = rewarded && _microCollection->UseCollectionRewards();
    int columns = pays ? 3 : 4;
    float cell = _kind.HasPhotos ? (pays ? 5.5f : 7) : pays ? 7 : 8;
    int rows = std::max(rewarded ? 2 : 1, (int(fish.size()) + columns - 1) / columns);

    auto& header = OrvelLayout::Create(SectionHeaderStyle, OrvelDirection::Horizontal);
    header.SetSize(Fixed(HEADER)).SetZOffset(-1.6f); // in front of the light behind new fish
    header.Add(OrvelLabel::Create(HeaderLabelStyle, title)).SetAlignment(OrvelAlign::Left).SetSize(Fluid(3));
    if (headerMark) header.Add(*headerMark);

    auto& grid = OrvelGrid::Create(columns, rows);
    const GameModeConfig& mode = _context->Game().GameParameters().GameModeConfig;
    for (const FishConfig* config : fish) {
        auto& button = grid.Add(OrvelButton::Create(OrvelSettings::TransparentStyle()));
        button.AddCallback([this, config] { FishClickedEvent.Raise(*config); });
        auto& entry = button.Add(WidgetFishBookEntry::Create(*_fishBook, *config, _kind,
                                                             PlayerFishBook::GetFishPictureName(mode, config->Id)));
        entry.SetMargin(Fluid(0.07f));
        _fishEntries[config->HashedId()] = &entry;
        UpdateEntry(config->HashedId(), _fishBook->IsNewFish(config->HashedId()));
    }
    auto& page = CreateScenery(fish, columns, rows);
    page.Add(grid);
    auto& body = Row(page);
    if (pays) body.Add(*(_collectionRewards[rewarded->Id] = &CreateRewardLayout(*rewarded)));
    float height = cell * float(rows);
    body.SetSize(Fixed(height));
    auto& section = Column(header, body);
    section.SetSize(Fixed(height + HEADER));
    return section;
}

OrvelWidget& FishBookMenuView::CreateScenery(const Configs& fish, int columns, int rows) {
    auto& scenery = OrvelSpacer::Create(2);
    if (fish.empty()) return scenery;
    // The find and the distant fish are where the grid is empty: to the right of a single tile, otherwise in the last
    // row.
    bool isAlone = fish.size() == 1;
    int tiles = isAlone ? 1 : std::max(0, int(fish.size()) - (rows - 1) * columns);
    float left = float(tiles) / float(columns), top = isAlone ? 0 : float(rows - 1) / float(rows);
    float findWidth = 0.62f * (isAlone ? 1 : 1 - left);
    auto& sea = CreateSea(_context->Game().GameParameters().GameStageConfig, *fish.front(), findWidth);
    scenery.Add(sea).SetMargin({Fixed(0.3f), Fixed(0.15f), OrvelSize::Default(), OrvelSize::Default()});
    if (tiles < columns)
        sea.Insert(0, CreateDistantFish(fish)).SetMargin({Fluid(top), Fixed(2), Fluid(left), Fixed(0)});
    return scenery;
}

OrvelWidget& FishBookMenuView::CreateRewardLayout(const MicroCollection& collection) {
    auto& panel = OrvelSpacer::Create(PanelStyle);
    panel.SetMargin(Fixed(0.2f), Fixed(0.5f)).SetPadding(Fixed(0.25f));
    auto& card = panel.Add(OrvelLayout::Create(CardStyle, OrvelDirection::Vertical));
    _collectionRedeemButtons.erase(collection.Id);
    if (collection.NextRedeemRating > Rating::S) {
        card.Add(OrvelIcon::Create("Icons/iconCheckmarkPrefab")).SetMargin(Fixed(2));
        return panel;
    }
    auto reward = _microCollection->GetReward(collection.NextRedeemRating, collection.Rarity);
    if (!reward || reward->IsEmpty()) return panel;
    card.Add(OrvelLabel::Create("txt_fishBookNextReward")).SetMargin(Fixed(0.3f), OrvelSize::Default());
    card.Add(OrvelLabel::Create(ObjectiveLabelStyle, "txt_fishBookObjective",
                                {InlineSprites::FromRating(collection.NextRedeemRating)}))
        .SetSize(Fluid(2));
    auto& redeem = card.Add(OrvelButton::Create());
    redeem.SetMargin(Fixed(0.3f)).SetPadding(Fixed(0.5f), Fixed(0.85f)).SetSize(Fluid(3));
    auto& prize = redeem.Add(OrvelPivot::Create());
    prize.SetScale({1.3f, 1.3f, 1});
    bool isReady = _microCollection->CanRedeemReward(collection);
    if (isReady) {
        panel.Add(OrvelSpacer::Create(ReadyStyle));
        redeem.Insert(0, CreateBurst(0.9f));
        Tweens::Between(prize, 0.5f, 1.25f, 1.5f, [&prize](float size) { prize.SetScale({size, size, 1}); })
            .Ease(Ease::InOutSine)
            .Loop(FOREVER, Repeat::Yoyo);
        redeem.Add(WidgetParticle::Create(&SpecialFXBank::Instance().ChestReadyFX, {0, 0, -0.3f})).Play();
    }
    prize.Add(WidgetGoodsHelper::CreateRewardCompact(_context->Game().Databases(), *reward->begin()));
    redeem.SetInteractable(isReady);
    redeem.AddCallback([this, element = collection.Element, rarity = collection.Rarity] {
        CollectionRedeemClickedEvent.Raise(element, rarity);
    });
    _collectionRedeemButtons[collection.Id] = &redeem;
    return panel;
}

void FishBookMenuView::RefreshCollectionRewards() {
    for (auto& [id, panel] : _collectionRewards) {
        const MicroCollection* collection = _microCollection->Find(id);
        if (!collection) continue;
        OrvelWidget& row = *panel->Parent();
        panel->Destroy();
        panel = &row.Add(CreateRewardLayout(*collection));
    }
}

OrvelButton& FishBookMenuView::CreateHelpButton() {
    FishScoreHelpButton = &OrvelButton::Create(OrvelSettings::TransparentStyle());
    FishScoreHelpButton->SetConstraint(OrvelConstraint::Square).SetMargin(Fixed(-0.25f));
    FishScoreHelpButton->Add(OrvelIcon::Create("Icons/iconHelpPrefab"));
    return *FishScoreHelpButton;
}

OrvelWidget& FishBookMenuView::CreateScore() {
    _fishScoreLabel = &OrvelLabel::Create(ScoreStyle, "");
    _fishScoreLabel->SetDynamicTextFormatting([](std::string score) { return InlineSprites::FishScore + score; });
    auto& panel = OrvelSpacer::Create();
    panel.Add(*_fishScoreLabel);
    panel.Add(CreateHelpButton()).SetAlignment(OrvelAlign::Right).SetMargin(Fluid(0.1f));
    auto& row = Row(OrvelSpacer::Create(0.5f), panel, OrvelSpacer::Create(0.5f));
    row.SetSize(Fixed(3));
    return row;
}

OrvelWidget& FishBookMenuView::CreateStatPanel() {
    auto& panel = OrvelSpacer::Create(PanelStyle);
    panel.Add(OrvelSpacer::Create(CardStyle)).SetMargin(Fixed(0.25f));
    auto& rows = panel.Add(OrvelLayout::Create(OrvelDirection::Vertical));
    rows.SetMargin(Fixed(0.25f));
    auto add = [&rows](const char* sprite, const char* name, OrvelWidget* button) {
        auto& label = OrvelLabel::Create(StatLabelStyle, name);
        label.SetDynamicTextFormatting([sprite](std::string text) { return sprite + (" " + text); });
        label.SetAlignment(OrvelAlign::Left).SetSize(Fluid(2));
        auto& value = OrvelLabel::Create(StatLabelStyle, "");
        value.SetAlignment(OrvelAlign::Right);
        if (!button) button = &OrvelSpacer::Create();
        button->SetSize(Fixed(2));
        auto& row = rows.Add(Row(label, value, *button));
        row.SetPadding({Fixed(0.3f), Fixed(0.3f), Fixed(0.75f), Fixed(0)});
        return &value;
    };
    _fishScoreLabel = add(InlineSprites::FishScore, "txt_fishBookFishListFigherScore", &CreateHelpButton());
    if (_kind.HasUpgrades) _upgradeCountLabel = add(InlineSprites::XPStar, "txt_fishBookFishListXP", nullptr);
    auto addCount = [&](const char* sprite, const char* name, const Configs& fish) {
        if (!fish.empty())
            add(sprite, name, nullptr)
                ->SetText(FormatText("{0}/{1}", {_fishBook->GetFishCaughtCount(fish), fish.size()}));
    };
    addCount(InlineSprites::FishRegular, "txt_fishBookFishListRegular", _fishBook->GetNormalFishConfigs(_fishIDs));
    addCount(InlineSprites::FishSpecial, "txt_fishBookFishListSpecial", _fishBook->GetSpecialFishConfigs(_fishIDs));
    panel.SetSize(Fixed(2 * float(rows.GetChilds().size())));
    return panel;
}

void FishBookMenuView::UpdateScoreLabels() {
    auto show = [](OrvelLabel* label, int value, int max) {
        if (label) label->SetText(FormatText("{0}/{1}", {value, max}));
    };
    show(_fishScoreLabel, _fishBook->ComputeFisherScoreForFishIDs(_fishIDs), _fishBook->GetFisherScoreMax(_fishIDs));
    show(_upgradeCountLabel, _fishBook->ComputeTotalUpgradeCount(_fishIDs), _fishBook->GetUpgradeCountMax(_fishIDs));
}

void FishBookMenuView::UpdateEntry(uint16_t fish, bool isNew) {
    auto entry = _fishEntries.find(fish);
    const FishConfig* config = _context->Game().Databases().FishDB().GetConfigByHashedId(fish);
    if (entry != _fishEntries.end() && config)
        entry->second->UpdateFish(_fishBook->GetByHashedId(fish), isNew, CanAffordUpgradeCost(*config));
}

bool FishBookMenuView::CanAffordUpgradeCost(const FishConfig& fish) const {
    auto cost = _fishBook->GetUpgradeCost(fish);
    return cost && _context->Game().Player().GoodsManager().CanExpense(*cost);
}

OrvelWidget* FishBookMenuView::GetUpgradableFishWidget() const {
    const FishConfig* fish = _kind.HasUpgrades ? _fishBook->GetCheapestUpgradableFish(&_fishIDs) : nullptr;
    if (!fish || !CanAffordUpgradeCost(*fish)) return nullptr;
    auto entry = _fishEntries.find(fish->HashedId());
    return entry == _fishEntries.end() ? nullptr : entry->second;
}

void FishBookMenuView::OnFocus() {
    OrvelView::OnFocus();
    auto redeemable = _collectionRedeemButtons.find(_microCollection->GetRedeemableCollectionId());
    OrvelWidget* shown = redeemable != _collectionRedeemButtons.end() ? redeemable->second : GetUpgradableFishWidget();
    if (shown) _scroller->ScrollToOverTime(*shown, OrvelScrollerScrollBehavior::Middle, 0.25f);
}

void FishBookMenuView::OnGoodsInventoryChanged(const GoodsItem& goods, int delta) {
    if (!delta || !_kind.HasUpgrades) return;
    for (auto& [id, entry] : _fishEntries) {
        const FishConfig* fish = _context->Game().Databases().FishDB().GetConfigByHashedId(id);
        auto cost = fish ? _fishBook->GetUpgradeCost(*fish) : std::nullopt;
        if (cost && cost->GoodsType == goods.GoodsType && cost->ID == goods.ID)
            UpdateEntry(id, _fishBook->IsNewFish(id));
    }
}

}
