// What goes along with each boat: the player's name under it, what the fisher says over it, and a way to the player of
// the boat that the camera follows.
#pragma once

#include "ui/orvel_view.h"

#include <map>

namespace tidewake {

class BoatEntity;
class Entity;
class GameMenuContext;
class OrvelButton;
class OrvelPivot;
class PlatedLabel;
class SpeechBubble;
class WidgetEmoteSelector;
struct ClientInfo;

class BoatHudView : public OrvelView {
public:
    static BoatHudView& Create(GameMenuContext& context, BoatEntity& boat);
    void SetClientInfo(const ClientInfo& info);
    void Say(const std::string& uid, const std::string& statement); // when it is this player's
    void ShowUserButton(bool isFollowed);
    void OnBoatMoving();
    bool IsOwn() const { return _emoteButton; }
    // What is written steps aside, down or up, for what stands there already: words for buttons, too.
    struct Written {
        std::vector<Bounds> Names, Statements;
    };
    void MakeRoomFor(Written& standing);
    Bounds Button() const; // on the canvas; empty while there is none

    Rect ViewRect() override;
    bool HandleFinger(const FingerRef& finger) override;

protected:
    static constexpr int LATE_ORDER = 2;
    void OnLateUpdate() override;
    void OnDestroy() override;

private:
    void ShowOccupation();
    void MakeRoomForFight();
    Bounds NamePlate() const; // on the canvas, as long as nothing is in its way; empty while there is no name

    GameMenuContext* _context = nullptr;
    Weak<BoatEntity> _boat;
    std::shared_ptr<const ClientInfo> _info; // none until the player's record has come
    PlatedLabel* _nameLabel = nullptr;
    OrvelPivot* _namePlace = nullptr;
    SpeechBubble* _speechBubble = nullptr;
    OrvelButton *_userButton = nullptr, *_emoteButton = nullptr; // the latter over the own boat alone
    WidgetEmoteSelector* _emoteSelector = nullptr;
    float _top = 6; // above the seat, in layout units
};

class BoatHudController : public Component {
public:
    BoatHudController& Setup(GameMenuContext& menuContext);

protected:
    void OnLateUpdate() override;

private:
    void OnEntitySpawned(Entity& entity);
    void Refresh(const std::string& uid); // a friend's name has another colour
    BoatHudView* Find(uint32_t boat) const;

    GameMenuContext* _menuContext = nullptr;
    std::map<uint32_t, Weak<BoatHudView>> _boatHudViews;
    BoatHudView::Written _written; // in this frame
};

}
