// Rewards for new levels and for coming back each day, and the pass, which players get at PassLevel.
#include "server/game/player.h"

namespace tidewake::server {

void Player::RewardLevel() {
    const PlayerLevelDatabase& levels = _data.Tables.PlayerLevelDB();
    const std::string& mode = _stage.GameModeID;
    int level = levels.GetLevel(mode, Profile.Xp());
    MaybeGivePass(); // first, because the pass already increases the rewards of the level that brings it
    if (auto reward = levels.GetBaseRewards(mode, level)) Profile.Exchange({}, *reward);
    if (auto reward = levels.GetVIPRewards(mode, level); reward && Profile.IsVIP(mode)) Profile.Exchange({}, *reward);
}

// Gives the pass to players who have reached PassLevel and don't have the pass yet. Called after each new level, and
// when a player joins, in case the player has reached PassLevel in another way.
void Player::MaybeGivePass() {
    const ServerRules& rules = _data.Rules;
    int level = _data.Tables.PlayerLevelDB().GetLevel(_stage.GameModeID, Profile.Xp());
    if (_stage.GameModeID != GameModeDatabase::AdventureGameModeID || Profile.IsVIP(_stage.GameModeID) ||
        level < rules.PassLevel)
        return;
    GoodsInventory reward = GoodsItem(GoodsType::License, uint16_t(LicenseID::AdventureVIP), 1);
    reward.AddInventory(rules.GiftsFor(Occasion::Pass));
    Profile.Exchange({}, reward);
    SendMessage([&](auto& b) { return wire::CreateMessageBecomeVIP(b, b.CreateVectorOfStructs(ToNet(reward))); });
}

// Gives the daily reward, even to players who stay past midnight. On a player's first day, a welcome mail with gifts
// replaces it. That day already counts towards the streak.
void Player::CheckIn() {
    constexpr int64_t LONGEST = 7; // days in a row; every later day pays as much as the seventh
    if (std::exchange(_checkedIn, Today()) == Today()) return;
    const DailyRewardDatabase& rewards = _data.Tables.DailyRewardDB();
    int64_t lastDay = 0, streak = 0, days = 0;
    if (_data.Store.Change("INSERT OR IGNORE INTO check_ins (uid, day, streak, days) VALUES (?, ?, 1, 1)",
                           {Uid, Today()}))
        return SendMail(_data.Store, Uid, "txt_mailWelcome", _data.Rules.GiftsFor(Occasion::WelcomeLetter));
    for (auto& row : _data.Store.Select("SELECT day, streak, days FROM check_ins WHERE uid = ?", {Uid}))
        std::tie(lastDay, streak, days) = std::tuple(row.Number(0), row.Number(1), row.Number(2));
    if (lastDay == Today()) return;
    if (lastDay > Today()) lastDay = Today() - 1; // the clock was wrong
    streak = lastDay == Today() - 1 ? streak + 1 : 1;
    ++days;
    GoodsInventory inARow = rewards.GetStreakReward(int(std::min(streak, LONGEST))).value_or(GoodsInventory()),
                   inAll = rewards.GetDailyReward(int(days)).value_or(GoodsInventory());
    _data.Store.Change("UPDATE check_ins SET day = ?, streak = ?, days = ? WHERE uid = ?",
                       {Today(), streak, days, Uid});
    for (auto* reward : {&inARow, &inAll}) Profile.Exchange({}, *reward);
    SendMessage([&](auto& b) {
        return wire::CreateMessageCheckInUpdate(b, uint16_t(streak), uint16_t(days),
                                                b.CreateVectorOfStructs(ToNet(inARow)),
                                                b.CreateVectorOfStructs(ToNet(inAll)));
    });
}

}
