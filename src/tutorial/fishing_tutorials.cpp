// Tutorials about steering, casting, reeling, fighting a fish, and broken lines.
#include "app/session/client_context.h"
#include "app/session/clients_manager.h"
#include "app/session/entities/entity_manager.h"
#include "app/session/game_context.h"
#include "app/session/gameplay_manager.h"
#include "app/session/inline_sprites.h"
#include "app/session/player_context.h"
#include "economy/levels/player_level_manager.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/hook/hook_entity.h"
#include "gamedata/game_databases.h"
#include "hud/game_hud_view.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/menu_styles.h"
#include "tutorial/player_tutorial_manager.h"
#include "tutorial/tutorial_menu_controller.h"
#include "tutorial/tutorial_views.h"
#include "ui/orvel_prefab.h"

namespace tidewake {

namespace {

using Gesture = TutorialGestureView::Gesture;

constexpr float METER_DELAY = 0.4f; // seconds until a tutorial's tension meter appears

// Base class of the tutorials in this file. Most of them react to messages about this player's boat, hook and fish.
class FishingTutorial : public TutorialMenuController {
protected:
    void RegisterEvents() override {
        Game().EntityManager().Events().EntityMessageEvent.Join(*this, &FishingTutorial::OnEntityMessage);
    }
    virtual void OnEntityMessage(const EntityMessage&) {}

