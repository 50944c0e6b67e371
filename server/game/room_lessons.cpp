// The lessons that a player has completed.
#include "server/game/room.h"

namespace tidewake::server {

uint32_t Room::LessonsOf(const ServerData& data, const std::string& uid) {
    if (!data.HasTutorials) return Client::ALL_TUTORIALS;
    auto rows = data.Store.Select("SELECT states FROM tutorials WHERE uid = ?", {uid});
    return rows.empty() ? 0 : uint32_t(rows[0].Number(0));
}

void Room::CompleteLesson(Client& client, int lesson) {
    if (lesson < 1 || lesson > 31) return;
    client.TutorialStates |= 1u << lesson;
    _data.Store.Change("INSERT INTO tutorials (uid, states) VALUES (?, ?) "
                       "ON CONFLICT DO UPDATE SET states = excluded.states",
                       {client.Uid, client.TutorialStates});
    TellLessons(client);
}

void Room::TellLessons(Client& client) {
    Tell(client, [&](auto& b) { return wire::CreateMessageTutorialUpdate(b, client.TutorialStates); });
}

}
