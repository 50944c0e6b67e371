// A player who can fish, and who takes whatever a catch brings.
#pragma once

#include "app/entities/entity_manager.h"
#include "app/session/gameplay_manager.h"
#include "app/session/player_context.h"
#include "economy/chests/chest_slots_widgets.h"
#include "economy/missions/mission_manager.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/boat/boat_states.h"
#include "fishing/hook/hook_entity.h"
#include "hud/game/game_hud.h"
#include "hud/game/widget_bait_button.h"
#include "hud/menu/game_menu_context.h"
#include "hud/stages/new_location_unlocked_view.h"
#include "rewards_inventory/gear/kit_inventory_menu_controller.h"
#include "rewards_inventory/goods/inventory_goods_popup.h"
#include "rewards_inventory/reward_manager.h"
#include "rewards_inventory/rewards/check_in_reward_menu_view.h"
#include "tests/game/scripted_player.h"

#include <iostream>

namespace tidewake {

struct Angler : Tracked {
    ScriptedPlayer& Player;
    int Casts = 0, Bites = 0, Catches = 0, Breaks = 0, OthersCasts = 0, OthersBites = 0;

    explicit Angler(ScriptedPlayer& player) : Player(player) {}

    // In each new session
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

    bool WaitForBite() {
        int before = Bites;
        for (int i = 0; i < 10 && Bites == before; ++i) {
            if (!Player.WaitFor([&] { return Boat().Hook() && Boat().SM().IsIn(BoatStates::Idle); })) return false;
            if (!IsAtSea() && !TakeRewards()) return false; // news may have waited for the line
            Player.Swipe({200, 500}, {400, 340});
            auto isOver = [&] { return Bites > before || Boat().SM().IsIn(BoatStates::Idle); };
            if (Player.WaitFor(isOver, 40)) continue;
            DeviceInput::MoveTouch(1, {270, 700}); // nothing wants it: in again
            Player.WaitFor(isOver);
            DeviceInput::EndTouch(1);
        }
        if (Bites == before)
            std::cerr << "No bite after " << Casts << " casts; open: " << Menus().Canvas().Peek()->TypeName() << "\n";
        return Bites > before;
    }
    bool Land() { // reels whatever the fish does, so some get away
        for (int before = Catches, losses = Breaks; Catches == before && Breaks < losses + 8;) {
            if (!WaitForBite()) return false;
            int ended = Catches + Breaks;
            DeviceInput::MoveTouch(1, {270, 700});
            Player.WaitFor([&] { return Catches + Breaks > ended; });
            DeviceInput::EndTouch(1);
            Player.Wait(0.2);
            if (Catches > before) return true;
        }
        return false;
    }

    GameMenuContext& Menus() { return Player.Game()->GameMenuContext(); }
    bool IsAtSea() { return Menus().Canvas().Peek() == &Menus().Hud().View(); }
    // Touches what leads on, until nothing lies over the sea and nothing waits.
    bool TakeRewards() {
        bool isDone = Player.WaitFor([&] {
            if (IsAtSea()) return Player.Game()->RewardManager().IsIdle();
            for (const char* label :
                 {"txt_fishCaughtButtonSell", "OK", "txt_lootBoxContinueButton", "txt_chestSlotFullDiscardButton"})
                if (OrvelLabel* found = FindLabel(label)) {
                    Player.Tap(found->GetScreenPosition());
                    return false;
                }
            if (auto* day = dynamic_cast<CheckInRewardMenuView*>(Menus().Canvas().Peek())) { // a new one has begun
                std::vector<Vec2> claims;
                day->Object().ForEachBelow<OrvelButton>([&](OrvelButton& button) {
                    if (button.IsVisible() && button.IsInteractable()) claims.push_back(button.GetScreenPosition());
                });
                for (Vec2 claim : claims) Player.Tap(claim);
            }
            if (dynamic_cast<NewLocationUnlockedView*>(Menus().Canvas().Peek())) Dismiss(); // it stays here
            if (FindLabel("txt_levelUpMenuInstruction"))                                    // a box is to be opened
                if (auto* box = Menus().Canvas().Peek()->Object().GetBelow<OrvelButton>(); box && box->IsVisible())
                    Player.Tap(box->GetScreenPosition());
            return false;
        });
        if (!isDone) std::cerr << "Still open: " << Menus().Canvas().Peek()->TypeName() << "\n";
        return isDone;
    }

    void Tap(OrvelWidget& widget) { Player.Tap(widget.GetScreenPosition()); }
    // At sea: puts on the good bait, and goes for chests and missions. What they give, TakeRewards takes.
    bool TakeWhatIsThere() {
        GameContext& game = *Player.Game();
        GameHudController& hud = Menus().Hud();
        if (Boat().Hook()->Bait().IsInfinite) {
            Tap(*hud.View().BaitWidget);
            Player.Wait(0.5);
            if (OrvelWidget* bait = hud.GearMenu().GetEquippablePremiumBaitButton()) {
                Tap(*bait);
                Player.Tap("txt_equipGoods");
                Player.Wait(0.5);
            }
            Dismiss();
        }
        const PlayerChestSlotsManager& chests = game.Player().ChestSlotsManager();
        for (SlotStatus status : {SlotStatus::Unlocked, SlotStatus::Locked}) {
            const ChestSlot* slot = chests.Find(status);
            if (!slot || (status == SlotStatus::Locked && chests.IsUnlockingSlot())) continue;
            Vec2 place;
            Player.Stage().Root().ForEachBelow<ChestSlotEntryWidget>([&](ChestSlotEntryWidget& chest) {
                if (chest.Slot().SlotIndex == slot->SlotIndex) place = chest.GetScreenPosition();
            });
            Player.Tap(place);
            if (status == SlotStatus::Locked) Player.Tap("txt_chestSlotStartUnlock");
            Player.Wait(1);
            if (!TakeRewards()) return false;
        }
        if (game.MissionManager().GetRedeemableCount()) {
            Tap(*hud.View().PauseButton);
            Player.Wait(0.5);
            Player.Tap("txt_hudMenuMissionButton");
            Player.Wait(0.5);
            for (int i = 0; i < 5 && game.MissionManager().GetRedeemableCount(); ++i) {
                if (OrvelLabel* claim = FindLabel("txt_missionMenuRewardClaim")) Tap(*claim);
                Player.Wait(0.5);
            }
            Dismiss();
        }
        return TakeRewards();
    }
    void Dismiss() { // a touch beside a popup closes it
        if (!IsAtSea() || Menus().Hud().View().IsPauseMenuVisible()) Player.Tap(Vec2{30, 4});
        Player.Wait(0.5);
    }
    OrvelLabel* FindLabel(const std::string& text) {
        OrvelLabel* found = nullptr;
        Player.Stage().Root().ForEachBelow<OrvelLabel>(
            [&](OrvelLabel& label) {
                if (label.GetText() == text && label.IsVisible()) found = &label;
            },
            false);
        return found;
    }
};

}
