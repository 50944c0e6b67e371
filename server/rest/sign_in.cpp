// Stands in for a cloud sign-in service: guests, e-mail and platform accounts.

#include "backend/backend_manager.h"
#include "backend/cloud/cloud_auth_service.h"
#include "backend/cloud/local_cloud_auth.h"
#include "common/enum_util.h"
#include "common/hashing.h"
#include "common/localization.h"
#include "engine/device/files.h"
#include "engine/log.h"
#include "engine/net/rate_limiter.h"
#include "engine/net/url.h"
#include "server/rest/attempt_limiter.h"
#include "server/rest/routes.h"

#include <openssl/evp.h>
#include <set>

namespace tidewake::server {

namespace {

constexpr int ROUNDS = 100'000;            // of password hashing
constexpr int64_t TOKEN_SECONDS = 10 * 60; // how long an identity token is valid
constexpr int64_t DAY = 86400;
// How long a password link is valid. The server's operator sends the mails by hand, perhaps only once a week.
constexpr int64_t RESET_SECONDS = 14 * DAY;
constexpr int SHORTEST_PASSWORD = 6;

int64_t Now() { return DateTime::UtcNow().UnixSeconds(); }

ServerAnswer Refuse(AuthError error) { return Json(LocalCloudAuth::Refusal{std::string(EnumUtil::Name(error))}, 400); }

std::string HashPassword(std::string_view password, std::string_view salt) {
    unsigned char key[32];
    PKCS5_PBKDF2_HMAC(password.data(), int(password.size()), reinterpret_cast<const unsigned char*>(salt.data()),
                      int(salt.size()), ROUNDS, EVP_sha256(), sizeof key, key);
    return Hashing::Base64({reinterpret_cast<char*>(key), sizeof key});
}

// Returns the signature of an identity token. It depends on the password's salt, so that a new password makes old
// tokens invalid.
std::string ProofOf(Store& store, const std::string& uid, std::string text) {
    for (const Row& row : store.Select("SELECT salt FROM providers WHERE uid = ? AND provider = 'password'", {uid}))
        text += row.Text(0);
    return Hashing::Base64(Hashing::HmacSha256(store.Secret("identity"), text));
}

std::string Normalized(std::string_view email) { return StringUtil::Trim(ToLower(email)); }

bool IsEmail(std::string_view email) {
    size_t at = email.find('@');
    return email.size() <= 254 && at != email.npos && at > 0 && email.find('@', at + 1) == email.npos &&
           email.find('.', at) != email.npos && !email.ends_with('.') &&
           std::none_of(email.begin(), email.end(),
                        [](char c) { return uint8_t(c) <= ' ' || c == ',' || c == '<' || c == '>'; });
}

class SignIn {
public:
    SignIn(Router& router, Backend& backend) : _router(router), _backend(backend), _store(backend.Data) {}

    ServerAnswer Guest(const Call& call) {
        auto fresh = NewAccount(call.Caller);
        return fresh ? SignedIn(*fresh) : Refuse(AuthError::TooManyRequests);
    }

    ServerAnswer Create(const Call& call) {
        CloudCredential credential;
        FromJson(call.Body, credential);
        return AddPassword(call, "", credential);
    }

    ServerAnswer Enter(const Call& call) {
        CloudCredential credential;
        FromJson(call.Body, credential);
        return Check(call, credential, [=, this, caller = call.Caller](AuthError error, const std::string& uid) {
            if (error == AuthError::UserNotFound && credential.Provider != AuthProvider::PASSWORD)
                return _store.InTransaction([&] { // first sign-in: make an account
                    auto fresh = NewAccount(caller);
                    if (!fresh) return Refuse(AuthError::TooManyRequests);
                    AddPlatform(*fresh, credential);
                    return SignedIn(*fresh);
                });
            return error == AuthError::None ? SignedIn(uid) : Refuse(error);
        });
    }

    ServerAnswer Link(const Call& call, const std::string& uid, const CloudCredential& credential) {
        if (auto linked = FindLink(uid, credential)) return *linked;
        if (credential.Provider == AuthProvider::PASSWORD) return AddPassword(call, uid, credential);
        return Check(call, credential, [=, this](AuthError error, const std::string&) {
            if (error == AuthError::None) return Refuse(AuthError::CredentialAlreadyInUse);
            if (error != AuthError::UserNotFound) return Refuse(error);
            AddPlatform(uid, credential);
            return SignedIn(uid);
        });
    }

