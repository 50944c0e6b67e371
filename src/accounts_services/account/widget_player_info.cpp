#include "accounts_services/account/widget_player_info.h"

#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "app/shell/backend_context.h"
#include "common/text_format.h"
#include "economy/levels/player_level_manager.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/menu_styles.h"
#include "ui/orvel_extension.h"

namespace tidewake {

namespace {

const StyleRef PlayerLevelStyle =
    MenuStyles::Text({.Font = OrvelSettings::FontMediumLabel, .Margin = {Fixed(1), Fixed(-0.25f)}});
const StyleRef MeterStyle =
    OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const OrvelWidgetState&) {
        constexpr Color FILL = Hex(0xFFDF4F);
        data.BaseRendererDescriptor = Slice9(OrvelSettings::Slice9MeterBase, BLACK);
        data.FillRendererDescriptor = data.FullFillRendererDescriptor = Slice9(OrvelSettings::Slice9MeterFill, FILL);
    });
const StyleRef XPProgressStyle = MenuStyles::Box({.Margin = {Fixed(0.3f), Fixed(0.2f)}});

}

WidgetPlayerInfo& WidgetPlayerInfo::Create(GameMenuContext& context) {
    auto& widget = OrvelUtil::Create<WidgetPlayerInfo>(OrvelSettings::DefaultStyle());
    widget._context = &context;
    widget._pivot = &widget.Add(OrvelPivot::Create());

    widget._xpIcon = &OrvelIcon::Create("Icons/iconPlayerLevelPrefab");
    widget._xpIcon->SetConstraint(OrvelConstraint::Square).SetSize(Fixed(3)).SetMargin(Fixed(-0.1f));
    widget._levelLabel = &widget._xpIcon->Add(OrvelLabel::Create(PlayerLevelStyle, ""));
    widget._nameLabel = &OrvelLabel::Create(Typed{context.Game().Backend().CurrentUser()->PlayerName});
    widget._nameLabel->SetWordEllipsis(true).SetAlignment(OrvelAlign::BottomLeft);
    widget._meter = &OrvelMeter::Create(MeterStyle, OrvelDirection::Horizontal, 0);
    widget._progressLabel = &widget._meter->Add(OrvelLabel::Create(XPProgressStyle, ""));
    widget._meter->SetVisible(false);
    widget.Button = &widget._pivot->Add(OrvelButton::Create(OrvelSettings::TransparentStyle()));
    widget.Button->Add(
        Row(*widget._xpIcon, Column(*widget._nameLabel, *widget._meter, OrvelSpacer::Create(Fixed(0.4f)))));

    context.Game().Player().LevelManager().Events().XPChangedEvent.Join(widget, &WidgetPlayerInfo::OnXPChanged);
    context.Game().Backend().Events().UserPlayerInfoChangedEvent.Join(
        widget, [&widget](const std::shared_ptr<User>& user) { widget._nameLabel->SetText(Typed{user->PlayerName}); });
    return widget;
}

void WidgetPlayerInfo::OnXPChanged(int playerLevel, int totalXP) {
    int oldLevel = std::exchange(_playerLevel, playerLevel), oldXP = std::exchange(_xp, totalXP);
    _meter->SetVisible(true);
    _levelLabel->SetText(std::to_string(playerLevel));
    if (!oldLevel) return _meter->SetRatio(ShowProgress());
    if (oldXP != totalXP) DOBerp(*_xpIcon, 2.5f, 0.25f);
    if (oldLevel != playerLevel) {
        Start(_levelUp, LevelUpCR());
    } else if (!_levelUp) { // otherwise, LevelUpCR shows the new progress at its end
        DOAnimate(*_meter, ShowProgress(), 0.4f, 0.1f);
    }
}

// Writes the progress to the next level on the bar, and returns it as a fraction of the bar's length.
float WidgetPlayerInfo::ShowProgress() {
    const PlayerLevelDatabase& levels = _context->Game().Databases().PlayerLevelDB();
    const std::string& mode = _context->Game().GameParameters().GameStageConfig.GameModeID;
    int span = levels.GetLevelXPNeededDelta(mode, _playerLevel + 1);
    int gained = _xp - levels.GetLevelXPNeeded(mode, _playerLevel);
    _progressLabel->SetText(span >= 1 ? FormatText("{0}/{1}", {gained, span}) : "MAX");
    return span >= 1 ? float(gained) / float(span) : 0;
}

// Fills the old level's bar first, and then shows the progress in the new level.
Task WidgetPlayerInfo::LevelUpCR() {
    int span = _context->Game().Databases().PlayerLevelDB().GetLevelXPNeededDelta(
        _context->Game().GameParameters().GameStageConfig.GameModeID, _playerLevel);
    _progressLabel->SetText(FormatText("{0}/{1}", {span, span}));
    DOAnimate(*_meter, 1, 0.4f, 0.1f);
    co_await Seconds(0.5f);
    _progressLabel->SetText("LEVEL UP");
    DOBerp(*_meter, 1.2f, 0.2f);
    co_await Seconds(0.5f);
    DOAnimate(*_meter, ShowProgress(), 0.4f);
}

}
