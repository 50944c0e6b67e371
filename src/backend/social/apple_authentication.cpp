#include "backend/social/apple_authentication.h"

#include "common/hashing.h"
#include "engine/log.h"

namespace tidewake {

AppleAuthentication& AppleAuthentication::Setup(std::unique_ptr<IAppleSignIn> client) {
    _appleAuthManager = std::move(client);
    return *this;
}

void AppleAuthentication::OnUpdate() {
    if (_appleAuthManager) _appleAuthManager->Update();
}

void AppleAuthentication::SignInWithApple(Callback<const std::string&, const std::string&, const std::string&> success,
                                          Callback<> fail) {
    if (!_appleAuthManager) return;
    std::string rawNonce = GenerateRandomString(32);
    _appleAuthManager->SignIn(
        GenerateSHA256NonceFromRawNonce(rawNonce),
        [=](const IAppleSignIn::Credential& credential) {
            success(credential.IdentityToken, rawNonce, credential.AuthorizationCode);
        },
        [=](const std::string& error) {
            LogWarning("Sign in with Apple failed " + error);
            fail();
        });
}

std::string AppleAuthentication::GenerateRandomString(int length) {
    static constexpr std::string_view CHARACTERS =
        "0123456789ABCDEFGHIJKLMNOPQRSTUVXYZabcdefghijklmnopqrstuvwxyz-._"; // W is left out, to get 64 characters
    static_assert(CHARACTERS.size() == 64);
    if (length <= 0) LogError("Expected nonce to have positive length");
    std::string text;
    while (int(text.size()) < length)
        for (uint8_t byte : Hashing::RandomBytes(16))
            if (byte < CHARACTERS.size() && int(text.size()) < length) text += CHARACTERS[byte];
    return text;
}

std::string AppleAuthentication::GenerateSHA256NonceFromRawNonce(const std::string& rawNonce) {
    return Hashing::Sha256Hex(rawNonce);
}

}
