// The player's experience and level. The client takes the experience from the server only once per session. After that,
// the client itself adds what the player earns.
#pragma once

#include "engine/event.h"
#include "gamedata/player_level_database.h"

namespace tidewake {

struct PlayerLevelEvents {
    Event<int, int> XPChangedEvent; // level, experience
    Event<> XPReadyEvent;
    Event<int> LevelUpEvent; // the new level; raised once even if several levels are gained
};

class PlayerLevelManager {
public:
    PlayerLevelManager(std::string gameModeID, const PlayerLevelDatabase& playerLevelDB)
        : _gameModeID(std::move(gameModeID))
        , _playerLevelDB(playerLevelDB) {}
    PlayerLevelEvents& Events() { return _events; }

    void Sync(int xp) { // takes over the server's value once; later calls are ignored
        if (_xp) return;
        SetXP(xp);
        _events.XPReadyEvent.Raise();
    }
    void AddXP(int xp) { // ignored until the server has sent the player's experience
        if (xp && _xp) SetXP(*_xp + xp);
    }
    void SetXP(int xp) {
        bool wasSet = _xp.has_value();
        int oldLevel = GetLevel();
        _xp = xp;
        int level = GetLevel();
        _events.XPChangedEvent.Raise(level, xp);
        if (wasSet && level > oldLevel) _events.LevelUpEvent.Raise(level);
    }

    int GetXP() const { return _xp.value_or(0); }
    bool IsXPSet() const { return _xp.has_value(); }
    int GetLevel() const { return GetLevelAt(GetXP()); }
    int GetLevelAt(int xp) const { return _playerLevelDB.GetLevel(_gameModeID, xp); }
    int GetLevelMax() const { return _playerLevelDB.GetLevelMax(_gameModeID); }
    int GetMissingXPToNextLevel() const {
        return _playerLevelDB.GetLevelXPNeeded(_gameModeID, GetLevel() + 1) - GetXP();
    }
    std::optional<GoodsInventory> GetBaseLevelUpReward(int level) const {
        return _playerLevelDB.GetBaseRewards(_gameModeID, level);
    }
    std::optional<GoodsInventory> GetVIPLevelUpReward(int level) const {
        return _playerLevelDB.GetVIPRewards(_gameModeID, level);
    }

private:
    std::string _gameModeID;
    const PlayerLevelDatabase& _playerLevelDB;
    std::optional<int> _xp;
    PlayerLevelEvents _events;
};

}
