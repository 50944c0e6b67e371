#include "backend/vrask_manager.h"

namespace tidewake {

VraskManager& VraskManager::Setup(IBackendSink& backend, VraskAPI vraskAPI, std::shared_ptr<const Session> session) {
    _backend = &backend;
    _vraskAPI.emplace(std::move(vraskAPI));
    _session = std::move(session);
    return *this;
}

std::string VraskManager::CurrentUid() const {
    return _backend->IsCurrentUserValid() ? _backend->CurrentUser()->Uid : "";
}

RequestFailed VraskManager::Report(Callback<> onFailure) {
    return {*this, [this, onFailure](const BackendRequest& br) {
                _backend->Error(*_vraskAPI, br);
                onFailure();
            }};
}

void VraskManager::GetActiveGameStages(Callback<const std::vector<GameStage>&> onSuccess, Callback<> onFailure) {
    _vraskAPI->GetActiveGameStages(
        CurrentUid(), {*this, [onSuccess](const GameStageResponse& found) { onSuccess(found.GameStages); }},
        Report(onFailure));
}

void VraskManager::GetGameStageScores(Callback<const std::vector<GameStageScore>&> onSuccess, Callback<> onFailure) {
    _vraskAPI->GetGameStageScores(
        CurrentUid(), {*this, [onSuccess](const GameStageScoreResponse& found) { onSuccess(found.Scores); }},
        Report(onFailure));
}

void VraskManager::Invite(const std::string& uid, Callback<> onSuccess, Callback<> onFailure) {
    _vraskAPI->Invite(uid, *_session, onSuccess, {*this, [onFailure](const BackendRequest&) { onFailure(); }});
}

void VraskManager::ReportUser(const std::string& uid, ReportUserReason reason, Callback<> onSuccess,
                              Callback<> onFailure) {
    _vraskAPI->ReportUser(uid, reason, *_session, onSuccess,
                          {*this, [onFailure](const BackendRequest&) { onFailure(); }});
}

void VraskManager::SendFeedback(const std::string& sentiment, const std::string& comments,
                                std::span<const uint8_t> screenshot, Callback<> onSuccess,
                                Callback<int64_t> onFailure) {
    _vraskAPI->Feedback(*_session, sentiment, comments, screenshot, onSuccess,
                        {*this, [onFailure](const BackendRequest& br) { onFailure(br.GetStatusCode()); }});
}

}
