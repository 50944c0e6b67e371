// Tutorials that lead the player from the HUD through the menus, and highlight what to tap on each screen.
#include "accounts_services/account/widget_player_info.h"
#include "accounts_services/friends/friends_menu.h"
#include "app/session/client_context.h"
#include "app/session/clients_manager.h"
#include "app/session/entities/entity_messages.h"
#include "app/session/game_context.h"
#include "app/session/gameplay_manager.h"
#include "app/session/player_context.h"
#include "economy/chests/chest_slot_popups.h"
#include "economy/chests/chest_slots_widgets.h"
#include "economy/goods/player_goods_manager.h"
#include "economy/levels/player_level_manager.h"
#include "fishing/fish_book/player_fish_book.h"
#include "fishing/gear/kit_manager.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "hud/game_hud_view.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widget_bait_button.h"
#include "hud/widget_hud_avatar_tray.h"
#include "hud/widget_hud_menu.h"
#include "rewards_inventory/bait/inventory_gear_menu_controller.h"
#include "rewards_inventory/bait/inventory_goods_view.h"
#include "rewards_inventory/catch/fish_caught_menu_controller.h"
#include "rewards_inventory/catch/fish_caught_menu_view.h"
#include "rewards_inventory/fish_book/fish_book_menu_view.h"
#include "rewards_inventory/fish_book/fish_details_views.h"
#include "rewards_inventory/gear/choose_kit_type_menu_view.h"
#include "rewards_inventory/gear/kit_inventory_menu_view.h"
#include "rewards_inventory/level_up/level_up_menu_view.h"
#include "tutorial/player_tutorial_manager.h"
#include "tutorial/tutorial_menu_controller.h"
#include "tutorial/tutorial_views.h"

namespace tidewake {

namespace {

// Base class of the tutorials in this file. Whenever another screen comes to the top, the tutorial decides again what
// to point at.
class MenuTutorial : public TutorialMenuController {
public:
    void ShowTutorial() override {
        ShowLater([this]() -> OrvelView* {
            OrvelView* top = Menus().Canvas().Peek();
            return top ? CreateStep(*top) : nullptr;
        });
    }

protected:
    // Creates the view with the arrows and texts that belong to the top screen. Returns null if the tutorial has
    // nothing to show on that screen.
    virtual OrvelView* CreateStep(OrvelView& top) = 0;
    virtual bool IsReady(OrvelView& top) = 0;
    virtual void OnPushed(OrvelView&) {}
    virtual void OnPopped(OrvelView&) {}

    void RegisterEvents() override {
        OrvelEvents& events = Menus().Canvas().Events;
        events.ViewBlurredEvent.Join(*this, [this](OrvelView&) { Hide(); });
        events.ViewFocusedEvent.Join(*this, [this](OrvelView&) { MaybeReady(); });
        events.ViewPushedEvent.Join(*this, [this](OrvelView& view) { OnPushed(view); });
        events.ViewPoppedEvent.Join(*this, [this](OrvelView& view) { OnPopped(view); });
        Menus().Events.HudMenuVisibilityChangedEvent.Join(*this, [this](bool visible) {
            if (visible) Hide();
        });
    }
    void MaybeReady() {
        OrvelView* top = Menus().Canvas().Peek();
        if (top && IsReady(*top)) Ready();
    }
    GameHudView& Hud() const { return Menus().HudView(); }
    // True if the view is the HUD and the player isn't fishing. While fishing, they have no finger free for a tutorial.
    bool IsHud(const OrvelView& view) const { return &view == &Hud() && Menus().IsReady(); }

