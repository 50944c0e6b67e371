#include "backend/vrask_api.h"

#include "common/hashing.h"

namespace tidewake {

void VraskAPI::GetGameStageScores(const std::string& uid, Callback<const GameStageScoreResponse&> onSuccess,
                                  RequestFailed onError) const {
    Send({.Path = "/score/gamestages/{0}", .Ids = {uid}}, onError, Reads<GameStageScoreResponse>(onSuccess));
}

void VraskAPI::GetActiveGameStages(const std::string& uid, Callback<const GameStageResponse&> onSuccess,
                                   RequestFailed onError) const {
    Send({.Path = "/gamestages/active/{0}", .Ids = {uid}}, onError, Reads<GameStageResponse>(onSuccess));
}

void VraskAPI::ReportUser(const std::string& uid, ReportUserReason reason, const Session& session, Callback<> onUpdated,
                          RequestFailed onError) const {
    Send({.Path = "/report/{0}/{1}", .Ids = {uid, std::to_string(int(reason))}, .Login = &session}, onError,
         NeedsNoBody(onUpdated));
}

void VraskAPI::Invite(const std::string& uid, const Session& session, Callback<> onSuccess,
                      RequestFailed onError) const {
    Send({.Path = "/invite/{0}", .Ids = {uid}, .Login = &session}, onError, NeedsNoBody(onSuccess));
}

void VraskAPI::Feedback(const Session& session, const std::string& sentiment, const std::string& comments,
                        std::span<const uint8_t> screenshot, Callback<> onSuccess, RequestFailed onError) const {
    FeedbackPayload payload{sentiment, comments,
                            Hashing::Base64({reinterpret_cast<const char*>(screenshot.data()), screenshot.size()})};
    Send({.Method = "POST",
          .Path = "/feedback",
          .Login = &session,
          .Body = ToJson(payload),
          .Priority = RequestPriority::Blocking},
         onError, NeedsNoBody(onSuccess));
}

}
