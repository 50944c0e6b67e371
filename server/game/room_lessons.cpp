// The lessons that a player has completed.
#include "server/game/room.h"

namespace tidewake::server {

void Room::RecallLessons(Client& client) {
    if (!_data.HasTutorials) client.TutorialStates = Client::ALL_TUTORIALS;
    for (auto& row : _data.Store.Select("SELECT states FROM tutorials WHERE uid = ?", {client.Uid}))
        client.TutorialStates |= uint32_t(row.Number(0));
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