    using Words = TutorialPointerView::Words;
    OrvelView* PointAt(OrvelWidget* widget, ArrowDirection arrow, const char* text = "", Words words = {},
                       Vec2 offset = {}) {
        return &TutorialPointerView::Create(Layer(), {{widget, arrow, text, offset}}, std::move(words));
    }
};

class XPTutorial : public MenuTutorial { // explains the experience that a catch gives
protected:
    void RegisterEvents() override {
        if (Game().GameParameters().GameModeConfig.IsTutorial) return;
        MenuTutorial::RegisterEvents();
        Menus().Events.FishCaughtPictureReadyEvent.Join(*this, [this](const std::string&, int xp) {
            _isPictureReady = xp > 0;
            MaybeReady();
        });
        Menus().Events.FishSoldEvent.Join(*this, [this] {
            if (Layer().IsTutorialActive(TutorialID::XP)) Complete();
        });
    }
    bool IsReady(OrvelView& top) override { return _isPictureReady && dynamic_cast<FishCaughtMenuView*>(&top); }
    void OnPopped(OrvelView& view) override {
        if (dynamic_cast<FishCaughtMenuView*>(&view)) _isPictureReady = false;
    }
    OrvelView* CreateStep(OrvelView& top) override {
        if (!IsReady(top)) return nullptr;
        return &TutorialPointerView::Create(
            Layer(),
            // The first arrow points at the experience, which the sell button shows on its right side.
            {{Menus().FishCaughtMenu().GetXPWidget(), ArrowDirection::Up, "", {4.5f, 1}},
             {Hud().PlayerInfo, ArrowDirection::Up, "", {0, 1}, 0.7f}},
            {"txt_tutorialXP", 1, 1, OrvelAlign::Center});
    }

private:
    bool _isPictureReady = false;
};

class KitTutorial : public MenuTutorial { // shown if the player has new gear to equip
protected:
    bool IsReady(OrvelView& top) override {
        return IsHud(top) && Game().KitManager().GetNewKitCount(GoodsType::None) > 0;
    }
    void OnPushed(OrvelView& view) override {
        if (dynamic_cast<ChooseKitTypeMenuView*>(&view)) Complete();
    }
    OrvelView* CreateStep(OrvelView& top) override {
        return IsHud(top) ? PointAt(Hud().KitButton, ArrowDirection::Left, "txt_tutorialKitPointer1") : nullptr;
    }
};

class ChestUnlockTutorial : public MenuTutorial {
protected:
    OrvelWidget* LockedChest() const { return Hud().ChestSlots ? Hud().ChestSlots->Find(SlotStatus::Locked) : nullptr; }
    void RegisterEvents() override {
        MenuTutorial::RegisterEvents();
        Menus().Events.NewChestInSlotsEvent.Join(*this, [this](Vec3) { MaybeReady(); });
    }
    bool IsReady(OrvelView& top) override { return IsHud(top) && LockedChest(); }
    void OnPushed(OrvelView& view) override {
        if (dynamic_cast<ChestSlotDetailsPopup*>(&view)) Complete();
    }
    OrvelView* CreateStep(OrvelView& top) override {
        OrvelWidget* slot = IsHud(top) ? LockedChest() : nullptr;
        return slot ? PointAt(slot, ArrowDirection::Right, "txt_tutorialChestUnlockPointer1") : nullptr;
    }
};

class BaitTutorial : public MenuTutorial { // shown if the player has better bait to use
protected:
    void RegisterEvents() override {
        MenuTutorial::RegisterEvents();
        Game().GameplayManager().Events().OutOfBaitEvent.Join(*this, [this] {
            if (HasPremiumBait()) Ready();
        });
    }
    bool HasPremiumBait() const {
        for (const GoodsItem& bait : Game().Player().GoodsManager().FilterGoodsType(GoodsType::Bait)) {
            const BaitConfig* config = Game().Databases().BaitDB().GetConfigByHashedId(bait.ID);
            if (config && config->IsPremium && !config->IsInfinite && bait.Amount > 0) return true;
        }
        return false;
    }
    OrvelWidget* Bait() const { return Menus().GearMenu().GetEquippablePremiumBaitButton(); }
    bool IsReady(OrvelView& top) override { return dynamic_cast<InventoryGoodsView*>(&top) && Bait(); }
    void OnPushed(OrvelView& view) override {
        auto* bag = dynamic_cast<InventoryGoodsView*>(&view);
        if (!bag) return;
        _baitSelected = false;
        bag->SelectedGoodsItemChangedEvent.Join(*this, [this, bag](uint16_t) {
            _baitSelected = bag->EquipButton->IsInteractable();
            Hide();
            MaybeReady();
        });
    }
    void OnPopped(OrvelView& view) override {
        constexpr int FIRST_LEVEL = 3;
        auto* bag = dynamic_cast<InventoryGoodsView*>(&view);
        if (bag && bag->Type() == GoodsType::Bait) return Complete();
        if (dynamic_cast<LevelUpMenuView*>(&view) && Game().Player().LevelManager().GetLevel() >= FIRST_LEVEL)
            Menus().DoWhenReady([self = Weak<BaitTutorial>(*this)] {
                if (self.Live() && self->HasPremiumBait()) self->Ready();
            });
    }
    OrvelView* CreateStep(OrvelView& top) override {
        if (IsHud(top))
            return PointAt(Hud().BaitWidget, ArrowDirection::Left, "txt_tutorialBaitPointer1",
                           {"txt_tutorialBaitPart1"});
        if (!IsReady(top)) return nullptr;
        if (_baitSelected) return PointAt(static_cast<InventoryGoodsView&>(top).EquipButton, ArrowDirection::Up);
        return PointAt(Bait(), ArrowDirection::Up, "txt_tutorialBaitPointer2",
                       {"txt_tutorialBaitPart2", 1, 5, OrvelAlign::Center}, {0, 1});
    }

private:
    bool _baitSelected = false;
};

class AttackUpgradeTutorial : public MenuTutorial { // shown after the player has lost a fish that was too strong
protected:
    void RegisterEvents() override {
        MenuTutorial::RegisterEvents();
        Game().Player().TutorialManager().Events().TutorialStatesChangedEvent.Join(*this, [this] { MaybeReady(); });
        Menus().Events.GearUpgradedEvent.Join(*this, [this](GoodsType type, Vec3) {
            if (type == GoodsType::Rod) Complete();
        });
    }
    bool CanUpgradeRod() const {
        const KitLoadout* loadout = Game().KitManager().GetMyLoadout();
        const Kit* rod = loadout ? loadout->GetKit(GoodsType::Rod) : nullptr;
        return rod && !rod->IsMaxed() && Game().Player().GoodsManager().CanExpense(rod->GetUpgradeCost());
    }
    static KitInventoryMenuView* Rods(OrvelView& top) {
        auto* gear = dynamic_cast<KitInventoryMenuView*>(&top);
        return gear && gear->GearType() == GoodsType::Rod ? gear : nullptr;
    }
    bool IsReady(OrvelView& top) override {
        return IsDone(TutorialID::LineBreakFishTooStrong) && CanUpgradeRod() &&
               (IsHud(top) || dynamic_cast<ChooseKitTypeMenuView*>(&top) || Rods(top));
    }
    OrvelView* CreateStep(OrvelView& top) override {
        if (IsHud(top))
            return PointAt(Hud().KitButton, ArrowDirection::Left, "txt_tutorialAttackUpgradePointer1",
                           {"txt_tutorialAttackUpgradePart1"});
        if (auto* gear = dynamic_cast<ChooseKitTypeMenuView*>(&top))
            return PointAt(gear->GetGearButton(GoodsType::Rod), ArrowDirection::Up, "",
                           {"txt_tutorialAttackUpgradePart2", 1, 5, OrvelAlign::Center}, {0, 1});
        if (KitInventoryMenuView* rods = Rods(top))
            return PointAt(&rods->GetUpgradeButton(), ArrowDirection::Up, "", {"txt_tutorialAttackUpgradePart3", 3, 1});
        return nullptr;
    }
};

class FriendsTutorial : public MenuTutorial { // shown if at least two other players are in the room
protected:
    void RegisterEvents() override {
        MenuTutorial::RegisterEvents();
        Menus().Canvas().Events.ViewBlurredEvent.Join(*this, [this](OrvelView& view) {
            if (dynamic_cast<FriendsMenuView*>(&view)) Complete();
        });
    }
    bool IsReady(OrvelView& top) override {
        constexpr int COMPANY = 3; // minimum number of players in the room, including this one
        if (dynamic_cast<FriendsMenuView*>(&top)) return true;
        return IsHud(top) && IsDone(TutorialID::Bait) && Hud().AvatarsTray &&
               Game().ClientContext().ClientsManager().ClientCount() >= COMPANY;
    }
    OrvelView* CreateStep(OrvelView& top) override {
        if (IsHud(top))
            return PointAt(Hud().AvatarsTray->FriendButton, ArrowDirection::Down, "", {"txt_tutorialFriendsPart1"});
        auto* friends = dynamic_cast<FriendsMenuView*>(&top);
        if (!friends) return nullptr;
        auto& view = TutorialPointerView::Create(Layer(),
                                                 {{.Widget = friends->EnterFriendCodeButton, .HasArrow = false},
                                                  {.Widget = friends->ShareCodeButton, .HasArrow = false}},
                                                 {"txt_tutorialFriendsPart2", 2.5f, 0.5f, OrvelAlign::Center});
        view.AddTapAnywhere().AddCallback([this] { Complete(); });
        return &view;
    }
};

class LevelUpFishTutorial : public MenuTutorial {
protected:
    void RegisterEvents() override {
        MenuTutorial::RegisterEvents();
        Game().Player().GoodsManager().Events().LootInventoryChangedEvent.Join(*this, [this](const LootItem&, int) {
            if (IsHudOnTop()) MaybeReady();
        });
        auto maybeRaised = [this](const FishBookEntryProfile& fish, bool) { // also called for unchanged entries
            if (_lastStep.Live() && fish.HashedId == _toRaise.HashedId && fish.Level > _toRaise.Level) Complete();
        };
        Game().Player().FishBook().Events().FishBookUpdatedEvent.Join(*this, maybeRaised);
        Menus().Events.FishUpgradedEvent.Join(*this, [this](const GoodsInventory&) {
            // A player who upgrades a fish without help doesn't need this tutorial. One upgrade never completes both
            // LevelUpFish and LevelUpFishReminder, because IsNext() of the reminder is false until the server has
            // confirmed that LevelUpFish is completed.
            if (IsNext() && !_lastStep.Live()) Complete();
        });
        // One step of the tutorial points at a button in the HUD's menu.
        Menus().Events.HudMenuVisibilityChangedEvent.Join(*this, [this](bool visible) {
            if (visible)
                MaybeReady();
            else if (IsHudOnTop())
                Hide();
        });
    }
    bool CanPayFor(const FishConfig* fish) const {
        auto cost = fish ? Game().Player().FishBook().GetUpgradeCost(*fish) : std::nullopt;
        return cost && Game().Player().GoodsManager().CanExpense(*cost);
    }
    // Returns the fish that is cheapest to upgrade, or null. Ignores fish that don't live at this stage, because the
    // fish book doesn't show them.
    const FishConfig* FishToRaise() const {
        const std::string& here = Game().GameParameters().GameStageConfig.FishFilterID;
        const FishFilterConfig* filter = Game().Databases().FishFilterDB().GetConfig(here);
        return filter ? Game().Player().FishBook().GetCheapestUpgradableFish(&filter->FishIDs) : nullptr;
    }
    bool IsNext() const { return _after == TutorialID::None || IsDone(_after); }
    bool IsHudMenu(const OrvelView& top) const { return &top == &Hud() && Hud().IsPauseMenuVisible(); }
    bool IsReady(OrvelView& top) override {
        if (!IsNext()) return false;
        if (auto* view = dynamic_cast<FishBookUpgradeMenuView*>(&top))
            return view->UpgradeButton->IsInteractable() && CanPayFor(&view->Fish());
        return CanPayFor(FishToRaise()) && (IsHud(top) || IsHudMenu(top) || dynamic_cast<FishBookMenuView*>(&top));
    }
    OrvelView* CreateStep(OrvelView& top) override {
        if (IsHudMenu(top)) return PointAt(Hud().FishbookButton, ArrowDirection::Right);
        if (IsHud(top))
            return PointAt(Hud().PauseButton, ArrowDirection::Right, "txt_tutorialLevelUpPointer1",
                           {"txt_tutorialLevelUpFish1"});
        if (auto* book = dynamic_cast<FishBookMenuView*>(&top)) {
            OrvelWidget* fish = book->GetUpgradableFishWidget();
            return fish ? PointAt(fish, ArrowDirection::Left, "txt_tutorialLevelUpPointer2") : nullptr;
        }
        auto* fish = dynamic_cast<FishBookUpgradeMenuView*>(&top);
        if (!fish) return nullptr;
        OrvelView* view = PointAt(fish->UpgradeButton, ArrowDirection::Down, "",
                                  {"txt_tutorialLevelUpFish2", 1, 4, OrvelAlign::Center});
        _lastStep = *view;
        _toRaise = Game().Player().FishBook().GetByHashedId(fish->Fish().HashedId());
        return view;
    }

