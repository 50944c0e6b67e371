// Base class for the modules of the backend's API. It builds URLs, sends requests and reads replies into records.
#pragma once

#include "backend/backend_manager.h"
#include "engine/callback.h"
#include "engine/json.h"

namespace tidewake {

using RequestFailed = Callback<const BackendRequest&>;

// One or more ids in the path of a URL. They may come from links or push messages, so they are escaped: an id can't add
// further parts to the path.
class PathId {
public:
    PathId(std::string_view id);
    PathId(const std::string& id) : PathId(std::string_view(id)) {}
    PathId(const std::vector<std::string>& ids); // joins the ids with commas and leaves out invalid ones

    static bool CanExist(std::string_view id) { return !id.empty() && id != "." && id != ".."; }
    const std::string& Text() const { return _text; } // empty if the id is invalid

private:
    std::string _text;
};

// Base class of the API modules, such as UserAPI. They are cheap to copy, and all copies use the same BackendManager.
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
        std::string Path;               // such as "/friends/{0}"
        std::vector<PathId> Ids;        // for the placeholders in the path
        const Session* Login = nullptr; // if set, the request is authorized with this login
        std::string Body;
        std::vector<int> Expected = {200};
        RequestPriority Priority = RequestPriority::Background;
    };

    // A function that gets the reply if its status is expected. It returns false if it can't read the body: the request
    // then counts as failed.
    using Success = std::function<bool(const BackendRequest&)>;
    void Send(const Call& call, const RequestFailed& onError, Success onSuccess) const;

    // Returns false if the body isn't a JSON object.
    template<class Record> static bool Read(const BackendRequest& reply, Record& record) {
        JsonDocument document(reply.GetResponse());
        if (!document.Root().IsRecord()) return false;
        detail::JsonReader::Read(document.Root(), record);
        return true;
    }

    // Returns a function that reads the reply's body into a record and then calls tell with it. If the call expects
    // status 404, a reply with that status counts as an empty record.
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
