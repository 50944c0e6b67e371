// Finds the handler of a REST request, and checks who asks.
#pragma once

#include "engine/json.h"
#include "engine/net/server_loop.h"
#include "server/store.h"

namespace tidewake::server {

enum class Access : uint8_t {
    Anybody,
    Player,   // logged in
    Owner,    // logged in, and the first id of the path is the player's own
    SignedIn, // at the sign-in service; whoever is not has no Uid
};

struct Call {
    std::vector<std::string> Ids; // what stands in the path's places
    std::string Uid;              // who asks; empty for anybody
    const std::string& Body;
    const std::string& LocalAddress;  // on which the request came in
    const std::string& Caller;        // the address from which it came
    const std::string& Authorization; // what came with it

    std::vector<std::string> List(size_t id) const; // "a,b,c", at most 200
};

class Router {
public:
    explicit Router(Store& store) : _store(store) {}

    // A * in the path is an id: "/user/friends/*"
    void Add(const char* method, const char* path, Access access, std::function<ServerAnswer(const Call&)> handle);
    void AddLarge(const char* method, const char* path, std::function<ServerAnswer(const Call&)> handle); // for players
    // A question that is answered from memory. It waits neither for other requests nor for the disk.
    void AddQuestion(const char* path, std::function<ServerAnswer(const Call&)> handle); // for players
    ServerAnswer Answer(const ServerRequest& request) const;
    bool IsQuestion(const ServerRequest& request) const;
    std::string AccountOf(const ServerRequest& header) const; // whose login it is, of whichever kind; empty: nobody's
    bool IsLargeAllowed(const ServerRequest& header) const;   // before anything of the body is read

    // The user of a "Basic" authorization, if its session is good. Sessions of the sign-in service and of the game's
    // backend are two kinds.
    std::string UserOf(std::string_view authorization, const char* kind) const;
    std::string NewSession(const std::string& uid, const char* kind) const; // the token
    void EndSession(std::string_view authorization) const;

private:
    struct Route {
        std::string Method;
        std::vector<std::string> Path;
        enum Access Access;
        std::function<ServerAnswer(const Call&)> Handle;
        bool IsLarge = false; // its body may be
        bool IsQuestion = false;
    };
    ServerAnswer OrFailure(const Route& route, const std::function<ServerAnswer()>& handle) const;

    Store& _store;
    std::vector<Route> _routes; // all added before the first request
};

template<class Record> ServerAnswer Json(Record&& record, int status = 200) { return {status, ToJson(record)}; }
inline ServerAnswer Status(int status, std::string body = "{}") { return {status, std::move(body)}; }

}
