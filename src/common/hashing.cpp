#include "common/hashing.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>
#include <stdexcept>

namespace tidewake {

namespace {

std::string& Key() {
    static std::string key;
    return key;
}

std::string Hmac(const EVP_MD* digest, std::string_view key, std::span<const std::string_view> messages) {
    std::string all;
    for (auto message : messages) all += message;
    unsigned char result[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    HMAC(digest, key.data(), int(key.size()), reinterpret_cast<const unsigned char*>(all.data()), all.size(), result,
         &length);
    return {reinterpret_cast<char*>(result), length};
}

}

void Hashing::SetKey(std::string key) { Key() = std::move(key); }
bool Hashing::HasKey() { return !Key().empty(); }

std::string Hashing::ComputeHash(std::initializer_list<std::string_view> messages) {
    return Base64(HmacSha1(Key(), messages));
}

std::string Hashing::HmacSha1(std::string_view key, std::initializer_list<std::string_view> messages) {
    return Hmac(EVP_sha1(), key, {messages.begin(), messages.size()});
}
std::string Hashing::HmacSha256(std::string_view key, std::string_view message) {
    return Hmac(EVP_sha256(), key, {&message, 1});
}

std::string Hashing::Sha256Hex(std::string_view message) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    EVP_Digest(message.data(), message.size(), digest, &length, EVP_sha256(), nullptr);
    std::string text;
    for (unsigned i = 0; i < length; ++i)
        (text += "0123456789abcdef"[digest[i] >> 4]) += "0123456789abcdef"[digest[i] & 15];
    return text;
}

std::string Hashing::Base64(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4 + 1, 0);
    int length = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                                 reinterpret_cast<const unsigned char*>(bytes.data()), int(bytes.size()));
    text.resize(size_t(length));
    return text;
}

std::optional<std::string> Hashing::FromBase64(std::string_view text) {
    std::string bytes(text.size() / 4 * 3 + 3, 0);
    int length = EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                                 reinterpret_cast<const unsigned char*>(text.data()), int(text.size()));
    if (length < 0) return {};
    if (text.ends_with("=="))
        length -= 2;
    else if (text.ends_with("="))
        length -= 1;
    bytes.resize(size_t(length));
    return bytes;
}

std::string Hashing::RandomBytes(size_t count) {
    std::string bytes(count, 0);
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), int(count)) != 1)
        throw std::runtime_error("No random bytes to be had");
    return bytes;
}

std::string Hashing::RandomText(size_t length) {
    static constexpr std::string_view LETTERS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
    std::string text;
    while (text.size() < length)
        for (char byte : RandomBytes(length))
            if (size_t index = uint8_t(byte) & 63; index < LETTERS.size() && text.size() < length)
                text += LETTERS[index];
    return text;
}

bool Hashing::EqualInConstantTime(std::string_view a, std::string_view b) {
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

}