    template<class Action> void OnStatesChanged(Action action) {
        Game().Player().TutorialManager().Events().TutorialStatesChangedEvent.Join(*this, action);
    }
    template<class Action> void OnHudFocused(Action action) {
        Menus().Canvas().Events.ViewFocusedEvent.Join(*this, [this, action](OrvelView& view) {
            if (&view == &Menus().HudView()) action();
        });
    }
};

class MoveBoatTutorial : public FishingTutorial {
public:
    Gates Allows() const override { return {.Move = true}; }
    void ShowTutorial() override {
        Game().Player().TutorialManager().Events().FirstTutorialShownEvent.Raise();
        auto& view = TutorialGestureView::Create(Layer(), _goesLeft ? Gesture::HoldLeft : Gesture::HoldRight,
                                                 "txt_tutorialMoveBoat");
        _view = view;
        Push(view);
    }

protected:
    void RegisterEvents() override {
        FishingTutorial::RegisterEvents();
        OnHudFocused([this] { Ready(); });
        auto watch = [this](BoatEntity& boat) {
            if (boat.IsMaster())
                boat.HookReadyEvent.Join(*this, [this](HookEntity&) {
                    if (IsHudOnTop()) Ready();
                });
        };
        Game().GameplayManager().Events().BoatAddedEvent.Join(*this, watch);
        BoatEntity* boat = Game().GameplayManager().PlayerBoat();
        if (!boat) return;
        watch(*boat);
        if (boat->Hook() && IsHudOnTop()) After(NextFrame(), [this] { Ready(); });
    }
    // The player must move the boat to the left first, and then to the right.
    void OnEntityMessage(const EntityMessage& message) override {
        constexpr float EndTriggerMoveBoatDistance = 3; // how far the boat must move in each direction, in world units
        auto* moved = message.As<EMInputBoatMove>();
        if (!moved || !moved->Boat->IsMaster()) return;
        float x = moved->Boat->Object().Position().X, way = x - _boatLastPosition.value_or(x);
        _boatLastPosition = x;
        if (_goesLeft ? way < 0 : way > 0) _boatMovementDistance += std::abs(way);
        if (_boatMovementDistance <= EndTriggerMoveBoatDistance || !_view.Live()) return;
        if (!std::exchange(_goesLeft, false)) return Complete();
        _boatMovementDistance = 0;
        _view->Show(Gesture::HoldRight);
    }

private:
    bool _goesLeft = true;
    float _boatMovementDistance = 0;
    std::optional<float> _boatLastPosition;
    Weak<TutorialGestureView> _view;
};

class CastLineTutorial : public FishingTutorial {
public:
    Gates Allows() const override { return {.Cast = true}; }
    void ShowTutorial() override {
        Push(TutorialGestureView::Create(Layer(), Gesture::Swipe, "txt_tutorialSwipeToCast"));
    }

protected:
    void RegisterEvents() override {
        FishingTutorial::RegisterEvents();
        auto maybe = [this] {
            if (IsHudOnTop() && IsDone(_after)) Ready();
        };
        OnStatesChanged(maybe);
        OnHudFocused(maybe);
    }
    void OnEntityMessage(const EntityMessage& message) override {
        auto* cast = message.As<EMHookCasted>();
        if (cast && cast->Boat->IsMaster() && IsDone(_after)) Complete();
    }
    TutorialID _after = TutorialID::MoveBoat;
};

class CastLineReminderTutorial : public CastLineTutorial { // repeats CastLine after the player has completed ReelIn
public:
    CastLineReminderTutorial() { _after = TutorialID::ReelIn; }
};

class ReelInTutorial : public FishingTutorial {
public:
    Gates Allows() const override { return {.Reel = true}; }
    void ShowTutorial() override { Push(TutorialGestureView::Create(Layer(), Gesture::Hold, "txt_tutorialReelIn")); }

protected:
    void RegisterEvents() override {
        FishingTutorial::RegisterEvents();
        OnHudFocused([this] { // show the tutorial again if another screen has hidden it
            if (_isDue && !Layer().Canvas().Peek()) Ready();
        });
    }
    virtual bool IsMoment(const EntityMessage& message) const {
        auto* splash = message.As<EMWaterSplash>();
        auto* hook = splash ? dynamic_cast<HookEntity*>(message.From) : nullptr;
        return hook && hook->IsMaster();
    }
    void OnEntityMessage(const EntityMessage& message) override {
        if (IsMoment(message)) {
            _isDue = true;
            if (IsHudOnTop()) Ready();
            return;
        }
        auto* collected = message.As<EMHookCollected>();
        if (collected && collected->Boat->IsMaster()) return Complete();
        auto* broken = message.As<EMLineBreak>();
        if (!broken || !broken->Boat->IsMaster()) return;
        _isDue = false;
        Hide();
    }

private:
    bool _isDue = false; // true from the moment the tutorial is needed until the line breaks
};

class ReelInReminderTutorial : public ReelInTutorial { // repeats ReelIn when a fish has bitten
protected:
    bool IsMoment(const EntityMessage& message) const override {
        auto* attack = message.As<EMFishAttack>();
        return attack && attack->Hook && attack->Hook->IsMaster();
    }
    void OnEntityMessage(const EntityMessage& message) override {
        if (IsDone(TutorialID::ReelIn)) ReelInTutorial::OnEntityMessage(message);
    }
};

// The fish stops fighting while the player reads this tutorial.
class FishFightTutorial : public FishingTutorial {
public:
    void ShowTutorial() override {
        auto& picture = OrvelSpacer::Create();
        auto& fish = OrvelPrefab::Create(Game().Databases().FishDB().GetDefaultConfig()->GetMenuPrefabPath());
        fish.SetMargin(Fixed(1)).SetSize(Fluid(2));
        picture.Add(Column(fish, WidgetTutorialLineTensionMeter::Create(METER_DELAY)));
        Push(TutorialPage::Create(Layer(), "txt_tutorialFishFightTitle", &picture, "txt_tutorialFishFight",
                                  "txt_tutorialFishFightContinue", [this] {
                                      SetResting(false);
                                      Complete();
                                  }));
    }

protected:
    void RegisterEvents() override {
        FishingTutorial::RegisterEvents();
        OnHudFocused([this] { // show the tutorial again if another screen has hidden it
            if (_fish.Live() && _fish->BitHook()) Ready();
        });
    }
    void OnEntityMessage(const EntityMessage& message) override {
        auto* strain = message.As<EMLineStrain>();
        auto* fish =
            strain && strain->Boat->IsMaster() ? dynamic_cast<FishEntity*>(strain->Hook->HookedEntity()) : nullptr;
        if (fish) {
            _fish = *fish;
            if (IsHudOnTop()) Ready();
            SetResting(true);
        }
        auto* broken = message.As<EMLineBreak>();
        if (broken && broken->Boat->IsMaster()) Hide();
    }

private:
    void SetResting(bool rests) {
        if (_fish.Live()) Game().EntityManager().Send(EMFishFightTutorial(*_fish, rests));
    }

