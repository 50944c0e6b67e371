// Chooses the room that a player joins: on the stage of their choice, with a friend, or on their own last stage. It
// always finds one.
#include "common/hashing.h"
#include "server/connect_tokens.h"
#include "server/game/game_server.h"

namespace tidewake::server {

RoomDirectory::Place GameServer::AssignRoom(const std::string& uid, const std::string& wish) {
    Place place = ChooseRoom(uid, wish);
    if (PlaceOf(uid)) _underWay[uid] = {Clock::Seconds(), place};
    return place;
}

RoomDirectory::Place GameServer::ChooseRoom(const std::string& uid, const std::string& wish) {
    const GameStageConfig* stage = _data.Tables.GameStageDB().Find(wish);
    if (stage && IsUnlockedFor(uid, *stage)) return RoomOfStage(*stage, uid);
    if (auto room = RoomOfFriends(uid, wish.empty() ? uid : wish)) return *room;
    return RoomOfStage(OwnStage(uid), uid);
}

// Finds a friend's room, or the player's own last room after a lost connection. The room's stage may be above the
// player's level, but must be in season, and the player needs the tag that the stage requires.
std::optional<RoomDirectory::Place> GameServer::RoomOfFriends(const std::string& uid, const std::string& wish) {
    std::vector<std::string> people{uid};
    for (const Row& row : _data.Store.Select("SELECT friend FROM friends WHERE uid = ?", {uid}))
        people.push_back(row.Text(0));
    // If a friend is changing rooms, follow the friend to the new room. Otherwise, two friends who follow each other at
    // the same time would swap rooms. If the wish is the id of a room, one friend may be leaving that room while
    // another stays there. So first check the friends who are not changing rooms.
    std::ranges::stable_partition(people, [this](const std::string& person) { return !_underWay.contains(person); });
    for (const std::string& person : people) {
        auto seen = _lastSeen.find(person), goal = person == uid ? _underWay.end() : _underWay.find(person);
        if (seen == _lastSeen.end()) continue;
        const Place& place = (goal == _underWay.end() ? seen : goal)->second.Where;
        if (wish != person && wish != seen->second.Where.Room && wish != place.Room) continue;
        if (person == uid && !_rooms.contains(place.Room)) continue; // the player's own last room has closed
        const GameStageConfig& stage = *_data.Tables.GameStageDB().Find(place.Stage);
        if (!IsAvailableTo(uid, stage)) continue;
        bool isFull = PeopleByRoom(stage, uid)[place.Room] >= stage.MaxPlayerCount;
        return isFull ? RoomOfStage(stage, uid) : place;
    }
    return {};
}

// Returns the fullest room with space, so that nobody fishes alone, or a new room. The places of simulated players
// don't count as free: they are kept for friends of those in the room.
RoomDirectory::Place GameServer::RoomOfStage(const GameStageConfig& stage, const std::string& uid) {
    std::pair<int, std::string> fullest;
    for (auto& [id, people] : PeopleByRoom(stage, uid))
        if (people + _simulatedPlayers < stage.MaxPlayerCount) fullest = std::max(fullest, {people, id});
    return {fullest.second.empty() ? ToLower(Hashing::RandomText(10)) : fullest.second, stage.Id};
}

// Counts the real players in each room, including those on their way to it.
std::map<std::string, int> GameServer::PeopleByRoom(const GameStageConfig& stage, const std::string& exceptUid) {
    auto people = PromisedPlaces(_data.Store, stage.Id, exceptUid);
    for (auto& [id, room] : _rooms) {
        if (room->Stage().Id != stage.Id) continue;
        for (auto& [clientId, client] : room->Clients()) people[id] += !client->IsSimulated && client->Uid != exceptUid;
    }
    return people;
}

// Returns the player's last stage. If that stage is closed to the player, for example because an update has raised its
// LevelRequired, returns the open stage with the highest LevelRequired.
const GameStageConfig& GameServer::OwnStage(const std::string& uid) {
    const GameStageDatabase& stages = _data.Tables.GameStageDB();
    const GameStageConfig* own = stages.Find(LastStage(uid));
    if (own && IsUnlockedFor(uid, *own)) return *own;
    own = stages.GetFirstAdventureGameStage();
    for (const GameStageConfig& stage : stages.GetGameStageConfigs())
        if (stage.LevelRequired > own->LevelRequired && IsUnlockedFor(uid, stage)) own = &stage;
    return *own;
}

std::string GameServer::LastStage(const std::string& uid) {
    auto rows = _data.Store.Select("SELECT last_stage FROM users WHERE uid = ?", {uid});
    if (!rows.empty() && !rows[0].Text(0).empty()) return rows[0].Text(0);
    return _data.HasTutorials ? GameStageDatabase::TutorialGameStageID : GameStageDatabase::AdventureFirstGameStageID;
}

bool GameServer::IsAvailableTo(const std::string& uid, const GameStageConfig& stage) {
    const std::string& tag = ModeOf(stage, _data.Tables).RequireTag;
    return stage.Season().IsActive(DateTime::UtcNow()) && (tag.empty() || _data.HasTag(uid, tag));
}

bool GameServer::IsUnlockedFor(const std::string& uid, const GameStageConfig& stage) {
    if (!IsAvailableTo(uid, stage)) return false;
    auto user = FindUser(_data.Store, uid);
    int level = _data.Tables.PlayerLevelDB().GetLevel(GameModeDatabase::AdventureGameModeID, user ? user->XP : 0);
    return stage.AlwaysUnlocked || stage.LevelRequired <= level;
}

// True if the player can only get to this stage by following a friend: a stage that is closed to the player, or the
// tutorial after it is over.
bool GameServer::IsVisitor(const std::string& uid, const GameStageConfig& stage) {
    bool isOver = stage.Id == GameStageDatabase::TutorialGameStageID && stage.Id != LastStage(uid);
    return isOver || !IsUnlockedFor(uid, stage);
}

}
