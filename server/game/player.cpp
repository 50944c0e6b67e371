#include "server/game/player.h"

#include "gamedata/fish_util.h"
#include "model/leaderboard_id.h"

namespace tidewake::server {

static constexpr int GOODS_TYPES = int(EnumUtil::Values<GoodsType>().size()) - 1; // without None

const GameModeConfig& ModeOf(const GameStageConfig& stage, const GameDatabases& tables) {
    static const GameModeConfig PLAIN;
    const GameModeConfig* mode = tables.GameModeDB().GetGameModeConfig(stage.GameModeID);
    return mode ? *mode : PLAIN;
}

// If the server sent the completed mission of the tutorial to a visitor, the client would move on to the next stage. So
// visitors who have completed it get no missions in the tutorial.
static const GameStageConfig& StageOfMissions(const GameStageConfig& stage, const std::string& uid, bool isVisitor,
                                              const ServerData& data) {
    static const GameStageConfig NOWHERE;
    if (!isVisitor || !ModeOf(stage, data.Tables).IsTutorial) return stage;
    bool isDone = !data.Store
                       .Select("SELECT 1 FROM missions WHERE uid = ? AND mission = ? AND redeemed > 0",
                               {uid, CRC::CRC16(MissionDatabase::TutorialMissionId)})
                       .empty();
    return isDone ? NOWHERE : stage;
}

Player::Player(const ServerData& data, const GameStageConfig& stage, std::string uid, bool isVisitor)
    : Uid(std::move(uid))
    , HasBaitMultiplier(
          ModeOf(stage, data.Tables).OffersBaitMultiplier([&](const char* tag) { return data.HasTag(Uid, tag); }))
    , Profile(data, Uid)
    , Chests(data, Uid)
    , Missions(data, Profile, Uid, StageOfMissions(stage, Uid, isVisitor, data), Today())
    , TutorialStates(CompletedTutorials(data, Uid))
    , _data(data)
    , _stage(stage)
    , _mode(ModeOf(stage, data.Tables)) {}

int64_t Player::Today() { return DateTime::UtcNow().UnixSeconds() / 86400; }

void Player::Tick() {
    _data.Store.InTransaction([this] { // one transaction, so that a day cannot begin without its reward
        SendMissions(Missions.BeginDay(Today()));
        CheckIn();
    });
    if (_tellScoreAt && Clock::Seconds() > *_tellScoreAt) {
        _tellScoreAt.reset();
        SendBoardChange(LeaderboardID::FISHER_SCORE);
    }
}

void Player::SendNewAmounts() {
    GoodsInventory news = Profile.TakeNews();
    for (int type = 0; type < GOODS_TYPES; ++type)
        if (GoodsInventory goods = news.Filter(GoodsType(type)); goods.begin() != goods.end())
            SendGoods(GoodsType(type), goods);
}

void Player::SendPossessions() {
    SendKitInventory(OwnKits());
    Profile.TakeNews(); // discarded, as the next line sends all goods
    for (int type = 0; type < GOODS_TYPES; ++type) SendGoods(GoodsType(type), Profile.Goods().Filter(GoodsType(type)));
}

// Only players with the pass can write messages. While the chat is being tried out, they must also be testers.
bool Player::MayChat() const {
    if (!Profile.IsVIP(_stage.GameModeID)) return false;
    return !_data.Tables.KeyValueDB().Get(KeyValue::ChatForTesterOnly, true) || _data.HasTag(Uid, "tester");
}

void Player::UpdateScores(const FishConfig& fish) {
    if (!IsOnBoards) return;
    int fisherScore = Profile.FisherScore();
    int size = FishUtil::GetFishScore(Profile.Fish(fish.HashedId()).Scale);
    for (auto& [name, score] :
         {std::pair(fish.Id, size), std::pair(std::string(LeaderboardID::FISHER_SCORE), fisherScore)}) {
        Profile.SetScore(LeaderboardID::Of(REALM, _stage.GameModeID, name), score);
        SendBoardChange(name);
    }
    constexpr double CLIENT_WAITS = 31; // seconds; clients don't fetch a leaderboard twice within 30
    _tellScoreAt = Clock::Seconds() + CLIENT_WAITS;
}

void Player::BringScores() {
    if (IsSimulated) return;
    auto bring = [this](const std::string& name, int score) {
        Profile.SetScore(LeaderboardID::Of(REALM, _stage.GameModeID, name), score);
    };
    if (int score = Profile.FisherScore(); score > 0) bring(LeaderboardID::FISHER_SCORE, score);
    for (auto& [species, entry] : Profile.Fishes())
        if (const FishConfig* fish = _data.Tables.FishDB().GetConfigByHashedId(species); fish && entry.Scale > 0)
            bring(fish->Id, FishUtil::GetFishScore(entry.Scale));
}

void Player::SendBoardChange(const std::string& name) {
    std::string board = LeaderboardID::Of(REALM, _stage.GameModeID, name);
    SendMessage([&](auto& b) { return wire::CreateMessageLeaderboardRefreshed(b, b.CreateString(board)); });
}

}
