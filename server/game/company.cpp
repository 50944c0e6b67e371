#include "server/game/company.h"

#include "engine/clock.h"

namespace tidewake::server {

constexpr double QUIET = 180, SOON = 120; // seconds until another one comes, and from then on until the next

// Three in a room bring the lesson about friends. Who has yet to have it gets company bit by bit, after the first
// lessons.
Company::Company(Room& room, const ServerData& data, int size, const std::string& guest)
    : _room(room)
    , _data(data)
    , _size(size_t(std::clamp(size, 0, room.Stage().MaxPlayerCount - 1))) { // one seat is the guest's
    bool hasHadLesson = Player::LessonsOf(data, guest) >> int(TutorialID::Friends) & 1;
    while (_players.size() < (hasHadLesson ? _size : std::min<size_t>(1, _size))) Come();
    _nextAt = Clock::Seconds() + QUIET;
}

void Company::Come() {
    _players.push_back(std::make_unique<SimulatedPlayer>(_room, _data, int(_players.size())));
    _nextAt = Clock::Seconds() + SOON;
}

void Company::MakeRoom() {
    if (_players.empty()) return;
    _players.back()->Leave();
    _players.pop_back();
    _nextAt = Clock::Seconds() + QUIET;
}

void Company::Act() {
    for (auto& player : _players) player->Act();
    if (_players.size() < _size && Clock::Seconds() > _nextAt && !_room.IsFull() && _room.People()) Come();
    Answer();
}

// The neighbour of whoever is alone with them greets back, once a visit.
void Company::Answer() {
    Client* greets = nullptr;
    for (auto& [id, client] : _room.Clients())
        if (std::exchange(client->Greets, false) && !client->IsSimulated) greets = client.get();
    if (!greets || _room.People() > 1 || _players.empty() || std::exchange(_answered, greets->Id) == greets->Id) return;
    float x = FromNet(_room.Find(greets->Boat)->Last.position()).X;
    (*std::ranges::min_element(_players, {}, [x](auto& player) { return std::abs(player->X() - x); }))->GreetBack();
}

}
