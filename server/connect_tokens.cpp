#include "server/connect_tokens.h"

#include "common/date_time.h"
#include "common/hashing.h"

namespace tidewake::server {

static constexpr int64_t GOOD_FOR = 60; // seconds for which a token is valid

static std::string HashOf(Store& store, std::string_view data) {
    return Hashing::Base64(Hashing::HmacSha256(store.Secret("connect"), data));
}

SecureTokenServerResponse IssueToken(Store& store, TokenServerResponse token, const std::string& stage) {
    int64_t now = DateTime::UtcNow().UnixSeconds();
    store.Change("DELETE FROM admissions WHERE uid = ? OR expires < ?", {token.UID, now - GOOD_FOR});
    do {
        std::string bytes = Hashing::RandomBytes(8);
        std::memcpy(&token.ClientID, bytes.data(), 8);
        token.ClientID >>= 1; // the database stores signed numbers
    } while (!token.ClientID || !store.Change("INSERT OR IGNORE INTO admissions (client_id, uid, room, stage, expires) "
                                              "VALUES (?, ?, ?, ?, ?)",
                                              {token.ClientID, token.UID, token.RoomID, stage, now + GOOD_FOR}));
    std::string data = token.ToString();
    return {data, HashOf(store, data)};
}

Admission UseToken(Store& store, std::string_view text) {
    SecureTokenServerResponse secure;
    if (!FromJson(text, secure) || !Hashing::EqualInConstantTime(HashOf(store, secure.Data), secure.Hash))
        return {.Refused = DisconnectReason::InvalidToken};
    TokenServerResponse token = secure.Parse();
    return store.InTransaction([&]() -> Admission {
        auto rows =
            store.Select("SELECT uid, room, stage, expires FROM admissions WHERE client_id = ?", {token.ClientID});
        // The token may have been used before, or replaced by a later one.
        if (rows.empty()) return {.Refused = DisconnectReason::InvalidToken};
        store.Change("DELETE FROM admissions WHERE client_id = ?", {token.ClientID});
        if (rows[0].Number(3) < DateTime::UtcNow().UnixSeconds()) return {.Refused = DisconnectReason::TokenExpired};
        return {rows[0].Text(0), rows[0].Text(1), rows[0].Text(2), token.ClientID};
    });
}

std::map<std::string, int> PromisedPlaces(Store& store, const std::string& stage, const std::string& exceptUid) {
    std::map<std::string, int> places;
    for (const Row& row :
         store.Select("SELECT room, COUNT(*) FROM admissions WHERE stage = ? AND uid <> ? AND expires >= ? "
                      "GROUP BY room",
                      {stage, exceptUid, DateTime::UtcNow().UnixSeconds()}))
        places[row.Text(0)] = int(row.Number(1));
    return places;
}

}
