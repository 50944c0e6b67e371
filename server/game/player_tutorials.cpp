// The lessons that a player has completed.
#include "server/game/player.h"

namespace tidewake::server {

uint32_t Player::CompletedTutorials(const ServerData& data, const std::string& uid) {
    if (!data.HasTutorials) return ALL_TUTORIALS;
    auto rows = data.Store.Select("SELECT states FROM tutorials WHERE uid = ?", {uid});
    uint32_t done = rows.empty() ? 0 : uint32_t(rows[0].Number(0));
    // A player who left between casting and reeling in has no hook in the water on the next visit, so the lesson about
    // casting is repeated.
    return done >> int(TutorialID::ReelIn) & 1 ? done : done & ~(1u << int(TutorialID::CastLine));
}

void Player::CompleteTutorial(int tutorial) {
    if (tutorial < 1 || tutorial > 31) return;
    TutorialStates |= 1u << tutorial;
    _data.Store.Change("INSERT INTO tutorials (uid, states) VALUES (?, ?) "
                       "ON CONFLICT DO UPDATE SET states = excluded.states",
                       {Uid, TutorialStates});
    SendTutorials();
}

void Player::SendTutorials() {
    SendMessage([&](auto& b) { return wire::CreateMessageTutorialUpdate(b, TutorialStates); });
}

}
