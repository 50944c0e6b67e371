#include "engine/device/secure_storage.h"

#include "engine/log.h"

#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <sys/stat.h>
#include <unistd.h>

namespace tidewake {

namespace {

// A file is a nonce, the encrypted text and a tag that proves both and the name to be untouched.
constexpr size_t KEY_SIZE = 32, NONCE_SIZE = 12, TAG_SIZE = 16;

std::filesystem::path Folder() {
    const char* data = std::getenv("TIDEWAKE_DATA");
    return std::filesystem::path(data ? data : ".") / "secure";
}

std::string Read(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

// Whole or not at all, and never readable by others, not even for a moment.
bool Write(const std::filesystem::path& path, std::string_view bytes, bool replace) {
    std::error_code error;
    std::filesystem::create_directories(path.parent_path(), error);
    std::string draft = path.string() + "." + std::to_string(getpid());
    int file = open(draft.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
    bool done = file >= 0 && write(file, bytes.data(), bytes.size()) == ssize_t(bytes.size()) && fsync(file) == 0;
    if (file >= 0) close(file);
    done = done && (replace ? rename(draft.c_str(), path.c_str()) : link(draft.c_str(), path.c_str())) == 0;
    std::string reason = std::strerror(errno);
    if (!replace || !done) unlink(draft.c_str());
    if (!done && replace) LogError("Cannot keep " + path.string() + ": " + reason);
    return done;
}

std::string Key() {
    std::filesystem::path path = Folder() / "key";
    std::string key = Read(path);
    if (key.size() == KEY_SIZE) return key;
    if (!key.empty()) std::filesystem::remove(path);
    key.resize(KEY_SIZE);
    if (RAND_bytes(reinterpret_cast<uint8_t*>(key.data()), int(KEY_SIZE)) != 1) return "";
    return Write(path, key, false) ? key : Read(path); // another process may have been faster
}

std::filesystem::path PathOf(std::string_view name) { // names may hold anything
    std::string file;
    for (char c : name) {
        ((file += "0123456789abcdef"[uint8_t(c) >> 4]) += "0123456789abcdef"[c & 15]);
    }
    return Folder() / ("_" + file);
}

struct Cipher {
    EVP_CIPHER_CTX* Context = EVP_CIPHER_CTX_new();
    ~Cipher() { EVP_CIPHER_CTX_free(Context); }
};

const uint8_t* Bytes(std::string_view text) { return reinterpret_cast<const uint8_t*>(text.data()); }

}

bool SecureStorage::Set(std::string_view name, std::string_view text) {
    std::string key = Key(), sealed(NONCE_SIZE + text.size() + TAG_SIZE, '\0');
    auto* out = reinterpret_cast<uint8_t*>(sealed.data());
    Cipher cipher;
    int length = 0;
    bool done = key.size() == KEY_SIZE && RAND_bytes(out, int(NONCE_SIZE)) == 1 &&
                EVP_EncryptInit_ex(cipher.Context, EVP_aes_256_gcm(), nullptr, Bytes(key), out) == 1 &&
                EVP_EncryptUpdate(cipher.Context, nullptr, &length, Bytes(name), int(name.size())) == 1 &&
                EVP_EncryptUpdate(cipher.Context, out + NONCE_SIZE, &length, Bytes(text), int(text.size())) == 1 &&
                EVP_EncryptFinal_ex(cipher.Context, out + NONCE_SIZE + text.size(), &length) == 1 &&
                EVP_CIPHER_CTX_ctrl(cipher.Context, EVP_CTRL_GCM_GET_TAG, int(TAG_SIZE), out + NONCE_SIZE + text.size()) == 1;
    if (!done) {
        LogError("Cannot encrypt what is to be kept");
        return false;
    }
    return Write(PathOf(name), sealed, true);
}

std::string SecureStorage::Get(std::string_view name) {
    std::string sealed = Read(PathOf(name));
    if (sealed.empty()) return "";
    std::string key = Key(), text;
    bool done = false;
    if (sealed.size() >= NONCE_SIZE + TAG_SIZE && key.size() == KEY_SIZE) {
        text.resize(sealed.size() - NONCE_SIZE - TAG_SIZE);
        auto* in = reinterpret_cast<uint8_t*>(sealed.data());
        auto* out = reinterpret_cast<uint8_t*>(text.data());
        Cipher cipher;
        int length = 0;
        done = EVP_DecryptInit_ex(cipher.Context, EVP_aes_256_gcm(), nullptr, Bytes(key), in) == 1 &&
               EVP_DecryptUpdate(cipher.Context, nullptr, &length, Bytes(name), int(name.size())) == 1 &&
               EVP_DecryptUpdate(cipher.Context, out, &length, in + NONCE_SIZE, int(text.size())) == 1 &&
               EVP_CIPHER_CTX_ctrl(cipher.Context, EVP_CTRL_GCM_SET_TAG, int(TAG_SIZE), in + NONCE_SIZE + text.size()) == 1 &&
               EVP_DecryptFinal_ex(cipher.Context, out + text.size(), &length) == 1;
    }
    if (done) return text;
    LogWarning("A stored secret cannot be read and counts as none");
    return "";
}

void SecureStorage::Delete(std::string_view name) {
    std::error_code none;
    std::filesystem::remove(PathOf(name), none);
}

}
