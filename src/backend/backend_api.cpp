#include "backend/backend_api.h"

#include "common/text_format.h"
#include "engine/log.h"
#include "engine/net/url.h"

namespace tidewake {

PathId::PathId(std::string_view id) {
    if (CanExist(id)) _text = PercentEncode(id);
}

PathId::PathId(const std::vector<std::string>& ids) {
    for (const std::string& id : ids)
        if (CanExist(id)) _text += (_text.empty() ? "" : ",") + PercentEncode(id);
}

std::string BackendAPI::URL(std::string_view endpoint) const {
    BackendManager* backend = _backend.Live();
    return BackendManager::BaseURL(backend ? backend->BackendServerAddress() : "", GetModuleName()).append(endpoint);
}

void BackendAPI::LogFailure(const BackendRequest& br) const {
    LogWarning(FormatText("{0} API error: {1} -- {2}", {GetModuleName(), br.GetErrorMessage(), br.ToString()}));
}

void BackendAPI::Send(const Call& call, const RequestFailed& onError, Success onSuccess) const {
    bool canExist = std::none_of(call.Ids.begin(), call.Ids.end(), [](const PathId& id) { return id.Text().empty(); });
    std::vector<TextArg> ids;
    for (const PathId& id : call.Ids) ids.emplace_back(id.Text());
    BackendRequest::Order order{call.Method,
                                canExist ? URL(FormatText(call.Path, ids)) : "",
                                call.Login ? call.Login->AuthHeaders() : HttpHeaders(),
                                call.Body,
                                call.Expected,
                                call.Priority};
    BackendRequest::DoRequest(_backend, std::move(order), [onError, onSuccess](BackendRequest& request) {
        if (!request.IsError()) {
            if (onSuccess(request)) return;
            request.RejectResponse("Unreadable response");
        }
        onError(request);
    });
}

}
