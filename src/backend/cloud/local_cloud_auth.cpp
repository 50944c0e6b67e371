#include "backend/cloud/local_cloud_auth.h"

#include "backend/cloud/cloud_auth_helper.h"
#include "common/enum_util.h"
#include "engine/device/secure_storage.h"
#include "engine/scene.h"

namespace tidewake {

static const CloudFailure CANCELED{AuthError::Cancelled, ""}, UNREADABLE{AuthError::Failure, "Unreadable response"};

LocalCloudAuth& LocalCloudAuth::Setup(const std::string& serverAddress, const std::string& name) {
    _name = name + "CloudAccount-" + serverAddress;
    _api.emplace(NewChild<BackendManager>(*this).Setup(serverAddress));
    _signedIn = {};
    if (std::string kept = SecureStorage::Get(_name); !kept.empty()) FromJson(kept, _signedIn);
    CloudAuthHelper::SetService(this);
    return *this;
}

void LocalCloudAuth::OnDestroy() { CloudAuthHelper::UnsetService(this); }

void LocalCloudAuth::Keep() {
    if (CurrentUser())
        SecureStorage::Set(_name, ToJson(_signedIn));
    else
        SecureStorage::Delete(_name);
}

void LocalCloudAuth::Ask(const char* path, std::string body, const Session* login,
                         std::function<void(const CloudFailure*, const BackendRequest*)> done) {
    _api->Send({.Method = "POST", .Path = path, .Login = login, .Body = std::move(body), .Expected = {200, 400}},
               {*this,
                [done](const BackendRequest& failed) {
                    CloudFailure failure{failed.IsOfflineStatusCode() ? AuthError::NetworkRequestFailed
                                                                      : AuthError::Failure,
                                         failed.GetErrorMessage()};
                    done(&failure, nullptr);
                }},
               [done](const BackendRequest& reply) {
                   if (reply.GetStatusCode() == 200) {
                       done(nullptr, &reply);
                       return true;
                   }
                   Refusal refusal;
                   if (!API::Read(reply, refusal)) return false;
                   CloudFailure failure{EnumUtil::Parse(refusal.Error, AuthError::Failure, true), refusal.Error};
                   done(&failure, nullptr);
                   return true;
               });
}

void LocalCloudAuth::AskToSignIn(const char* path, std::string body, const Session* login, Done done) {
    if (!login) ++_signIns;
    Ask(path, std::move(body), login,
        [this, done, asked = _signIns, isLink = login != nullptr](const CloudFailure* failure,
                                                                  const BackendRequest* reply) {
            if (failure) return done(failure);
            // The player has signed out or started another sign-in in the meantime, so ignore this reply.
            if (asked != _signIns || (isLink && !CurrentUser())) return done(&CANCELED);
            SignedIn signedIn;
            if (!API::Read(*reply, signedIn) || signedIn.Session.Uid.empty() || signedIn.Session.Token.empty())
                return done(&UNREADABLE);
            if (isLink)
                // Keep the old session, because a server that is restored from a backup may not know the new one.
                signedIn.Session = _signedIn.Session;
            else if (std::exchange(_signedIn.IsUnknown, false))
                _signedIn.Former.push_back(_signedIn);
            static_cast<SignedIn&>(_signedIn) = signedIn;
            Keep();
            done(nullptr);
        });
}

void LocalCloudAuth::SignInAnonymously(Done done) {
    auto begin = [=, this] { AskToSignIn("/guest", "{}", nullptr, done); };
    if (!_signedIn.IsUnknown) return begin();
    ++_signIns;
    // The server may have been restored from a backup since it refused this account. So try the account again before
    // creating a new one.
    FetchToken([=](const CloudFailure* failure, auto&) {
        failure && failure->Code == AuthError::InvalidUserToken ? begin() : done(failure);
    });
}

void LocalCloudAuth::CreateUserWithEmail(const std::string& email, const std::string& password, Done done) {
    AskToSignIn("/create", ToJson(CloudCredential::OfEmail(email, password)), nullptr, std::move(done));
}

void LocalCloudAuth::SignIn(const CloudCredential& credential, Done done) {
    AskToSignIn("/signin", ToJson(credential), nullptr, std::move(done));
}

void LocalCloudAuth::Link(const CloudCredential& credential, Done done) {
    AskToSignIn("/link", ToJson(credential), &_signedIn.Session, std::move(done));
}

void LocalCloudAuth::Reauthenticate(const CloudCredential& credential, Done done) {
    Ask("/reauthenticate", ToJson(credential), &_signedIn.Session,
        [done](const CloudFailure* failure, auto) { done(failure); });
}

void LocalCloudAuth::FetchToken(std::function<void(const CloudFailure*, const std::string& token)> done,
                                size_t others) {
    Ask("/token", "{}", &_signedIn.Session,
        [=, this, asked = _signIns](const CloudFailure* failure, const BackendRequest* reply) {
            if (asked != _signIns) return done(&CANCELED, "");
            IdentityToken token;
            if (reply && !API::Read(*reply, token)) return done(&UNREADABLE, ""); // the player stays signed in
            // The server doesn't know this account if it refuses the session or returns no token. Remember this in
            // IsUnknown, so that a sign-in to another account keeps this one in the list Former.
            bool isUnknown = CurrentUser() && (failure ? failure->Code == AuthError::InvalidUserToken ||
                                                             failure->Code == AuthError::NoSignedInUser
                                                       : token.Token.empty());
            _signedIn.IsUnknown |= isUnknown;
            // A server that was restored from a backup may know one of the accounts in Former instead, so try them in
            // turn.
            if (auto& former = _signedIn.Former; isUnknown && !former.empty()) {
                std::swap<SignedIn>(_signedIn, former.front());
                std::ranges::rotate(former, former.begin() + 1); // the unknown account goes to the end
                ++_signIns;
                if (others) return FetchToken(done, others - 1);
            }
            // Save the account's data from the server. If the reply to an earlier Link was lost, the data stored on
            // this device doesn't contain the new provider yet.
            if (token.Account && CurrentUser()) {
                _signedIn.Account = *token.Account;
                Keep();
            }
            done(failure, token.Token);
        });
}

void LocalCloudAuth::SendPasswordReset(const std::string& email, Done done) {
    Ask("/reset", ToJson(ResetRequest{email}), nullptr, [done](const CloudFailure* failure, auto) { done(failure); });
}

void LocalCloudAuth::GetGameCenterCredential(std::function<void(const CloudFailure*, const CloudCredential&)> done) {
    After(NextFrame(), [done] {
        CloudFailure failure{AuthError::Failure, "This device has no Game Center"};
        done(&failure, {});
    });
}

void LocalCloudAuth::SignOut() {
    if (CurrentUser()) Ask("/signout", "{}", &_signedIn.Session, [](auto, auto) {}); // the result doesn't matter
    _signedIn = {};
    Keep();
}

}