    ServerAnswer Reauthenticate(const Call& call, const std::string& uid, const CloudCredential& credential) {
        return Check(call, credential, [uid](AuthError error, const std::string& owner) {
            if (error != AuthError::None) return Refuse(error);
            return owner == uid ? Status(200) : Refuse(AuthError::InvalidCredential);
        });
    }

    ServerAnswer SignOut(const Call& call, const std::string&, const CloudCredential&) {
        _router.EndSession(call.Authorization);
        return Status(200);
    }

    ServerAnswer Token(const Call&, const std::string& uid, const CloudCredential&) {
        std::string text = uid + "." + std::to_string(Now() + TOKEN_SECONDS);
        return Json(LocalCloudAuth::IdentityToken{text + "." + ProofOf(_store, uid, text), AccountOf(uid)});
    }

    // Saves a mail with a link for choosing a new password. The server's operator has to send it by hand.
    ServerAnswer Reset(const Call& call) {
        LocalCloudAuth::ResetRequest request;
        FromJson(call.Body, request);
        std::string email = Normalized(request.Email);
        if (!IsEmail(email)) return Refuse(AuthError::InvalidEmail);
        if (FindProvider(AuthProvider::PASSWORD, email).empty()) return Refuse(AuthError::UserNotFound);
        DeleteMails(_store.Select("DELETE FROM resets WHERE expires < ? RETURNING code", {Now()}));
        // All links stay valid until the password has been changed, so that a stranger who asks for more mails cannot
        // disable the player's link. At the limit, the request still succeeds, because the player already has mails on
        // the way.
        constexpr size_t MOST = 3; // maximum number of mails per account and day
        // A new link expires at this time. Links that expire later were created while the clock was wrong.
        int64_t latest = Now() + RESET_SECONDS;
        auto underWay = _store.Select("SELECT 1 FROM resets WHERE email = ? AND expires BETWEEN ? AND ?",
                                      {email, latest - DAY, latest});
        if (underWay.size() >= MOST) return Status(200);
        if (!_askers.Take(call.Caller)) return Refuse(AuthError::TooManyRequests);
        std::string code = Hashing::RandomText(32), digest = Hashing::Sha256Hex(code);
        DateTime end = DateTime::UtcNow().AddSeconds(RESET_SECONDS);
        std::string page = BackendManager::BaseURL(call.LocalAddress, "auth") + "/password/" + code;
        std::string inTime = " before " + TimeUtil::Format(end).substr(0, 10), reason;
        if (!Files::Write(MailOf(digest),
                          "To: " + email +
                              "\nSubject: Choose a new Tidewake password\n\n"
                              "Somebody asked for a new password for your Tidewake account. If that was not you, "
                              "ignore this email.\n\nOpen this link" +
                              inTime + " to choose one:\n" + page + "\n",
                          &reason)) {
            LogError("Cannot save an email: " + reason);
            return Refuse(AuthError::Failure);
        }
        _store.Change("INSERT INTO resets (code, email, expires) VALUES (?, ?, ?)", {digest, email, end.UnixSeconds()});
        LogInformation("An email needs to be sent" + inTime + ": " + MailOf(digest));
        return Status(200);
    }

    // Returns a page for choosing a new password. It allows 64 characters, like the password field in the game.
    ServerAnswer PasswordPage(const Call& call) {
        if (EmailOf(Hashing::Sha256Hex(call.Ids[0])).empty()) return UsedLink();
        return {200,
                FormatText("<!doctype html><title>Tidewake</title><meta name=viewport content=width=device-width>"
                           "<form method=post><p>New password: <input name=password type=password "
                           "minlength={0} maxlength=64><button>Save</button></form>",
                           {SHORTEST_PASSWORD}),
                "text/html; charset=utf-8"};
    }

