// A scripted player who fishes, and who accepts the rewards and closes the popups that follow.
#pragma once

#include "app/session/entities/entity_manager.h"
#include "app/session/gameplay_manager.h"
#include "app/session/player_context.h"
#include "economy/chests/chest_slot_popups.h"
#include "economy/chests/chest_slots_widgets.h"
#include "economy/missions/mission_menu.h"
#include "economy/reward_queue/reward_manager.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/boat/boat_states.h"
#include "fishing/hook/hook_entity.h"
#include "hud/chat/widget_chat_game_overlay.h"
#include "hud/game_hud_view.h"
#include "hud/menu/game_menu_context.h"
#include "hud/stages/new_location_unlocked_view.h"
#include "hud/widget_bait_button.h"
#include "hud/widget_hud_menu.h"
#include "rewards_inventory/bait/inventory_gear_menu_controller.h"
#include "rewards_inventory/bait/missing_goods_popups.h"
#include "rewards_inventory/gear/kit_inventory_menu_controller.h"
#include "rewards_inventory/rewards/check_in_reward_menu_view.h"
#include "tests/game/scripted_player.h"

#include <iostream>

namespace tidewake {

struct Angler : Tracked {
    ScriptedPlayer& Player;
    int Casts = 0, Bites = 0, Catches = 0, Breaks = 0, OthersCasts = 0, OthersBites = 0;
    int Chests = 0, Missions = 0; // chests opened, missions claimed

    explicit Angler(ScriptedPlayer& player) : Player(player) {}

    // To be called in each new session. Waits until the boat is ready, and then counts casts, bites and catches.
    bool Begin() {
        if (!Player.WaitFor([&] {
                BoatEntity* boat = Player.Game() ? Player.Game()->GameplayManager().PlayerBoat() : nullptr;
                return boat && boat->Hook() && boat->SM().IsIn(BoatStates::Idle);
            }))
            return false;
        std::function<void(const EntityMessage&)> count = [this](const EntityMessage& message) {
            if (auto* cast = message.As<EMHookCasted>()) ++(cast->Boat->IsMaster() ? Casts : OthersCasts);
            if (auto* bite = message.As<EMFishHooked>()) ++(bite->Hook->IsMaster() ? Bites : OthersBites);
            if (auto* caught = message.As<EMFishCollected>(); caught && caught->Boat->IsMaster()) ++Catches;
            if (auto* broken = message.As<EMLineBreak>(); broken && broken->Boat->IsMaster()) ++Breaks;
        };
        Player.Game()->EntityManager().Events().EntityMessageEvent.Join(*this, count);
        return true;
    }
    BoatEntity& Boat() {
        if (!Player.Game()) throw std::runtime_error("The session was lost");
        return *Player.Game()->GameplayManager().PlayerBoat();
    }

    // Waits until the condition holds. Until then, accepts rewards and closes popups. If "reels" is set, a finger stays
    // down and reels the line in.
    template<class Condition> bool WaitAtSea(Condition condition, bool reels = false, double seconds = 60) {
        bool happened = Player.WaitFor(
            [&] {
                if (condition()) return true;
                if (!IsAtSea()) TakeRewards();
                if (reels) DeviceInput::MoveTouch(1, {270, 250});
                return false;
            },
            seconds);
        if (reels) DeviceInput::EndTouch(1);
        return happened;
    }
    bool WaitForBite() {
        if (Boat().Hook() && !Boat().Hook()->IsAvailable()) return true; // a fish is still on the hook
        int before = Bites;
        auto isIdle = [&] { return Boat().Hook() && Boat().SM().IsIn(BoatStates::Idle); };
        for (int i = 0; i < 10 && Bites == before; ++i) {
            if (!WaitAtSea([&] { return isIdle() && IsAtSea(); })) break;
            int casts = Casts;
            Player.Swipe({200, 340}, {400, 500});
            if (!Player.WaitFor([&] { return Casts > casts; }, 2)) continue; // something still covered the sea
            auto isOver = [&] { return Bites > before || isIdle() || Boat().SM().IsIn(BoatStates::PostCollect); };
            if (!WaitAtSea(isOver, false, 40)) WaitAtSea(isOver, true); // no bite: reel in and try again
        }
        if (Bites == before)
            std::cerr << "No fish has bitten in ten attempts (" << Casts
                      << " casts in this test). Open view: " << Menus().Canvas().Peek()->TypeName() << ". The boat is "
                      << (isIdle() ? "" : "not ") << "idle.\n";
        return Bites > before;
    }
    // Catches a fish. Never stops reeling, so strong fish break the line first.
    bool Land() {
        int before = Catches, losses = Breaks;
        while (Catches == before && Breaks < losses + 20) { // a strong fish may break the line several times
            if (!WaitForBite()) return false;
            int ended = Catches + Breaks;
            WaitAtSea([&] { return Catches + Breaks > ended; }, true);
            Player.Wait(0.2);
        }
        return Catches > before;
    }

