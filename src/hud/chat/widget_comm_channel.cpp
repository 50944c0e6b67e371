#include "hud/chat/widget_comm_channel.h"

#include "accounts_services/friends/social_manager.h"
#include "app/session/client_context.h"
#include "app/session/clients_manager.h"
#include "app/session/entities/entity_manager.h"
#include "app/session/game_context.h"
#include "app/session/inline_sprites.h"
#include "economy/activities/activity_manager.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/fish/fish_entity.h"
#include "gamedata/fish_util.h"
#include "gamedata/game_databases.h"
#include "hud/chat/chat_manager.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "ui/orvel_extension.h"

namespace tidewake {

static constexpr int VisibleLineCount = 3;
static constexpr float LineHeight = 2; // layout units

static const StyleRef MessageStyle = MenuStyles::Text(
    {.Font = OrvelSettings::FontSmallLabel, .Alignment = OrvelAlign::Left, .Offset = Vec3{0, 0, -0.6f}});
static const StyleRef LineBackgroundStyle = MenuStyles::Box({.Background = Slice9("Slice9/Slice9BlackGradientPrefab")});

WidgetCommChannel& WidgetCommChannel::Create(GameMenuContext& context) {
    auto& widget = OrvelUtil::Create<WidgetCommChannel>(OrvelSettings::DefaultStyle());
    widget._context = &context;
    widget._contentPivot = &OrvelPivot::Create();
    widget._contentPivot->SetSize(Fixed(VisibleLineCount * LineHeight));
    widget._lines = &widget._contentPivot->Add(Column());
    widget._lines->_activeLayoutWarning = false;
    for (int i = 0; i < VisibleLineCount; ++i) widget._lines->Add(OrvelSpacer::Create(Fixed(LineHeight)));
    widget.Add(Column(OrvelSpacer::Create(), *widget._contentPivot, OrvelSpacer::Create(Fixed(0.4f))));

    GameContext& game = context.Game();
    ChatEvents& chat = game.ChatManager().Events();
    auto say = [&widget, &game](const std::string& uid, const std::string& name, const std::string& statement) {
        bool isMe = uid == game.PlayerUID();
        std::string who = isMe ? game.Localization().GetString("txt_commChannelYou") : name;
        if (who.empty()) who = uid; // without a name, this would look like a message from the game
        widget.AddMessage(FormatText("{0}: {1}", {widget.FormatName(uid, who), Typed{statement}}));
    };
    chat.ChatMessageReceivedEvent.Join(widget, say);
    chat.EmoteMessageReceivedEvent.Join(widget, say);
    game.SocialManager().Events().FriendAddedEvent.Join(widget, [&widget, &game](const Friend& added) {
        widget.AddMessage(game.Localization().GetString(
            "txt_friendAdded", {Typed{added.PlayerName().empty() ? added.Uid : added.PlayerName()}}));
    });
    game.ActivityManager().Events().ActivityNewLeaderEvent.Join(
        widget, [&widget, &game](const ActivityRef&, const std::string& uid) {
            if (std::shared_ptr<User> leader = game.SocialManager().GetPublicUser(uid))
                widget.AddMessage(game.Localization().GetString(
                    "txt_tournamentNewLeader", {widget.FormatName(uid, leader->HasInfo() ? leader->PlayerName : uid)}));
        });
    game.EntityManager().Events().EntityMessageEvent.Join(widget, &WidgetCommChannel::OnEntityMessage);
    return widget;
}

std::string WidgetCommChannel::FormatName(const std::string& uid, const std::string& name) const {
    GameContext& game = _context->Game();
    return FormatText(
        "<color={0}>{1}</color>",
        {MenuConstants::ColorFromUsername(uid == game.PlayerUID(), game.SocialManager().IsFriend(uid)), Typed{name}});
}

void WidgetCommChannel::OnEntityMessage(const EntityMessage& message) {
    auto* caught = message.As<EMFishCollected>();
    if (!caught) return;
    GameContext& game = _context->Game();
    auto angler = game.ClientContext().ClientsManager().GetClient(caught->Boat->OwnerId());
    if (!angler || !angler->User) return;
    const FishConfig& fish = caught->Fish->Config();
    Rating rating = FishUtil::ComputeRatingFromFactor(caught->Catch.Fish.ScaleFactor);
    if (fish.Rarity != Rarity::Legendary && rating != Rating::S &&
        !game.ActivityManager().IsCoopTarget(fish.HashedId()))
        return;
    std::string name = FormatText("<color={0}>{1}</color>", {MenuConstants::ColorFromRarity(fish.Rarity),
                                                             game.Localization().GetString(fish.TitleId())});
    AddMessage(game.Localization().GetString(
        "txt_collectedFishMessage",
        {FormatName(angler->User->Uid, angler->User->PlayerName), name, InlineSprites::FromRating(rating)}));
}

void WidgetCommChannel::AddMessage(std::string line) {
    _messages.push_back(std::move(line));
    if (!_showing) Start(_showing, ShowCR());
}

// Shows the waiting messages one after another. Each new line pushes the others up.
Task WidgetCommChannel::ShowCR() {
    constexpr float RISE = 0.15f, FADE = 0.2f;
    float duration = _context->Game().Databases().KeyValueDB().Get(KeyValue::MessageDuration, 10.f);
    // If a click has added the message, the layout of this frame is still to come. That layout would put the new line
    // in its final place at once, so wait for the next frame.
    co_await NextFrame();
    for (; !_messages.empty(); co_await Seconds(RISE + 0.1f)) {
        auto& label = OrvelLabel::Create(MessageStyle, _messages.front());
        _messages.pop_front();
        label.SetWordWrapping(true).SetMargin(Fixed(0.5f), OrvelSize::Default()); // a long message takes two rows
        auto& line = OrvelSpacer::Create(Fixed(LineHeight));
        line.Add(Row(OrvelSpacer::Create(LineBackgroundStyle, 2.f), OrvelSpacer::Create()));
        line.Add(label);
        _lines->GetChilds().front()->Destroy();
        _lines->Add(line);
        Tweens::Between(label, FADE, 0.f, 1.f, [&label](float alpha) { label.SetFontColor(WHITE.WithAlpha(alpha)); });
        co_await EndOfFrame(); // the lines have been laid out by then
        _contentPivot->SetOffset({0, -LineHeight * Canvas()->Camera().ReferenceRatio, 0});
        DOOffset(*_contentPivot, {}, RISE);
        line.After(Seconds(duration), [&line] { DoFadeChildren(line, 0, FADE); });
    }
}

}
