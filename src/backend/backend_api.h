// The base of the backend's modules: builds addresses, sends, and reads replies into records.
#pragma once

#include "backend/backend_manager.h"
#include "engine/answer.h"
#include "engine/json.h"

namespace tidewake {

using RequestFailed = Answer<const BackendRequest&>;

// Ids inside a path. They may come out of links and push messages, so each is one escaped segment of it, never more.
class PathId {
public:
    PathId(std::string_view id);
    PathId(const std::string& id) : PathId(std::string_view(id)) {}
    PathId(const std::vector<std::string>& ids); // joined by commas, without those that cannot exist

    static bool CanExist(std::string_view id) { return !id.empty() && id != "." && id != ".."; }
    const std::string& Text() const { return _text; } // empty when no such thing can exist

private:
    std::string _text;
};

// A module is a small value; copies speak to the same backend.
class BackendAPI {
public:
    explicit BackendAPI(BackendManager& backend) : _backend(backend) {}
    virtual ~BackendAPI() = default;
    virtual std::string_view GetModuleName() const = 0;
    std::string URL(std::string_view endpoint) const;
    void LogFailure(const BackendRequest& br) const;

protected:
    struct Call {
        std::string Method = "GET";
        std::string Path;               // "/friends/{0}"
        std::vector<PathId> Ids;        // for its placeholders
        const Session* Login = nullptr; // sends its authorization
        std::string Body;
        std::vector<int> Expected = {200};
        RequestPriority Priority = RequestPriority::Background;
    };

    // Success is told the reply. It answers false when it cannot read the body, which then counts as a failure.
    using Success = std::function<bool(const BackendRequest&)>;
    void Send(const Call& call, const RequestFailed& onError, Success onSuccess) const;

    // A body that is no JSON object is a failure, not an empty record.
    template<class Record> static bool Read(const BackendRequest& reply, Record& record) {
        JsonDocument document(reply.GetResponse());
        if (!document.Root().IsRecord()) return false;
        detail::JsonReader::Read(document.Root(), record);
        return true;
    }

    // Where a call accepts 404, it means an empty record.
    template<class Record, class Tell> static Success Reads(Tell tell) {
        return [tell](const BackendRequest& reply) {
            Record record;
            if (reply.GetStatusCode() != 404 && !Read(reply, record)) return false;
            tell(std::move(record));
            return true;
        };
    }
    static Success NeedsNoBody(std::function<void()> tell) {
        return [tell](const BackendRequest&) {
            tell();
            return true;
        };
    }

private:
    Weak<BackendManager> _backend;
};

}
