// The HUD at each boat: the player's name below, and what the player says above. The player's own boat has a button for
// emotes. While the camera follows another boat, that boat has a button for the details of its player.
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
    void Say(const std::string& uid, const std::string& statement); // does nothing unless uid owns this boat
    void ShowUserButton(bool isFollowed);
    void OnBoatMoving();
    bool IsOwn() const { return _emoteButton; }
    // Areas on the canvas that are already taken. A name moves down until it covers no other name, and a statement
    // moves up until it covers no other statement or button.
    struct TakenAreas {
        std::vector<Bounds> Names, Statements;
    };
    void MakeRoomFor(TakenAreas& taken);
    Bounds Button() const; // the visible button's area on the canvas; empty if there is none

    Rect ViewRect() override;
    bool HandleFinger(const FingerRef& finger) override;

protected:
    static constexpr int LATE_ORDER = 2;
    void OnLateUpdate() override;
    void OnDestroy() override;

private:
    void ShowOccupation();
    void MakeRoomForFight();
    Bounds NamePlate() const; // where the name is on the canvas if no other name is in its way; empty if it is hidden

    GameMenuContext* _context = nullptr;
    Weak<BoatEntity> _boat;
    std::shared_ptr<const ClientInfo> _info; // null until the player's record has arrived
    PlatedLabel* _nameLabel = nullptr;
    OrvelPivot* _namePlace = nullptr;
    SpeechBubble* _speechBubble = nullptr;
    OrvelButton *_userButton = nullptr, *_emoteButton = nullptr; // _emoteButton exists only at this player's boat
    WidgetEmoteSelector* _emoteSelector = nullptr;
    float _top = 6; // height of the view above the seat, in layout units
};

class BoatHudController : public Component {
public:
    BoatHudController& Setup(GameMenuContext& menuContext);

protected:
    void OnLateUpdate() override;

private:
    void OnEntitySpawned(Entity& entity);
    void Refresh(const std::string& uid); // updates the name's colour, which shows who is a friend
    BoatHudView* Find(uint32_t boat) const;

    GameMenuContext* _menuContext = nullptr;
    std::map<uint32_t, Weak<BoatHudView>> _boatHudViews;
    BoatHudView::TakenAreas _takenAreas; // areas taken so far in this frame
};

}
