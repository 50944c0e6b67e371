#include "engine/device/secure_storage.h"

#include "engine/device/files.h"
#include "engine/log.h"

#include <cerrno>
#include <map>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <sys/stat.h>
#include <unistd.h>

namespace tidewake {

namespace {

// Each file holds a nonce, the encrypted text, and a tag that reveals any change to the file or to the secret's name.
constexpr size_t KEY_SIZE = 32, NONCE_SIZE = 12, TAG_SIZE = 16;

std::string PathOf(std::string_view file) {
    std::string folder = Files::DataFolder() + "/secure";
    mkdir(folder.c_str(), 0700); // only this user may read the secrets
    return folder + "/" + std::string(file);
}

std::string FileOf(std::string_view name) { // in hexadecimal digits, since a name may contain any character
    std::string file = "_";
    for (char c : name) (file += "0123456789abcdef"[uint8_t(c) >> 4]) += "0123456789abcdef"[c & 15];
    return PathOf(file);
}

std::string Key() {
    std::string path = PathOf("key"), draft = PathOf("key.draft." + std::to_string(getpid()));
    std::string key = Files::Read(path).value_or("");
    if (key.size() == KEY_SIZE) return key;
    if (!key.empty()) Files::Delete(path);
    key.resize(KEY_SIZE);
    if (RAND_bytes(reinterpret_cast<uint8_t*>(key.data()), int(KEY_SIZE)) != 1 || !Files::Write(draft, key)) return "";
    // If two programs start at the same time, both use the key that was saved first. Some disks, such as most USB
    // sticks, have no hard links, so the file is renamed there.
    bool isFirst =
        link(draft.c_str(), path.c_str()) == 0 || (errno != EEXIST && std::rename(draft.c_str(), path.c_str()) == 0);
    Files::Delete(draft);
    return isFirst ? key : Files::Read(path).value_or("");
}

struct Cipher {
    EVP_CIPHER_CTX* Context = EVP_CIPHER_CTX_new();
    ~Cipher() { EVP_CIPHER_CTX_free(Context); }
};

const uint8_t* Bytes(std::string_view text) { return reinterpret_cast<const uint8_t*>(text.data()); }

std::map<std::string, std::string, std::less<>> unkept; // secrets that are not on disk yet, by name

bool WriteSealed(std::string_view name, std::string_view text) {
    std::string key = Key(), sealed(NONCE_SIZE + text.size() + TAG_SIZE, '\0');
    auto* out = reinterpret_cast<uint8_t*>(sealed.data());
    Cipher cipher;
    int length = 0;
    bool done =
        key.size() == KEY_SIZE && RAND_bytes(out, int(NONCE_SIZE)) == 1 &&
        EVP_EncryptInit_ex(cipher.Context, EVP_aes_256_gcm(), nullptr, Bytes(key), out) == 1 &&
        EVP_EncryptUpdate(cipher.Context, nullptr, &length, Bytes(name), int(name.size())) == 1 &&
        EVP_EncryptUpdate(cipher.Context, out + NONCE_SIZE, &length, Bytes(text), int(text.size())) == 1 &&
        EVP_EncryptFinal_ex(cipher.Context, out + NONCE_SIZE + text.size(), &length) == 1 &&
        EVP_CIPHER_CTX_ctrl(cipher.Context, EVP_CTRL_GCM_GET_TAG, int(TAG_SIZE), out + NONCE_SIZE + text.size()) == 1;
    if (!done) {
        LogError("Cannot encrypt a secret");
        return false;
    }
    std::string reason;
    bool kept = Files::Write(FileOf(name), sealed, &reason);
    if (!kept) LogError("Cannot save a secret: " + reason);
    return kept;
}

}

void SecureStorage::Set(std::string_view name, std::string_view text) {
    unkept.insert_or_assign(std::string(name), text);
    Commit();
}

bool SecureStorage::Commit() {
    std::erase_if(unkept, [](auto& secret) { return WriteSealed(secret.first, secret.second); });
    return unkept.empty();
}

std::string SecureStorage::Get(std::string_view name) {
    if (auto found = unkept.find(name); found != unkept.end()) return found->second;
    std::string sealed = Files::Read(FileOf(name)).value_or("");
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
               EVP_CIPHER_CTX_ctrl(cipher.Context, EVP_CTRL_GCM_SET_TAG, int(TAG_SIZE),
                                   in + NONCE_SIZE + text.size()) == 1 &&
               EVP_DecryptFinal_ex(cipher.Context, out + text.size(), &length) == 1;
    }
    if (done) return text;
    LogWarning("A stored secret cannot be read and is ignored");
    return "";
}

void SecureStorage::Delete(std::string_view name) {
    if (auto found = unkept.find(name); found != unkept.end()) unkept.erase(found);
    Files::Delete(FileOf(name));
}

}
