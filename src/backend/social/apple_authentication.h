// Sign in with Apple, on devices that offer it.
#pragma once

#include "engine/callback.h"
#include "engine/component.h"

namespace tidewake {

// The device's interface for signing in with Apple. It calls back from within Update().
class IAppleSignIn {
public:
    struct Credential {
        std::string IdentityToken, AuthorizationCode;
    };
    virtual ~IAppleSignIn() = default;
    virtual void SignIn(const std::string& hashedNonce, std::function<void(const Credential&)> success,
                        std::function<void(const std::string&)> fail) = 0;
    virtual void Update() = 0;
};

class AppleAuthentication : public Component {
public:
    AppleAuthentication& Setup(std::unique_ptr<IAppleSignIn> client = nullptr); // null if the device doesn't support it
    bool IsSupported() const { return _appleAuthManager != nullptr; }

    // On success, passes on the identity token, the raw nonce that belongs to it, and the authorization code. If this
    // device doesn't support signing in with Apple, neither function is called.
    void SignInWithApple(Callback<const std::string&, const std::string&, const std::string&> success, Callback<> fail);

    static std::string GenerateRandomString(int length);
    static std::string GenerateSHA256NonceFromRawNonce(const std::string& rawNonce);

protected:
    void OnUpdate() override;

private:
    std::unique_ptr<IAppleSignIn> _appleAuthManager;
};

}
