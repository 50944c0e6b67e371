#include "server/game/simulated_players.h"

#include "engine/clock.h"

#include <set>

namespace tidewake::server {

// Seconds until the next simulated player may come: QUIET after the room opens or one leaves, SOON after one comes.
constexpr double QUIET = 180, SOON = 120;

// The lesson about friends begins once three players are in a room. If the guest, for whom the room opens, hasn't
// completed this lesson, the room begins with only one simulated player, and the others come one by one.
SimulatedPlayers::SimulatedPlayers(Room& room, const ServerData& data, int size, const std::string& guest,
                                   const ByRoom& all)
    : _room(room)
    , _data(data)
    , _size(size_t(std::clamp(size, 0, room.Stage().MaxPlayerCount - 1))) // leaves one place for the guest
    , _all(all) {
    bool hasHadLesson = Player::CompletedTutorials(data, guest) >> int(TutorialID::Friends) & 1;
    while (_players.size() < (hasHadLesson ? _size : std::min<size_t>(1, _size))) Come();
    _nextAt = Clock::Seconds() + QUIET;
}

// Gives the new simulated player a number that no other one on this stage has, in any room. The number decides the
// player's account, and an account can only be in one room at a time.
void SimulatedPlayers::Come() {
    std::set<int> taken;
    auto note = [&](const SimulatedPlayers& others) {
        if (others._room.Stage().Index != _room.Stage().Index) return;
        for (auto& player : others._players) taken.insert(player->Number);
    };
    note(*this);
    for (auto& [id, others] : _all) note(others);
    int number = 0;
    while (taken.contains(number)) ++number;
    _players.push_back(std::make_unique<SimulatedPlayer>(_room, _data, number));
    _nextAt = Clock::Seconds() + SOON;
}

void SimulatedPlayers::RemoveOne() {
    if (_players.empty()) return;
    _players.back()->Leave();
    _players.pop_back();
    _nextAt = Clock::Seconds() + QUIET;
}

void SimulatedPlayers::Act() {
    for (auto& player : _players) player->Act();
    bool isWelcome = IsWelcome(); // called even if nobody can come now, because it also records each catch
    if (_players.size() < _size && Clock::Seconds() > _nextAt && !_room.IsFull() && isWelcome) Come();
    ReturnGreeting();
}

// A new arrival can start the lesson about friends, which must not collide with another lesson. So simulated players
// wait until the real player lands a fish without having had a lesson or reached a level since the previous catch.
bool SimulatedPlayers::IsWelcome() {
    for (auto& [id, client] : _room.Clients()) {
        if (client->IsSimulated) continue;
        if (_room.HumanCount() > 1 || client->HasCompleted(TutorialID::Friends)) return true;
        if (client->LandedAt <= std::exchange(_landedAt, client->LandedAt)) return false;
        int level = _data.Tables.PlayerLevelDB().GetLevel(_room.Stage().GameModeID, client->Profile.Xp());
        std::pair learnt(client->TutorialStates, level);
        return std::exchange(_learnt, learnt) == learnt;
    }
    return false;
}

// If there is only one real player, the nearest simulated one returns their greeting, once per visit.
void SimulatedPlayers::ReturnGreeting() {
    Client* greets = nullptr;
    for (auto& [id, client] : _room.Clients())
        if (std::exchange(client->Greets, false) && !client->IsSimulated) greets = client.get();
    if (!greets || _room.HumanCount() > 1 || _players.empty() || std::exchange(_greeted, greets->Id) == greets->Id)
        return;
    float x = _room.BoatPosition(*greets).X;
    (*std::ranges::min_element(_players, {}, [x](auto& player) { return std::abs(player->X() - x); }))->GreetBack();
}

}
