// The lessons that a player has completed.
#include "server/game/player.h"

namespace tidewake::server {

uint32_t Player::LessonsOf(const ServerData& data, const std::string& uid) {
    if (!data.HasTutorials) return ALL_TUTORIALS;
    auto rows = data.Store.Select("SELECT states FROM tutorials WHERE uid = ?", {uid});
    return rows.empty() ? 0 : uint32_t(rows[0].Number(0));
}

void Player::CompleteLesson(int lesson) {
    if (lesson < 1 || lesson > 31) return;
    TutorialStates |= 1u << lesson;
    _data.Store.Change("INSERT INTO tutorials (uid, states) VALUES (?, ?) "
                       "ON CONFLICT DO UPDATE SET states = excluded.states",
                       {Uid, TutorialStates});
    TellLessons();
}

void Player::TellLessons() {
    Tell([&](auto& b) { return wire::CreateMessageTutorialUpdate(b, TutorialStates); });
}

}
