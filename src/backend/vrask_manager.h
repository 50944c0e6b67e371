// Calls VraskAPI (stages, invitations, reports, feedback) for the player who is logged in.
#pragma once

#include "backend/backend_sink.h"
#include "backend/vrask_api.h"

namespace tidewake {

class VraskManager : public Component {
public:
    VraskManager& Setup(IBackendSink& backend, VraskAPI vraskAPI, std::shared_ptr<const Session> session);

    void GetActiveGameStages(Callback<const std::vector<GameStage>&> onSuccess, Callback<> onFailure);
    void GetGameStageScores(Callback<const std::vector<GameStageScore>&> onSuccess, Callback<> onFailure);
    void Invite(const std::string& uid, Callback<> onSuccess, Callback<> onFailure = {});
    void ReportUser(const std::string& uid, ReportUserReason reason, Callback<> onSuccess, Callback<> onFailure);
    void SendFeedback(const std::string& sentiment, const std::string& comments, std::span<const uint8_t> screenshot,
                      Callback<> onSuccess, Callback<int64_t> onFailure); // onFailure gets the HTTP status

private:
    std::string CurrentUid() const;
    // Returns a callback that reports a failure to the sink, then to the caller.
    RequestFailed Report(Callback<> onFailure);

    IBackendSink* _backend = nullptr;
    std::optional<VraskAPI> _vraskAPI;
    std::shared_ptr<const Session> _session;
};

}