    TutorialID _after = TutorialID::None;

private:
    Weak<OrvelView> _lastStep;
    FishBookEntryProfile _toRaise; // the fish to upgrade, as it was when the last step was shown
};

struct LevelUpFishReminderTutorial : LevelUpFishTutorial { // repeats LevelUpFish after the player has completed it
    LevelUpFishReminderTutorial() { _after = TutorialID::LevelUpFish; }
};

}

TutorialMenuController* CreateMenuTutorial(TutorialID id, const Component& owner) {
    switch (id) {
    case TutorialID::LevelUpFish: return &NewChild<LevelUpFishTutorial>(owner);
    case TutorialID::LevelUpFishReminder: return &NewChild<LevelUpFishReminderTutorial>(owner);
    case TutorialID::Bait: return &NewChild<BaitTutorial>(owner);
    case TutorialID::Friends: return &NewChild<FriendsTutorial>(owner);
    case TutorialID::XP: return &NewChild<XPTutorial>(owner);
    case TutorialID::Kit: return &NewChild<KitTutorial>(owner);
    case TutorialID::ChestUnlock: return &NewChild<ChestUnlockTutorial>(owner);
    case TutorialID::AttackUpgrade: return &NewChild<AttackUpgradeTutorial>(owner);
    default: return nullptr;
    }
}

}