    Weak<FishEntity> _fish;
};

class DashTutorial : public FishingTutorial {
public:
    Gates Allows() const override { return {.Cast = true, .Reel = true, .Move = true}; }
    void ShowTutorial() override {
        auto& view = OrvelView::Create<OrvelView>(Layer().Canvas());
        auto& banner = OrvelLayout::Create(BannerStyle(), OrvelDirection::Horizontal);
        static const StyleRef MessageStyle =
            MenuStyles::Text({.Font = OrvelSettings::FontMediumLabel, .Alignment = OrvelAlign::Right});
        static const StyleRef TipsStyle =
            MenuStyles::Text({.Font = OrvelSettings::FontVerySmallLabel, .Alignment = OrvelAlign::TopRight});
        auto& description =
            OrvelLabel::Create(MessageStyle, Layer().ColorizeText("txt_tutorialDashDescription")).SetWordWrapping(true);
        description.Add(OrvelLabel::Create(TipsStyle, "txt_tutorialTips"))
            .SetMargin({Fixed(-1), Fixed(2), Fixed(0), Fixed(0)});
        banner.Add(description).SetMargin(Fixed(0.5f), Fixed(0)).SetSize(Fluid(3));
        banner.Add(OrvelIcon::Create("Icons/iconDashPrefab")).SetMargin(Fixed(-0.5f));
        auto& place = Row(OrvelSpacer::Create(), banner, OrvelSpacer::Create(Fixed(9))); // space for the HUD's buttons
        banner.SetSize(Fixed(16));
        place.SetSize(Fixed(2.5f));
        view.Add(Column(OrvelSpacer::Create(3), place, OrvelSpacer::Create()));
        Push(view);
    }

protected:
    void OnEntityMessage(const EntityMessage& message) override {
        constexpr int FIRST_LEVEL = 4;
        auto* bite = message.As<EMFishHooked>();
        if (message.As<EMWaterSplash>()) {
            auto* hook = dynamic_cast<HookEntity*>(message.From);
            if (hook && hook->IsMaster() && hook->Object().Position().Y < 0 && !hook->HookedEntity() && IsHudOnTop() &&
                Game().Player().LevelManager().GetLevel() >= FIRST_LEVEL)
                Ready();
        } else if (message.As<EMHookDashed>()) {
            Complete();
        } else if ((bite && bite->Hook->IsMaster()) || message.As<EMLineBreak>() || message.As<EMHookCollected>()) {
            Hide();
        }
    }

private:
    static const StyleRef& BannerStyle() {
        static const StyleRef style =
            MenuStyles::Box({.Background = Slice9("Slice9/Slice9BlackDualGradientPrefab", WHITE.WithAlpha(0.5f))});
        return style;
    }
};

class KeepFishingTutorial : public FishingTutorial {
public:
    void ShowTutorial() override {
        Push(TutorialPage::Create(Layer(), "", nullptr, "txt_tutorialKeepFishingMessage",
                                  "txt_tutorialKeepFishingContinue", [this] { Complete(); }));
    }

protected:
    void RegisterEvents() override {
        OnHudFocused([this] {
            if (IsDone(TutorialID::LevelUpFish)) Ready();
        });
    }
};

// Explains why the line has broken, once for each reason.
class LineBreakTutorial : public FishingTutorial {
public:
    LineBreakTutorial(LineBreakReason reason, const char* text) : _reason(reason), _text(text) {}
    void ShowTutorial() override {
        OrvelWidget* picture = nullptr;
        if (_reason == LineBreakReason::FishTooStrong) picture = &CompareStrength();
        if (_reason == LineBreakReason::PlayerReeling)
            picture = &Column(OrvelSpacer::Create(), WidgetTutorialLineTensionMeter::Create(METER_DELAY),
                              OrvelSpacer::Create());
        Push(TutorialPage::Create(Layer(), "txt_tutorialLineBreakTitle", picture, _text,
                                  "txt_tutorialLineBreakContinue", [this] { Complete(); }));
    }

protected:
    void OnEntityMessage(const EntityMessage& message) override {
        auto* broken = message.As<EMLineBreak>();
        if (!broken || !broken->Boat->IsMaster() || broken->Reason != _reason) return;
        if (_reason != LineBreakReason::FishTooStrong) return Ready();
        if (!broken->Fish) return;
        _fishHP = broken->Fish->HP();
        _fishHPMax = broken->Fish->MaxHP();
        After(Seconds(0.25f), [this] { Ready(); });
    }

private:
    OrvelWidget& CompareStrength() const {
        auto me = Game().ClientContext().ClientsManager().Me();
        auto large = [](const std::string& text) -> OrvelWidget& {
            return OrvelLabel::Create("<size=200%>" + text + "</size>").SetAlignment(OrvelAlign::Top);
        };
        return Column(OrvelLabel::Create("txt_tutorialLineBreakAttack"),
                      large(InlineSprites::Sword + std::to_string(me ? me->Config.FisherPower : 0)),
                      OrvelLabel::Create("txt_tutorialLineBreakHP"),
                      large(FormatText("{0}{1}  {2}  {0}{3}",
                                       {InlineSprites::HP, _fishHPMax, InlineSprites::ArrowRight, _fishHP})));
    }

