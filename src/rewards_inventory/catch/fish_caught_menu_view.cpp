#include "rewards_inventory/catch/fish_caught_menu_view.h"

#include "app/session/game_context.h"
#include "app/session/inline_sprites.h"
#include "app/session/player_context.h"
#include "common/enum_util.h"
#include "economy/leaderboards/fisher_score_widgets.h"
#include "economy/leaderboards/leaderboard_manager.h"
#include "fishing/effects/special_fx_bank.h"
#include "fishing/fish_book/player_fish_book.h"
#include "gamedata/fish_util.h"
#include "gamedata/game_parameters.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_particle.h"
#include "hud/widgets/widget_rarity.h"
#include "tutorial/player_tutorial_manager.h"
#include "ui/orvel_extension.h"
#include "ui/orvel_prefab.h"
#include "ui/orvel_slice9_renderer.h"

namespace tidewake {

namespace {

constexpr float SellButtonHeight = 5, RankingWidgetHeight = 4.5f, DefaultPictureHeight = 30, LayoutMarginSize = 1.5f;
constexpr float BUTTON_WIDTH = 26;

const StyleRef ViewStyle = MenuStyles::Backdrop(OrvelSettings::DarkSemiTransparent);
const StyleRef SellStyle = MenuStyles::Text({.Font = OrvelSettings::FontBigLabel});
const StyleRef TitleStyle =
    MenuStyles::Text({.Font = OrvelSettings::FontVeryBigLabel, .Gradient = OrvelSettings::DefaultGradient});

// Puts the widget in the middle of a row and makes it as wide as the buttons.
OrvelLayout& Centered(OrvelWidget& widget) {
    widget.SetSize(Fixed(BUTTON_WIDTH));
    return Row(OrvelSpacer::Create(), widget, OrvelSpacer::Create());
}

}

FishCaughtMenuView& FishCaughtMenuView::Create(GameMenuContext& context, const FishConfig& fish,
                                               const FishCatch& caught, MaterialRef photo) {
    auto& view = OrvelView::Create<FishCaughtMenuView>(context.Canvas());
    view._context = &context;
    view._fish = &fish;
    view._caught = caught;
    view._fishRating = FishUtil::ComputeRatingFromFactor(caught.Fish.ScaleFactor);
    PlayerFishBook& book = context.Game().Player().FishBook();
    view._isBestFish = book.IsBestFish(caught.Fish.HashedId, caught.Fish.ScaleFactor);
    bool teaches = view.IsXPTutorialNeeded();

    view.SetStyle(ViewStyle);
    const auto& effects = SpecialFXBank::Instance().CatchFX;
    size_t rarity = std::clamp(size_t(fish.Rarity), size_t(1), effects.size());
    view._shine = &view.Add(WidgetParticle::Create(&effects[rarity - 1], {}));
    auto& column = view.Add(OrvelLayout::Create(OrvelDirection::Vertical));
    column._activeLayoutWarning = false;
    column.SetMargin(Fixed(LayoutMarginSize), OrvelSize::Default());
    view._topSpacer = &column.Add(OrvelSpacer::Create());
    view.PictureLayout = &column.Add(view.CreatePicture(std::move(photo)));
    if (!teaches) {
        auto& ranking = WidgetBestFishRanking::Create(context, fish, book.GetByHashedId(fish.HashedId()));
        ranking.SetMargin({Fixed(-0.5f), Fixed(0.2f), Fixed(0.5f), Fixed(0.5f)});
        ranking.IgnoreTouches(1.5f); // the player may still be reeling in
        if (view._isBestFish) (view._bestLengthLabel = ranking.BestLength)->SetText("");
        view._rankingSpacer = &column.Add(Centered(ranking));
        view._rankingSpacer->SetSize(Fixed(RankingWidgetHeight));
    }
    auto& sell = column.Add(OrvelPivot::Create({0, 0, -1}));
    sell.SetSize(Fixed(SellButtonHeight));
    sell.Add(Centered(*(view.SellButton = &view.CreateSellButton())));
    view.SellButton->SetVisible(!teaches);
    column.Add(OrvelSpacer::Create());

    context.Game().LeaderboardManager().Events().LeaderboardRefreshedEvent.Join(
        view, &FishCaughtMenuView::OnLeaderboardRefreshed);
    view.SetNonPictureWidgetVisible(false);
    view._shine->Play();
    view.StartAnimation();
    return view;
}

bool FishCaughtMenuView::IsXPTutorialNeeded() const {
    return _caught.XP > 0 && !_context->Game().Player().TutorialManager().IsCompleted(TutorialID::XP);
}

// Creates the photo, with title, details, flash and share button on top of it.
OrvelWidget& FishCaughtMenuView::CreatePicture(MaterialRef photo) {
    auto& picture = OrvelSpacer::Create();
    picture.SetConstraint(OrvelConstraint::Square).SetMargin(Fixed(2));
    picture.SetLayer(int(OrvelSettings::UILayer::GUIFishingPicture));

    constexpr Color WATER = Hex(0x27C3E0);
    auto& quad = photo ? OrvelQuadRenderer::Create(photo) : OrvelQuadRenderer::Create(WATER);
    auto& photoIcon = picture.Add(OrvelIcon::Create(quad));
    if (!photo) photoIcon.Add(OrvelPrefab::Create(_fish->GetMenuPrefabPath())).SetMargin(Fluid(0.2f));
    constexpr const char *FRAME = "Slice9/slice9PolaroidFramePrefab",
                         *TRIMS[] = {"Slice9/slice9PolaroidTrim2Prefab", "Slice9/slice9PolaroidTrim3Prefab",
                                     "Slice9/slice9PolaroidTrim4Prefab", "Slice9/slice9PolaroidTrim5Prefab"};
    auto addFrame = [&](const char* path) {
        // The frame is tilted, but the share button on its lower part is upright, and needs more space.
        constexpr float RIM = -0.5f, FOOT = -1.5f;
        photoIcon.Add(OrvelIcon::Create(OrvelSlice9Renderer::Create(_context->Canvas().MaterialCache(), path)))
            .SetMargin({Fixed(RIM), Fixed(FOOT), Fixed(RIM), Fixed(RIM)});
    };
    addFrame(FRAME);
    if (_fish->Rarity >= Rarity::Uncommon)
        addFrame(TRIMS[std::min(int(_fish->Rarity), int(Rarity::Legendary)) - int(Rarity::Uncommon)]);

    _titleLabel = &OrvelLabel::Create(TitleStyle, "");
    auto& title = picture.Add(Column(*_titleLabel, OrvelSpacer::Create()));
    _titleLabel->SetSize(Fixed(5)); // LayoutChildsImpl moves it up, out of the picture
    title.SetZOffset(-2);

    auto& info = CreatePictureInfo();
    picture.Add(Column(info, OrvelSpacer::Create())).SetMargin(Fixed(1.5f)).SetZOffset(-1);
    info.SetSize(Fixed(5));

    _flashOverlay = &picture.Add(OrvelIcon::Create(OrvelQuadRenderer::Create(WHITE)));
    _flashOverlay->SetZOffset(-1.5f);

    auto& sharePivot = OrvelPivot::Create({0, -0.5f, -1});
    picture.Add(Column(OrvelSpacer::Create(), sharePivot));
    sharePivot.SetSize(Fixed(MenuConstants::ButtonHeight));
    if (!IsXPTutorialNeeded()) {
        ShareButton = &sharePivot.Add(OrvelButton::Create("txt_fishCaughtButtonShare"));
        ShareButton->SetMargin(Fluid(0.15f), OrvelSize::Default()).SetAlignment(OrvelAlign::Bottom);
        MenuStyles::AddIconAtLeft(*ShareButton, "Icons/iconSharePrefab");
    }
    return picture;
}

// Creates the details on the photo: name and stars on the left, the length next to the name, and the grade in the
// corner.
OrvelWidget& FishCaughtMenuView::CreatePictureInfo() {
    auto& name = OrvelLabel::Create(_fish->TitleId());
    name.SetWordWrapping(true).SetAlignment(OrvelAlign::Left).SetSize(Fluid(5));
    _fishLengthLabel = &OrvelLabel::Create(MenuStyles::SmallLabel(), "");
    _fishLengthLabel->SetSize(Fluid(2));
    _fishLengthRankingLabel = &OrvelLabel::Create(MenuStyles::SmallLabel(), "");
    auto& length = Column(*_fishLengthLabel, *_fishLengthRankingLabel);
    length.SetMargin({OrvelSize::Default(), Fixed(-0.75f), Fixed(0.2f), Fixed(0.2f)}).SetSize(Fluid(2));
    auto& rating = OrvelPivot::Create({0.5f, 0, -0.5f});
    rating.SetMargin(Fixed(-0.6f));
    std::string letter(EnumUtil::Name(_fishRating));
    _ratingIcon = &rating.Add(OrvelIcon::Create("Icons/rating" + letter + "Prefab"));
    _ratingIcon->SetVisible(false);

    PlayerFishBook& book = _context->Game().Player().FishBook();
    uint16_t id = _fish->HashedId();
    if (book.IsNewFish(id)) {
        _titleLabel->SetText("txt_fishCaughtNew");
        book.ClearNewEntry(id);
    } else if (_isBestFish) {
        _titleLabel->SetText("txt_fishCaughtBest");
    }
    // Mark this best size as announced, even if the title says that the species is new. Otherwise, the next fish of the
    // same size would be announced as a new best.
    book.ClearBestEntry(id);
    auto& stars = WidgetRarity::Create(_fish->Rarity, 1.3f);
    stars.SetSize(Fluid(2));
    auto &first = Row(name, length, rating), &second = Row(stars, OrvelSpacer::Create());
    first.SetSize(Fluid(2));
    return Column(first, second);
}

OrvelButton& FishCaughtMenuView::CreateSellButton() {
    auto& button = OrvelButton::Create();
    const FishCatch& c = _caught;
    const char* coin = InlineSprites::Coin;
    std::string plus, sum;
    if (c.SellPlus > 0) plus = FormatText("<size=80%> <color=yellow>+{0}%</color></size>", {c.SellPlus});
    if (c.Multiplier > 1)
        sum = FormatText("<size=80%>{0}{1}{2} x {3} =</size> +{4}{5}",
                         {coin, c.FishValue, plus, c.Multiplier, coin, c.GetTotalCoins()});
    else if (c.SellPlus <= 0)
        sum = FormatText("+{0}{1}", {coin, c.GetTotalCoins()});
    else
        sum = FormatText("+{0}{1}{2} = {3}", {coin, c.FishValue, plus, c.GetTotalCoins()});
    auto &caption = Row(OrvelLabel::Create(SellStyle, "txt_fishCaughtButtonSell")),
         &price = Row(OrvelLabel::Create(SellStyle, sum));
    if (c.XP > 0 && (!_context->Game().GameParameters().GameModeConfig.FishUpgrade || IsXPTutorialNeeded())) {
        caption.Add(OrvelLabel::Create(TitleStyle, "txt_fishCaughtNew"));
        _xpIcon = &price.Add(OrvelLabel::Create(SellStyle, FormatText("+{0}{1}", {InlineSprites::XPStar, c.XP})));
    }
    button.Add(Column(caption, price)).SetMargin(Fixed(0.3f));
    return button;
}

Vec3 FishCaughtMenuView::GetXPIconPosition() const {
    return _xpIcon ? _xpIcon->Object().WorldPosition() : Vec3{_context->Canvas().Camera().Middle(), 0};
}

void FishCaughtMenuView::SetNonPictureWidgetVisible(bool visible) {
    if (ShareButton) ShareButton->IgnoreTouches().SetVisible(visible); // the player may still be reeling in
    if (_titleLabel) _titleLabel->SetVisible(visible);
}

void FishCaughtMenuView::RemoveNonPictureWidgets() {
    if (ShareButton) std::exchange(ShareButton, nullptr)->Destroy();
    if (_titleLabel) std::exchange(_titleLabel, nullptr)->Destroy();
}

void FishCaughtMenuView::Stamp(OrvelWidget& stamp, float from, float seconds, float delay,
                               std::function<void()> whenDown) {
    stamp.Object().SetScale(from);
    Tweens::Scale(stamp.Object(), seconds, 1)
        .Delay(delay)
        .OnStart([this, &stamp] {
            stamp.SetVisible(true);
            _context->Events.StampingStartedEvent.Raise();
        })
        .Then(std::move(whenDown));
}

// The photo stays free of the rays and confetti that follow a stamp.
Vec3 FishCaughtMenuView::BehindPhoto(Vec3 at) const {
    return {at.XY(), PictureLayout->Object().WorldPosition().Z + 0.05f};
}

void FishCaughtMenuView::StartAnimation() {
    constexpr float RatingInitialScale = 5, TitleInitialScale = 7; // both start large and shrink, as if stamped on
    GameMenuEvents& events = _context->Events;
    events.PictureFlashEvent.Raise();
    constexpr float OPENS = 0.2f; // seconds
    PictureLayout->Object().SetScale(0.5f);
    Tweens::Scale(PictureLayout->Object(), OPENS, 1).Ease(Ease::OutBack);
    Tweens::Start(*this, OPENS, [this](float share) {
        constexpr Color DARK = OrvelSettings::DarkSemiTransparent;
        if (OrvelRenderer* sea = GetBackground()) sea->SetColor(DARK.WithAlpha(DARK.A * share));
    });
    DOFade(*_flashOverlay, 0, 0.2f).Ease(Ease::InQuad);
    Tweens::Between(*this, 0.5f, 0.f, _fish->GetLengthMeters(_caught.Fish.ScaleFactor), [this](float length) {
        for (OrvelLabel* label : {_fishLengthLabel, _bestLengthLabel})
            if (label) label->SetText(UnitUtil::GetFormattedLength(length));
    }).Delay(0.1f);
    bool hasTitle = !_titleLabel->GetText().empty();
    if (hasTitle)
        Stamp(*_titleLabel, TitleInitialScale, 0.1f, 0.35f, [this] {
            if (_titleLabel)
                _context->Events.StampingEndedEvent.Raise(int(_fishRating), BehindPhoto(_titleLabel->PivotPosition()));
        });
    Stamp(*_ratingIcon, RatingInitialScale, 0.15f, hasTitle ? 0.55f : 0.45f, [this] {
        SellButton->SetVisible(true);
        _context->Events.FishCaughtPictureReadyEvent.Raise(_fish->Id, _caught.XP);
        _context->Events.StampingEndedEvent.Raise(int(_fishRating), BehindPhoto(_ratingIcon->Object().WorldPosition()));
    });
}

void FishCaughtMenuView::OnLeaderboardRefreshed(const LeaderboardHandle& handle) {
    LeaderboardHandle global{LeaderboardHelper::GetFishLeaderboardID(_context->Game(), _fish->Id)};
    if (!_isBestFish || handle != global) return;
    LeaderboardRef board = _context->Game().LeaderboardManager().GetCachedLeaderboard(global);
    if (board->Me()) _fishLengthRankingLabel->SetText("txt_fishCaughtGlobalRank", {board->Me()->Position});
}

void FishCaughtMenuView::LayoutImpl(Rect zone) {
    if (Canvas() && PictureLayout) {
        float free = zone.Height / Canvas()->Camera().ReferenceRatio - SellButtonHeight;
        if (_rankingSpacer) free -= RankingWidgetHeight;
        float height = std::min(free, DefaultPictureHeight);
        if (PictureLayout->Size()->Units() != height) PictureLayout->SetSize(Fixed(height));
    }
    OrvelView::LayoutImpl(zone);
}

void FishCaughtMenuView::LayoutChildsImpl() {
    constexpr float TILT = 4; // degrees; the share button is turned back, to stay upright
    OrvelView::LayoutChildsImpl();
    PictureLayout->Object().SetRotation(TILT);
    Vec2 middle = PictureLayout->Object().WorldPosition().XY();
    _shine->Object().SetWorldPosition({middle, _shine->Object().WorldPosition().Z});
    if (ShareButton) ShareButton->Object().SetRotation(-TILT);
    if (_titleLabel) _titleLabel->SetOffset({0, _topSpacer->ZoneHeight() * 0.4f + 2, -1});
}

bool FishCaughtMenuView::HandleFinger(const FingerRef& finger) {
    // The share button sticks out of the photo, which would ignore touches there.
    if (ShareButton && ShareButton->IsVisible() && ShareButton->TouchIsInZone(finger->Touch))
        return ShareButton->HandleFinger(finger), true;
    return OrvelView::HandleFinger(finger) || TouchIsInZone(finger->Touch);
}

}
