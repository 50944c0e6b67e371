// The backend's module for features of this particular game: the stages and the player's scores on them, invitations,
// reports, feedback.
#pragma once

#include "backend/backend_api.h"
#include "model/wire_enums.h"

namespace tidewake {

struct GameStage {
    std::string GameStageID;
    std::string TimeStart, TimeEnd;
    bool Unlocked = false;

    void Fields(auto& field) {
        field("GameStageID", GameStageID);
        field("TimeStart", TimeStart);
        field("TimeEnd", TimeEnd);
        field("Unlocked", Unlocked);
    }
};

struct GameStageResponse {
    std::vector<GameStage> GameStages;
    void Fields(auto& field) { field("GameStages", GameStages); }
};

// The player's results on one stage.
struct GameStageScore {
    std::string GameStageID;
    int FisherScore = 0, UpgradeCount = 0, NormalCount = 0, SpecialCount = 0;

    void Fields(auto& field) {
        field("GameStageID", GameStageID);
        field("FisherScore", FisherScore);
        field("UpgradeCount", UpgradeCount);
        field("NormalCount", NormalCount);
        field("SpecialCount", SpecialCount);
    }
};

struct GameStageScoreResponse {
    std::vector<GameStageScore> Scores;
    void Fields(auto& field) { field("Scores", Scores); }
};

// The keys in an invitation, whether it comes as a push message or as a link.
struct InvitationKey {
    static constexpr const char *JoinRoom = "joinroom", *JoinGameStage = "joingamestage", *Sender = "sender",
                                *GameStageID = "gamestageid"; // the stage where the inviting player is
};

class VraskAPI : public BackendAPI {
public:
    using BackendAPI::BackendAPI;
    std::string_view GetModuleName() const override { return "vrask"; }

    void GetGameStageScores(const std::string& uid, Callback<const GameStageScoreResponse&> onSuccess,
                            RequestFailed onError) const;
    void GetActiveGameStages(const std::string& uid, Callback<const GameStageResponse&> onSuccess,
                             RequestFailed onError) const;
    void ReportUser(const std::string& uid, ReportUserReason reason, const Session& session, Callback<> onUpdated,
                    RequestFailed onError) const;
    void Invite(const std::string& uid, const Session& session, Callback<> onSuccess, RequestFailed onError) const;
    void Feedback(const Session& session, const std::string& sentiment, const std::string& comments,
                  std::span<const uint8_t> screenshot, Callback<> onSuccess, RequestFailed onError) const;

    struct FeedbackPayload {
        std::string Sentiment, Comments;
        std::string TextureData; // the screenshot in Base64; empty if there is none

        void Fields(auto& field) {
            field("Sentiment", Sentiment);
            field("Comments", Comments);
            field("TextureData", TextureData);
        }
    };
};

}
