// A token that lets a player into one room. The backend issues it, the client passes it on, and the game server checks
// it.
#pragma once

#include "engine/json.h"

namespace tidewake {

struct TokenServerResponse {
    std::string RoomID;
    uint64_t ClientID = 0; // the client's id in the room
    std::string UID;
    std::string Realm;
    std::string Hostname;
    std::string URL; // of the game server

    void Fields(auto& field) {
        field("RoomID", RoomID);
        field("ClientID", ClientID);
        field("UID", UID);
        field("Realm", Realm);
        field("Hostname", Hostname);
        field("URL", URL);
    }
    std::string ToString() const { return ToJson(*this); }
};

struct SecureTokenServerResponse {
    // A TokenServerResponse as JSON. The client must pass it on unchanged, because the game server checks it against
    // Hash.
    std::string Data;
    std::string Hash;

    void Fields(auto& field) {
        field("Data", Data);
        field("Hash", Hash);
    }
    // Returns empty fields if the data can't be read.
    TokenServerResponse Parse() const {
        TokenServerResponse token;
        FromJson(Data, token);
        return token;
    }
    std::string ToString() const { return ToJson(*this); }
};

}
