// Finds the handler for a REST request, and checks whether the caller may use it.
#pragma once

#include "engine/json.h"
#include "engine/net/server_loop.h"
#include "server/store.h"

namespace tidewake::server {

enum class Access : uint8_t {
    Anybody,
    Player, // logged in
    Owner,  // logged in, and the first id of the path is the player's own
    // For requests of the sign-in service, which players send before they log in to the game. The handler gets the Uid
    // of the caller's sign-in session, or an empty Uid if there is none.
    SignedIn,
};

struct Call {
    std::vector<std::string> Ids; // the parts of the path that match a *
    std::string Uid;              // the calling player; empty for Access::Anybody
    const std::string& Body;
    const std::string& LocalAddress;  // the address at which the client reaches this server
    const std::string& Caller;        // the client's address
    const std::string& Authorization; // the request's Authorization header

    std::vector<std::string> List(size_t id) const; // splits an id such as "a,b,c"; returns at most 200 parts
};

class Router {
public:
    explicit Router(Store& store) : _store(store) {}

    // A * in the path stands for an id, as in "/user/friends/*".
    void Add(const char* method, const char* path, Access access, std::function<ServerAnswer(const Call&)> handle);
    // Like Add, for logged-in players whose request may have a large body.
    void AddLarge(const char* method, const char* path, std::function<ServerAnswer(const Call&)> handle);
    // Like Add, for GET requests that are answered from memory. They wait neither for other requests nor for the disk.
    void AddInMemory(const char* path, std::function<ServerAnswer(const Call&)> handle); // for logged-in players
    ServerAnswer Answer(const ServerRequest& request) const;
    bool IsInMemory(const ServerRequest& request) const;
    std::string AccountOf(const ServerRequest& header) const; // the player whose session this is, or empty
    bool IsLargeAllowed(const ServerRequest& header) const;   // called before the request's body is read

    // Returns the user of a "Basic" authorization, or an empty string if it has no valid session of this kind: "auth"
    // for the sign-in service, "game" for the game's backend.
    std::string UserOf(std::string_view authorization, const char* kind) const;
    std::string NewSession(const std::string& uid, const char* kind) const; // returns the session's token
    void EndSession(std::string_view authorization) const;

private:
    struct Route {
        std::string Method;
        std::vector<std::string> Path;
        enum Access Access;
        std::function<ServerAnswer(const Call&)> Handle;
        bool IsLarge = false; // the request may have a large body
        bool IsInMemory = false;
    };
    ServerAnswer OrFailure(const Route& route, const std::function<ServerAnswer()>& handle) const;

    Store& _store;
    std::vector<Route> _routes; // all added before the first request
};

template<class Record> ServerAnswer Json(Record&& record, int status = 200) { return {status, ToJson(record)}; }
inline ServerAnswer Status(int status, std::string body = "{}") { return {status, std::move(body)}; }

}