    ServerAnswer NewPassword(const Call& call) {
        std::string password;
        if (call.Body.starts_with("password=")) { // from a web form, where + stands for a space
            password = call.Body.substr(9);
            std::ranges::replace(password, '+', ' ');
            password = PercentDecode(password);
        }
        std::string code = Hashing::Sha256Hex(call.Ids[0]), email = EmailOf(code);
        if (email.empty()) return UsedLink();
        if (Utf16Length(password) < SHORTEST_PASSWORD)
            return {400, FormatText("Please use at least {0} characters.", {SHORTEST_PASSWORD}), "text/plain"};
        std::string salt = Hashing::RandomText(16);
        auto save = [=, this, caller = call.Caller](const std::string& hash) -> ServerAnswer {
            return _store.InTransaction([&]() -> ServerAnswer {
                auto ended = _store.Select("DELETE FROM resets WHERE email = "
                                           "(SELECT email FROM resets WHERE code = ?) RETURNING code",
                                           {code});
                if (ended.empty()) return Status(404);
                DeleteMails(ended);
                _store.Change("UPDATE providers SET salt = ?, password = ? WHERE provider = 'password' AND key = ?",
                              {salt, hash, email});
                for (const Row& owner : FindProvider(AuthProvider::PASSWORD, email)) {
                    const std::string& uid = owner.Text(0);
                    Remember(uid, caller);
                    // Sign out everybody who used the old password, even if they are in a room or about to join one.
                    _store.Change("DELETE FROM sessions WHERE uid = ?", {uid});
                    _store.Change("DELETE FROM admissions WHERE uid = ?", {uid});
                    _backend.Rooms.Kick(uid, DisconnectReason::None);
                }
                return {200, "Your new password is saved. You can now sign in to the game with it.", "text/plain"};
            });
        };
        return Hashed(call, password, salt, save);
    }

private:
    // Returns the e-mail address for which a password link was created, given the digest of the link's code. Empty if
    // the link was used or has expired.
    std::string EmailOf(const std::string& digest) {
        auto rows = _store.Select("SELECT email FROM resets WHERE code = ? AND expires >= ?", {digest, Now()});
        return rows.empty() ? "" : rows[0].Text(0);
    }
    static ServerAnswer UsedLink() {
        return {404, "This link no longer works. Ask for a new one in the game.", "text/plain"};
    }
    // Returns the path of the mail with a password link, given the digest of the link's code.
    std::string MailOf(const std::string& digest) {
        return _backend.Folder + "/outbox/" + digest.substr(0, 16) + ".txt";
    }
    void DeleteMails(const std::vector<Row>& digests) {
        for (const Row& row : digests) Files::Delete(MailOf(row.Text(0)));
    }

    std::optional<std::string> NewAccount(const std::string& caller) { // empty if this address has made too many
        if (!RateLimiter::IsThisMachine(caller) && !_newcomers.Take(caller) && !_latecomers.Take(caller)) return {};
        return server::NewAccount(_store);
    }

    static std::string KeyOf(const CloudCredential& credential) {
        return credential.Provider == AuthProvider::PASSWORD ? Normalized(credential.Email)
                                                             : Hashing::Sha256Hex(credential.AuthCode);
    }

    // Returns empty if the account has no sign-in of this kind yet. Otherwise returns the reply to send: an error, or
    // success if the credential is the same, because clients repeat a request whose reply was lost.
    std::optional<ServerAnswer> FindLink(const std::string& uid, const CloudCredential& credential) {
        auto linked =
            _store.Select("SELECT key FROM providers WHERE uid = ? AND provider = ?", {uid, credential.Provider});
        if (linked.empty()) return {};
        return linked[0].Text(0) == KeyOf(credential) ? SignedIn(uid) : Refuse(AuthError::ProviderAlreadyLinked);
    }

    std::vector<Row> FindProvider(const char* provider, const std::string& key) {
        return _store.Select("SELECT uid, salt, password FROM providers WHERE provider = ? AND key = ?",
                             {provider, key});
    }

    std::optional<AuthError> CheckNewPassword(const std::string& email, const std::string& password) {
        if (!IsEmail(email)) return AuthError::InvalidEmail;
        if (Utf16Length(password) < SHORTEST_PASSWORD) return AuthError::WeakPassword;
        if (!FindProvider(AuthProvider::PASSWORD, email).empty()) return AuthError::EmailAlreadyInUse;
        return {};
    }

    // Hashing is slow on purpose. So it runs on another thread, where it doesn't delay the rooms. The number of waiting
    // requests is limited, so that one caller cannot keep all the others waiting.
    ServerAnswer Hashed(const Call& call, const std::string& password, const std::string& salt,
                        std::function<ServerAnswer(const std::string& hash)> then) {
        constexpr size_t MOST = 30, SHARE = 20;    // maximum waiting requests: in total, and per address
        size_t own = _waiting->count(call.Caller); // each address may always have one waiting
        if ((own && _waiting->size() >= MOST) || own >= SHARE) return Refuse(AuthError::TooManyRequests);
        std::shared_ptr<void> place(
            nullptr, [waiting = _waiting, at = _waiting->insert(call.Caller)](void*) { waiting->erase(at); });
        auto hash = std::make_shared<std::string>();
        ServerAnswer answer;
        answer.Work = [=] { *hash = HashPassword(password, salt); };
        answer.Then = [place, hash, then] { return then(*hash); };
        return answer;
    }