    GameMenuContext& Menus() { return Player.Game()->GameMenuContext(); }
    bool IsOnTop(OrvelView& view) { return Menus().Canvas().Peek() == &view; }
    bool IsAtSea() { return !Menus().IsSeaCovered(); }
    // Accepts or closes whatever is open, until nothing covers the sea and no reward is waiting.
    bool TakeRewards() {
        bool isDone = Player.WaitFor([&] {
            if (IsAtSea()) return Player.Game()->RewardManager().IsIdle();
            AcceptOrCloseView();
            return false;
        });
        if (!isDone) std::cerr << "This view could not be closed: " << Menus().Canvas().Peek()->TypeName() << "\n";
        return isDone;
    }
    bool AcceptOrCloseView() { // accepts or closes the view on top; false if it doesn't know how
        OrvelView* open = Menus().Canvas().Peek();
        if (IsOnTop(Menus().HudView())) return Dismiss(), true; // closes the HUD's menu or chat
        for (const char* label : {"txt_fishCaughtButtonSell", "OK", "txt_lootBoxContinueButton",
                                  "txt_chestSlotFullDiscardButton", "txt_rateGameLaterButtonTitle"})
            if (OrvelLabel* found = FindLabel(label, open->Object())) { // views below may have the same text
                Player.Tap(found->GetScreenPosition());
                return true;
            }
        // For daily rewards, and for the reward boxes of a new level, tap every button that can be tapped.
        if (dynamic_cast<CheckInRewardMenuView*>(open) || FindLabel("txt_levelUpMenuInstruction")) {
            std::vector<Vec2> claims;
            open->Object().ForEachBelow<OrvelButton>([&](OrvelButton& button) {
                if (button.IsVisible() && button.IsInteractable()) claims.push_back(button.GetScreenPosition());
            });
            for (Vec2 claim : claims) Player.Tap(claim);
            return true;
        }
        if (!dynamic_cast<NewLocationUnlockedView*>(open) && !dynamic_cast<BaitOfferPopup*>(open) &&
            !dynamic_cast<OutOfBaitPopup*>(open) &&
            !dynamic_cast<ChestSlotDetailsPopup*>(open) && // a new level may have covered it
            !dynamic_cast<MissionMenuView*>(open))         // a tap may have hit a toast that opens this menu
            return false;
        Dismiss();
        return true;
    }

    void Tap(OrvelWidget& widget) { Player.Tap(widget.GetScreenPosition()); }
    // Puts on good bait, opens chests and claims missions, as players do between two fish.
    bool UseBaitChestsAndMissions() {
        PutOnGoodBait();
        return OpenChest(SlotStatus::Unlocked) && OpenChest(SlotStatus::Locked) && ClaimMissions();
    }
    void PutOnGoodBait() {
        if (!Boat().Hook()->Bait().IsInfinite) return;
        Tap(*Menus().HudView().BaitWidget);
        Player.Wait(0.5);
        if (OrvelWidget* bait = Menus().GearMenu().GetEquippablePremiumBaitButton()) {
            Tap(*bait);
            Player.Tap("txt_equipGoods");
            Player.Wait(0.5);
        }
        Dismiss();
    }
    bool OpenChest(SlotStatus status) { // opens a chest in this state; a locked one only starts unlocking
        const PlayerChestSlotsManager& chests = Player.Game()->Player().ChestSlotsManager();
        const ChestSlot* slot = chests.Find(status);
        if (!slot || (slot->Is(SlotStatus::Locked) && chests.IsUnlockingSlot())) return true;
        Vec2 place;
        Player.TestScene().Root().ForEachBelow<ChestSlotEntryWidget>([&](ChestSlotEntryWidget& chest) {
            if (chest.Slot().SlotIndex == slot->SlotIndex) place = chest.GetScreenPosition();
        });
        Player.Tap(place);
        if (status == SlotStatus::Locked)
            Player.Tap("txt_chestSlotStartUnlock");
        else
            ++Chests;
        Player.Wait(1);
        return TakeRewards();
    }
    bool ClaimMissions() {
        const MissionManager& missions = Player.Game()->MissionManager();
        int count = missions.GetRedeemableCount();
        if (!count) return true;
        Tap(*Menus().HudView().PauseButton);
        Player.Wait(0.5);
        Tap(*Menus().HudView().HudMenu->GetButton(HudMenuButtonId::Mission));
        Player.Wait(0.5);
        OrvelLabel* claim = nullptr; // the label nearest the middle, because the list scrolls to the claimable mission
        auto fromMiddle = [](OrvelLabel& label) {
            return std::abs(label.GetScreenPosition().Y - float(Screen::Height) / 2);
        };
        Player.Own().ForEachBelow<OrvelLabel>([&](OrvelLabel& label) {
            if (label.IsVisible() && label.GetText() == "txt_missionMenuRewardClaim" &&
                (!claim || fromMiddle(label) < fromMiddle(*claim)))
                claim = &label;
        });
        if (claim) Tap(*claim);
        Player.Wait(0.5);
        Missions += missions.GetRedeemableCount() < count;
        Dismiss();
        return TakeRewards();
    }
    void Dismiss() { // closes a popup by tapping outside it
        if (!IsAtSea()) Player.Tap(Vec2{30, 4});
        Player.Wait(0.5);
    }
    OrvelLabel* FindLabel(const std::string& text) { return FindLabel(text, Player.Own()); }
    OrvelLabel* FindLabel(const std::string& text, SceneObject& among) {
        OrvelLabel* found = nullptr;
        among.ForEachBelow<OrvelLabel>(
            [&](OrvelLabel& label) {
                float y = label.GetScreenPosition().Y; // a list may have scrolled it out of sight
                if (label.GetText() == text && label.IsVisible() && y > 0 && y < float(Screen::Height)) found = &label;
            },
            false);
        return found;
    }
};

}
