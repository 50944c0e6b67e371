#include "hud/boat_hud.h"

#include "accounts_services/friends/social_manager.h"
#include "accounts_services/friends/user_popups.h"
#include "app/session/client_context.h"
#include "app/session/clients_manager.h"
#include "app/session/entities/entity_manager.h"
#include "app/session/game_camera_controller.h"
#include "app/session/game_context.h"
#include "app/session/gameplay_manager.h"
#include "app/session/inline_sprites.h"
#include "common/mathfx.h"
#include "fishing/boat/boat_entity.h"
#include "gamedata/game_parameters.h"
#include "hud/chat/chat_manager.h"
#include "hud/chat/speech_bubble.h"
#include "hud/chat/widget_chat_game_overlay.h"
#include "hud/chat/widget_emote_selector.h"
#include "hud/game_hud_view.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/plated_label.h"
#include "ui/orvel_button.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_pivot.h"

namespace tidewake {

namespace {

constexpr float WIDTH = 10, HALF_HEIGHT = 6; // layout units; the HUD is centred on the fisher's seat
constexpr float BUTTON = 3;
constexpr float HAT_TOP = 2.2f; // height of the fisher's hat above the seat, in world units of the sea
constexpr float SPEAKING = 5;   // seconds for which a statement is shown

const StyleRef NameStyle = OrvelStyle::On(MenuStyles::Text({.Font = OrvelSettings::FontSmallLabel, .LineSpacing = -20}),
                                          [](OrvelStyleData& data, const OrvelWidgetState&) {
                                              data.BackgroundRendererDescriptor =
                                                  Slice9(OrvelSettings::Slice9Background, {0, 0, 0, 0.4f});
                                          });

OrvelButton& CreateButton(const char* icon, StyleRef style) {
    auto& button = OrvelButton::Create(std::move(style));
    button.SetConstraint(OrvelConstraint::Square).SetPadding(Fixed(0.2f));
    button.Add(OrvelIcon::Create(icon));
    return button;
}

}

BoatHudView& BoatHudView::Create(GameMenuContext& context, BoatEntity& boat) {
    auto& view = OrvelView::Create<BoatHudView>(context.Canvas());
    view.DisableNotchPadding();
    view._context = &context;
    view._boat = boat;
    view._speechBubble = &SpeechBubble::Create();
    view._speechBubble->SetSize(Fixed(BUTTON));
    view._userButton = &CreateButton("Icons/iconAccountPrefab", OrvelSettings::ButtonStyle());
    view._userButton->SetSize(Fixed(BUTTON)).SetVisible(false);
    view._nameLabel = &OrvelUtil::Create<PlatedLabel>(NameStyle);
    view._nameLabel->SetVisible(false);
    view._namePlace = &OrvelPivot::Create();
    view._namePlace->Add(*view._nameLabel);
    view._namePlace->SetSize(Fixed(2));
    view.Add(Column(*view._speechBubble, OrvelSpacer::Create(), *view._namePlace, OrvelSpacer::Create(Fixed(2.8f))));
    auto& userPlace = Column(*view._userButton, OrvelSpacer::Create());
    view.Add(userPlace);
    if (boat.IsMaster()) {
        view._emoteButton = &CreateButton("Icons/iconChatBubblePrefab", OrvelSettings::TransparentStyle());
        view._emoteButton->SetSize(Fixed(BUTTON));
        view._emoteSelector = &view.Add(WidgetEmoteSelector::Create(context));
        view._emoteButton->AddCallback([&view] { view._emoteSelector->Show(); });
        view.Add(Column(*view._emoteButton, OrvelSpacer::Create()));
        view._emoteSelector->EmoteSelectedEvent.Join(
            view, [&context](uint16_t emote) { context.Game().ChatManager().PostEmoteMessage(emote); });
        view._emoteSelector->ChatSelectedEvent.Join(view,
                                                    [&context] { context.HudView().ChatWindow->SetVisible(true); });
    }
    view._userButton->AddCallback([&view] {
        if (view._info) view.Canvas()->Push(UserPopup::Create(*view._context, view._info->User));
    });
    view._speechBubble->VisibilityChangedEvent.Join(view, [&view](bool visible) {
        if (view._emoteButton) view._emoteButton->SetVisible(!visible);
    });
    context.Canvas().AddOverlay(view);
    return view;
}

Rect BoatHudView::ViewRect() {
    if (!Canvas()) return {};
    float unit = Canvas()->Camera().ReferenceRatio;
    return {-WIDTH / 2 * unit, -HALF_HEIGHT * unit, WIDTH * unit, (HALF_HEIGHT + _top) * unit};
}

void BoatHudView::OnLateUpdate() {
    if (!_boat.Live()) return Destroy();
    auto onCanvas = [this](Vec3 atSea) {
        Camera& sea = _context->Game().GameCamera().Camera();
        return Canvas()->Camera().Camera().ScreenToWorld(sea.WorldToScreen(atSea));
    };
    Vec3 seat = _boat->FisherAnchor().WorldPosition(), at = onCanvas(seat);
    // On a wide screen, fishers are larger relative to the HUD. Raise the top of this view, so that the bubble and the
    // buttons don't hide the fisher's face.
    float hat = (onCanvas(seat + Vec3{0, HAT_TOP, 0}).Y - at.Y) / Canvas()->Camera().ReferenceRatio;
    float top = std::max(HALF_HEIGHT, std::round(hat + BUTTON));
    if (std::exchange(_top, top) != top) Layout(ViewRect()); // resets the position
    Object().SetWorldPosition({at.X, at.Y, _boat->GetRelativeZOffset()});
    if (IsOwn()) MakeRoomForFight();
}

// While this player has a fish on the line, hides the player's name and closes the emotes, because the fish's bars are
// often at the same place.
void BoatHudView::MakeRoomForFight() {
    constexpr float SECONDS = 0.15f;
    float step = Scene().Time().Step / SECONDS;
    if (_boat->HoldsFish()) _emoteSelector->Hide();
    float shown = std::clamp(_namePlace->GetScale().X + (_boat->HoldsFish() ? -step : step), 0.f, 1.f);
    _namePlace->SetScale({shown, shown, 1});
}

void BoatHudView::OnDestroy() {
    if (Canvas()) Canvas()->RemoveOverlay(*this);
    OrvelView::OnDestroy();
}

bool BoatHudView::HandleFinger(const FingerRef& finger) {
    if (_emoteSelector && _emoteSelector->HandleFinger(finger)) return true;
    for (OrvelButton* button : {_userButton, _emoteButton}) // touches next to the buttons control the boat
        if (button && button->IsVisible() && button->TouchIsInZone(finger->Touch) && button->HandleFinger(finger))
            return true;
    return false;
}

void BoatHudView::SetClientInfo(const ClientInfo& info) {
    _info = std::make_shared<ClientInfo>(info);
    GameContext& game = _context->Game();
    const std::string& uid = info.Config.UID;
    bool isKnown = info.User && info.User->HasInfo();
    _nameLabel->SetVisible(isKnown);
    if (isKnown) {
        std::string power;
        if (game.GameParameters().GameModeConfig.AttackAndHP)
            power = FormatText("\n<color=white>{0}{1}</color>", {InlineSprites::Sword, info.Config.FisherPower});
        const char* colour =
            MenuConstants::ColorFromUsername(uid == game.PlayerUID(), game.SocialManager().IsFriend(uid));
        _nameLabel->SetText("{0}{1}", {Typed{info.User->PlayerName}, power}).SetFontColor(ColorUtil::Parse(colour));
    }
    if (!_speechBubble->IsShowingTimedMessage()) ShowOccupation();
}

// Shows what another player is busy with, if anything. This player's own boat shows nothing, because the server tells
// only the other clients when a player is no longer busy.
void BoatHudView::ShowOccupation() {
    PlayerOccupation occupation = _info && !IsOwn() ? _info->Config.CurrentOccupation : PlayerOccupation::None;
    if (occupation == PlayerOccupation::WatchingAd)
        return _speechBubble->ShowIcon(OrvelIcon::Create("Icons/iconWatchVideoPrefab"));
    if (occupation == PlayerOccupation::Chat) return _speechBubble->ShowText("...", 0);
    _speechBubble->Hide();
}

void BoatHudView::Say(const std::string& uid, const std::string& statement) {
    if (!_info || _info->Config.UID != uid) return;
    _speechBubble->ShowText(statement, SPEAKING);
    After(Seconds(SPEAKING + 0.1f), [this] {
        if (!_speechBubble->IsShowingTimedMessage()) ShowOccupation();
    });
}

void BoatHudView::ShowUserButton(bool isFollowed) { _userButton->SetVisible(isFollowed && _info); }

Bounds BoatHudView::NamePlate() const {
    if (!_nameLabel->IsVisible() || _namePlace->GetScale().X <= 0) return {};
    Vec2 middle = _namePlace->Object().WorldPosition().XY();
    return {_nameLabel->Plate.Min + middle, _nameLabel->Plate.Max + middle};
}

Bounds BoatHudView::Button() const {
    for (OrvelButton* button : {_userButton, _emoteButton})
        if (button && button->IsVisible()) return button->WorldZone();
    return {};
}

void BoatHudView::MakeRoomFor(TakenAreas& taken) {
    constexpr float RATE = 8; // the higher it is, the faster texts reach their new place
    auto stepAside = [this](std::vector<Bounds>& others, Bounds own, bool up, OrvelPivot& place) {
        constexpr float GAP = 0.2f;
        if (own.IsEmpty()) return;
        float way = 0;
        // Check again after each move, because the new place may be taken, too.
        for (bool met = true; std::exchange(met, false);)
            for (const Bounds& other : others) {
                if (own.Max.X <= other.Min.X || other.Max.X <= own.Min.X) continue;
                if (own.Max.Y + way <= other.Min.Y || other.Max.Y <= own.Min.Y + way) continue;
                way = up ? other.Max.Y + GAP - own.Min.Y : other.Min.Y - GAP - own.Max.Y;
                met = true;
            }
        others.push_back({own.Min + Vec2{0, way}, own.Max + Vec2{0, way}});
        Vec3 now = place.GetOffset();
        place.SetOffset({now.X, Lerp(now.Y, way, std::min(1.f, RATE * Scene().Time().Step)), now.Z});
    };
    stepAside(taken.Names, NamePlate(), false, *_namePlace);
    _speechBubble->StayInSight();
    stepAside(taken.Statements, _speechBubble->Box(), true, _speechBubble->Place());
}

void BoatHudView::OnBoatMoving() {
    if (_emoteSelector) _emoteSelector->Hide();
}

BoatHudController& BoatHudController::Setup(GameMenuContext& menuContext) {
    _menuContext = &menuContext;
    GameContext& game = menuContext.Game();
    game.EntityManager().Events().EntitySpawnedEvent.Join(*this, &BoatHudController::OnEntitySpawned);
    game.EntityManager().Events().EntityMessageEvent.Join(*this, [this](const EntityMessage& message) {
        auto* moved = message.As<EMInputBoatMove>();
        if (BoatHudView* view = moved ? Find(moved->Boat->Id()) : nullptr) view->OnBoatMoving();
    });
    game.ClientContext().ClientsManager().ReceiveClientInfoEvent.Join(*this, [this](uint64_t, const ClientInfo& info) {
        if (BoatHudView* view = Find(info.Config.BoatEntityID)) view->SetClientInfo(info);
    });
    game.GameplayManager().Events().BoatFollowedEvent.Join(*this, [this](BoatEntity& boat, bool isFollowed) {
        BoatHudView* view = boat.IsMaster() ? nullptr : Find(boat.Id());
        if (view) view->ShowUserButton(isFollowed);
    });
    auto say = [this](const std::string& uid, const std::string&, const std::string& statement) {
        for (auto& [id, view] : _boatHudViews)
            if (view.Live()) view->Say(uid, statement);
    };
    ChatEvents& chat = game.ChatManager().Events();
    chat.ChatMessageReceivedEvent.Join(*this, say);
    chat.EmoteMessageReceivedEvent.Join(*this, say);
    SocialEvents& social = game.SocialManager().Events();
    social.FriendAddedEvent.Join(*this, [this](const Friend& added) { Refresh(added.Uid); });
    social.FriendRemovedEvent.Join(*this, [this](const Friend& removed) { Refresh(removed.Uid); });
    social.FriendListReceivedEvent.Join(*this, [this](const std::vector<Friend>& friends) {
        for (const Friend& known : friends) Refresh(known.Uid);
    });
    return *this;
}

// Keeps all texts readable if boats are side by side: this player's name stays in place, and the others move below it.
void BoatHudController::OnLateUpdate() {
    _takenAreas.Names.clear();
    _takenAreas.Statements.clear();
    for (auto& [id, view] : _boatHudViews)
        if (view.Live()) _takenAreas.Statements.push_back(view->Button());
    for (bool own : {true, false})
        for (auto& [id, view] : _boatHudViews)
            if (view.Live() && view->IsOwn() == own) view->MakeRoomFor(_takenAreas);
}

BoatHudView* BoatHudController::Find(uint32_t boat) const {
    auto found = _boatHudViews.find(boat);
    return found == _boatHudViews.end() ? nullptr : found->second.Live();
}

void BoatHudController::OnEntitySpawned(Entity& entity) {
    auto* boat = dynamic_cast<BoatEntity*>(&entity);
    if (!boat) return;
    std::erase_if(_boatHudViews, [](auto& view) { return !view.second.Live(); });
    auto& view = BoatHudView::Create(*_menuContext, *boat);
    _boatHudViews[boat->Id()] = view;
    ClientsManager& clients = _menuContext->Game().ClientContext().ClientsManager();
    if (auto owner = clients.GetClient(boat->OwnerId()))
        view.SetClientInfo(*owner);
    else
        clients.RequestClientInfo(boat->OwnerId());
}

void BoatHudController::Refresh(const std::string& uid) {
    auto client = _menuContext->Game().ClientContext().ClientsManager().GetClient(uid);
    if (BoatHudView* view = client ? Find(client->Config.BoatEntityID) : nullptr) view->SetClientInfo(*client);
}

}