    // Adds a password to this account or, if the uid is empty, to a new one.
    ServerAnswer AddPassword(const Call& call, const std::string& uid, const CloudCredential& credential) {
        std::string email = Normalized(credential.Email), salt = Hashing::RandomText(16);
        if (auto error = CheckNewPassword(email, credential.Password)) return Refuse(*error);
        return Hashed(call, credential.Password, salt, [=, this, caller = call.Caller](const std::string& hash) {
            return _store.InTransaction([&] {
                if (auto linked = FindLink(uid, credential)) return *linked; // another request has just linked it
                if (!FindProvider(AuthProvider::PASSWORD, email).empty()) return Refuse(AuthError::EmailAlreadyInUse);
                std::optional<std::string> owner = uid.empty() ? NewAccount(caller) : uid;
                if (!owner) return Refuse(AuthError::TooManyRequests);
                _store.Change(
                    "INSERT INTO providers (provider, key, uid, salt, password) VALUES ('password', ?, ?, ?, ?)",
                    {email, *owner, salt, hash});
                Remember(*owner, caller);
                return SignedIn(*owner);
            });
        });
    }

    void Remember(const std::string& uid, const std::string& caller) {
        _store.Change("INSERT OR IGNORE INTO known_addresses (uid, address) VALUES (?, ?)", {uid, caller});
    }

    void AddPlatform(const std::string& uid, const CloudCredential& credential) {
        _store.Change("INSERT INTO providers (provider, key, uid) VALUES (?, ?, ?)",
                      {credential.Provider, KeyOf(credential), uid});
    }

    // Checks a credential, and calls "then" with its owner or an error.
    ServerAnswer Check(const Call& call, const CloudCredential& credential,
                       std::function<ServerAnswer(AuthError, const std::string& uid)> then) {
        const AuthProvider* provider = AuthProvider::Find(credential.Provider);
        if (!provider || !provider->IsOffered()) return then(AuthError::InvalidCredential, "");
        if (!provider->IsEmail()) {
            if (credential.AuthCode.size() < 16) return then(AuthError::InvalidCredential, "");
            auto rows = FindProvider(provider->Id, Hashing::Sha256Hex(credential.AuthCode));
            return rows.empty() ? then(AuthError::UserNotFound, "") : then(AuthError::None, rows[0].Text(0));
        }
        std::string email = Normalized(credential.Email);
        if (!IsEmail(email)) return then(AuthError::InvalidEmail, "");
        auto rows = FindProvider(AuthProvider::PASSWORD, email);
        if (rows.empty()) return then(AuthError::UserNotFound, "");
        // Strangers who guess a password share one limit. Addresses from which the owner has signed in have limits of
        // their own, so that strangers cannot lock the owner out.
        auto known = _store.Select("SELECT 1 FROM known_addresses WHERE uid = ? AND address = ?",
                                   {rows[0].Text(0), call.Caller});
        std::string who = known.empty() ? email : email + " " + call.Caller;
        auto compare = [=, this, caller = call.Caller](const std::string& hash) {
            Row account = FindProvider(AuthProvider::PASSWORD, email).at(0); // there may be a new password by now
            if (!Hashing::EqualInConstantTime(hash, account.Text(2))) return then(AuthError::WrongPassword, "");
            _tries.Renew(who);
            Remember(account.Text(0), caller);
            return then(AuthError::None, account.Text(0));
        };
        ServerAnswer answer = Hashed(call, credential.Password, rows[0].Text(1), compare);
        // Count the attempt before the password has been checked. Otherwise, a hundred attempts at once would all be
        // allowed.
        return answer.Work && !_tries.Take(who) ? then(AuthError::TooManyRequests, "") : answer;
    }

    ServerAnswer SignedIn(const std::string& uid) {
        LocalCloudAuth::SignedIn signedIn;
        signedIn.Session = {uid, _router.NewSession(uid, "auth")};
        signedIn.Account = AccountOf(uid);
        return Json(signedIn);
    }

    CloudAccount AccountOf(const std::string& uid) {
        CloudAccount account;
        for (const Row& row : _store.Select("SELECT provider FROM providers WHERE uid = ?", {uid}))
            account.ProviderIds.push_back(row.Text(0));
        account.IsAnonymous = account.ProviderIds.empty();
        for (const Row& row : _store.Select("SELECT display_name FROM accounts WHERE uid = ?", {uid}))
            account.DisplayName = row.Text(0); // no row if the guest was deleted while the password was hashed
        return account;
    }

