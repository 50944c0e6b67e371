// Sign in with Apple, where the device offers it.
#pragma once

#include "engine/answer.h"
#include "engine/component.h"

namespace tidewake {

// The device's own client. It gives its answers inside Update.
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
    AppleAuthentication& Setup(std::unique_ptr<IAppleSignIn> client = nullptr); // none: not supported
    bool IsSupported() const { return _appleAuthManager != nullptr; }

    // Success tells the identity token, the raw nonce that it answers to, and the authorization code. Where it is not
    // supported, nobody is told anything.
    void SignInWithApple(Answer<const std::string&, const std::string&, const std::string&> success, Answer<> fail);

    static std::string GenerateRandomString(int length);
    static std::string GenerateSHA256NonceFromRawNonce(const std::string& rawNonce);

protected:
    void OnUpdate() override;

private:
    std::unique_ptr<IAppleSignIn> _appleAuthManager;
};

}
