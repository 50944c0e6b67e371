// A player who can fish, and who takes whatever a catch brings.
#pragma once

#include "app/entities/entity_manager.h"
#include "app/session/gameplay_manager.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/boat/boat_states.h"
#include "fishing/hook/hook_entity.h"
#include "hud/game/game_hud.h"
#include "hud/menu/game_menu_context.h"
#include "hud/stages/new_location_unlocked_view.h"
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
            Player.Swipe({200, 500}, {400, 340});
            Player.WaitFor([&] { return Bites > before || Boat().SM().IsIn(BoatStates::Idle); }, 40);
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
            for (const char* label : {"txt_fishCaughtButtonSell", "OK", "txt_lootBoxContinueButton"})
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
            if (dynamic_cast<NewLocationUnlockedView*>(Menus().Canvas().Peek())) Player.Tap(Vec2{270, 10}); // beside it
            if (FindLabel("txt_levelUpMenuInstruction")) // a box is to be opened
                if (auto* box = Menus().Canvas().Peek()->Object().GetBelow<OrvelButton>(); box && box->IsVisible())
                    Player.Tap(box->GetScreenPosition());
            return false;
        });
        if (!isDone) std::cerr << "Still open: " << Menus().Canvas().Peek()->TypeName() << "\n";
        return isDone;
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