    Router& _router;
    Backend& _backend;
    Store& _store;
    // The addresses of callers whose passwords are waiting to be hashed. A shared pointer, because requests may still
    // be waiting when this object is destroyed.
    std::shared_ptr<std::multiset<std::string>> _waiting = std::make_shared<std::multiset<std::string>>();
    AttemptLimiter _tries{10, 300}; // maximum guesses of a password in five minutes, see Check
    // Password mails that callers at one IP address can request per day. The operator has to send them by hand.
    AttemptLimiter _askers{30, DAY};
    AttemptLimiter _newcomers{1000, DAY}; // maximum new accounts per address and day; a school may share an address
    // Beyond that, each address can still make an account every five minutes. Otherwise, one pupil could lock all new
    // players at the school out for the rest of the day.
    AttemptLimiter _latecomers{1, 300};
};

}

void AddSignIn(Router& router, Backend& backend) {
    auto signIn = std::make_shared<SignIn>(router, backend);
    auto add = [&](const char* path, ServerAnswer (SignIn::*handle)(const Call&)) {
        router.Add("POST", path, Access::Anybody,
                   [signIn, handle](const Call& call) { return (signIn.get()->*handle)(call); });
    };
    add("/auth/guest", &SignIn::Guest);
    add("/auth/create", &SignIn::Create);
    add("/auth/signin", &SignIn::Enter);
    add("/auth/reset", &SignIn::Reset);
    add("/auth/password/*", &SignIn::NewPassword);
    router.Add("GET", "/auth/password/*", Access::Anybody,
               [signIn](const Call& call) { return signIn->PasswordPage(call); });

    // The following requests need a session of the sign-in service.
    auto addOwn = [&](const char* path,
                      ServerAnswer (SignIn::*handle)(const Call&, const std::string&, const CloudCredential&)) {
        router.Add("POST", path, Access::SignedIn, [signIn, handle](const Call& call) {
            CloudCredential credential;
            FromJson(call.Body, credential);
            return call.Uid.empty() ? Refuse(AuthError::InvalidUserToken)
                                    : (signIn.get()->*handle)(call, call.Uid, credential);
        });
    };
    addOwn("/auth/link", &SignIn::Link);
    addOwn("/auth/reauthenticate", &SignIn::Reauthenticate);
    addOwn("/auth/token", &SignIn::Token);
    addOwn("/auth/signout", &SignIn::SignOut);
}

std::string NewAccount(Store& store) {
    static constexpr std::string_view LETTERS = "abcdefghijkmnpqrstuvwxyz23456789"; // without those that look alike
    while (true) {
        std::string uid;
        for (char byte : Hashing::RandomBytes(8)) uid += LETTERS[uint8_t(byte) % LETTERS.size()];
        if (store.Change("INSERT OR IGNORE INTO accounts (uid) VALUES (?)", {uid})) return uid;
    }
}

std::string CheckIdentityToken(Store& store, std::string_view token) {
    size_t end = token.rfind('.'), middle = token.rfind('.', end - 1);
    if (end == token.npos || end == 0 || middle == token.npos) return "";
    std::string text(token.substr(0, end)), uid = text.substr(0, middle);
    if (!Hashing::EqualInConstantTime(ProofOf(store, uid, text), token.substr(end + 1))) return "";
    return std::strtoll(text.c_str() + middle + 1, nullptr, 10) >= Now() ? uid : "";
}

int64_t ForgetGuests(Store& store, int64_t seen) {
    // Maximum number of accounts to check per call. Checking them takes some hundredths of a second.
    constexpr int AT_ONCE = 1000;
    int64_t yesterday = DateTime::UtcNow().AddSeconds(-86400).Ticks;
    return store.InTransaction([&] {
        int64_t last = store
                           .Select("SELECT MAX(rowid) FROM "
                                   "(SELECT rowid FROM accounts WHERE rowid > ? ORDER BY rowid LIMIT ?)",
                                   {seen, AT_ONCE})[0]
                           .Number(0);
        for (const Row& guest :
             store.Select("DELETE FROM accounts AS guest WHERE rowid > ? AND rowid <= ? AND "
                          "NOT EXISTS (SELECT 1 FROM players WHERE uid = guest.uid) AND "
                          "NOT EXISTS (SELECT 1 FROM providers WHERE uid = guest.uid) AND "
                          "NOT EXISTS (SELECT 1 FROM friends WHERE uid = guest.uid) AND "
                          "NOT EXISTS (SELECT 1 FROM sessions WHERE uid = guest.uid AND made > ?) RETURNING uid",
                          {seen, last, yesterday})) {
            store.Change("DELETE FROM users WHERE uid = ?", {guest.Text(0)});
            store.Change("DELETE FROM sessions WHERE uid = ?", {guest.Text(0)});
        }
        return last;
    });
}

}
