// Calls VraskAPI for the player who is logged in.
#pragma once

#include "backend/backend_sink.h"
#include "backend/vrask_api.h"

namespace tidewake {

class VraskManager : public Component {
public:
    VraskManager& Setup(IBackendSink& backend, VraskAPI vraskAPI, std::shared_ptr<const Session> session);

    void GetActiveGameStages(Answer<const std::vector<GameStage>&> onSuccess, Answer<> onFailure);
    void GetGameStageScores(Answer<const std::vector<GameStageScore>&> onSuccess, Answer<> onFailure);
    void Invite(const std::string& uid, Answer<> onSuccess, Answer<> onFailure = {});
    void ReportUser(const std::string& uid, ReportUserReason reason, Answer<> onSuccess, Answer<> onFailure);
    void SendFeedback(const std::string& sentiment, const std::string& comments, std::span<const uint8_t> screenshot,
                      Answer<> onSuccess, Answer<int64_t> onFailure); // onFailure gets the HTTP status

private:
    std::string CurrentUid() const;
    RequestFailed Report(Answer<> onFailure); // reports the failure to the sink, then to the caller

    IBackendSink* _backend = nullptr;
    std::optional<VraskAPI> _vraskAPI;
    std::shared_ptr<const Session> _session;
};

}
