#include "server/game/company.h"

#include "engine/clock.h"

#include <set>

namespace tidewake::server {

constexpr double QUIET = 180, SOON = 120; // seconds until another one may come, and from then on until the next

// Three in a room bring the lesson about friends. Who has yet to have it gets company bit by bit.
Company::Company(Room& room, const ServerData& data, int size, const std::string& guest, const ByRoom& all)
    : _room(room)
    , _data(data)
    , _size(size_t(std::clamp(size, 0, room.Stage().MaxPlayerCount - 1))) // one seat is the guest's
    , _all(all) {
    bool hasHadLesson = Player::LessonsOf(data, guest) >> int(TutorialID::Friends) & 1;
    while (_players.size() < (hasHadLesson ? _size : std::min<size_t>(1, _size))) Come();
    _nextAt = Clock::Seconds() + QUIET;
}

// Whoever is in another room of this place stays there: like everybody, they are in one at a time.
void Company::Come() {
    std::set<int> taken;
    auto note = [&](const Company& company) {
        if (company._room.Stage().Index != _room.Stage().Index) return;
        for (auto& player : company._players) taken.insert(player->Number);
    };
    note(*this);
    for (auto& [id, company] : _all) note(company);
    int number = 0;
    while (taken.contains(number)) ++number;
    _players.push_back(std::make_unique<SimulatedPlayer>(_room, _data, number));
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
    bool isWelcome = IsWelcome(); // it has to see every catch
    if (_players.size() < _size && Clock::Seconds() > _nextAt && !_room.IsFull() && isWelcome) Come();
    Answer();
}

// That lesson comes alone: after a fish that was landed without having learnt anything since the last one.
bool Company::IsWelcome() {
    for (auto& [id, client] : _room.Clients()) {
        if (client->IsSimulated) continue;
        if (_room.People() > 1 || client->HasCompleted(TutorialID::Friends)) return true;
        if (client->LandedAt <= std::exchange(_landedAt, client->LandedAt)) return false;
        int level = _data.Tables.PlayerLevelDB().GetLevel(_room.Stage().GameModeID, client->Profile.Xp());
        std::pair learnt(client->TutorialStates, level);
        return std::exchange(_learnt, learnt) == learnt;
    }
    return false;
}

// The neighbour of whoever is alone with them greets back, once a visit.
void Company::Answer() {
    Client* greets = nullptr;
    for (auto& [id, client] : _room.Clients())
        if (std::exchange(client->Greets, false) && !client->IsSimulated) greets = client.get();
    if (!greets || _room.People() > 1 || _players.empty() || std::exchange(_answered, greets->Id) == greets->Id) return;
    float x = _room.PlaceOf(*greets).X;
    (*std::ranges::min_element(_players, {}, [x](auto& player) { return std::abs(player->X() - x); }))->GreetBack();
}

}