    LineBreakReason _reason;
    const char* _text;
    int _fishHP = 0, _fishHPMax = 0;
};

// Suggests upgrading gear after the player has lost two fish in a row. Shown only if earlier tutorials have already
// explained that a fish can be too strong, and why the line has broken this time.
class LostAgainTutorial : public FishingTutorial {
public:
    void ShowTutorial() override {
        Push(TutorialPage::Create(Layer(), "txt_tutorialLineBreakTitle", nullptr,
                                  "txt_tutorialLineBreakFishTooStrongReminder", "txt_tutorialLineBreakContinue",
                                  [this] { Complete(); }));
    }

protected:
    void OnEntityMessage(const EntityMessage& message) override {
        auto* caught = message.As<EMFishCollected>();
        if (caught && caught->Boat->IsMaster()) _losses = 0;
        auto* broken = message.As<EMLineBreak>();
        if (!broken || !broken->Boat->IsMaster() || !broken->Fish || ++_losses < 2) return;
        if (IsDone(TutorialID::LineBreakFishTooStrong) && IsDone(LessonAbout(broken->Reason))) Ready();
    }

private:
    static TutorialID LessonAbout(LineBreakReason reason) {
        switch (reason) {
        case LineBreakReason::LineFullyExtended: return TutorialID::LineBreakOverextended;
        case LineBreakReason::PlayerReeling: return TutorialID::LineBreakStopReeling;
        case LineBreakReason::FishTooStrong: break;
        }
        return TutorialID::LineBreakFishTooStrong;
    }

    int _losses = 0; // fish lost in a row
};

struct FishTooStrongTutorial : LineBreakTutorial {
    FishTooStrongTutorial() : LineBreakTutorial(LineBreakReason::FishTooStrong, "txt_tutorialLineBreakFishTooStrong") {}
};
struct OverextendedTutorial : LineBreakTutorial {
    OverextendedTutorial()
        : LineBreakTutorial(LineBreakReason::LineFullyExtended, "txt_tutorialLineBreakOverextended") {}
};
struct StopReelingTutorial : LineBreakTutorial {
    StopReelingTutorial() : LineBreakTutorial(LineBreakReason::PlayerReeling, "txt_tutorialLineBreakStopReeling") {}
};

}

TutorialMenuController* CreateFishingTutorial(TutorialID id, const Component& owner) {
    switch (id) {
    case TutorialID::MoveBoat: return &NewChild<MoveBoatTutorial>(owner);
    case TutorialID::CastLine: return &NewChild<CastLineTutorial>(owner);
    case TutorialID::ReelIn: return &NewChild<ReelInTutorial>(owner);
    case TutorialID::CastLineReminder: return &NewChild<CastLineReminderTutorial>(owner);
    case TutorialID::ReelInReminder: return &NewChild<ReelInReminderTutorial>(owner);
    case TutorialID::FishFight: return &NewChild<FishFightTutorial>(owner);
    case TutorialID::LineBreakFishTooStrong: return &NewChild<FishTooStrongTutorial>(owner);
    case TutorialID::LineBreakFishTooStrongCanUpgrade: return &NewChild<LostAgainTutorial>(owner);
    case TutorialID::LineBreakOverextended: return &NewChild<OverextendedTutorial>(owner);
    case TutorialID::LineBreakStopReeling: return &NewChild<StopReelingTutorial>(owner);
    case TutorialID::KeepFishing: return &NewChild<KeepFishingTutorial>(owner);
    case TutorialID::Dash: return &NewChild<DashTutorial>(owner);
    default: return nullptr;
    }
}

}
