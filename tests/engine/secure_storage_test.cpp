#include "engine/device/secure_storage.h"

#include "engine/log.h"

#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <iterator>
#include <unistd.h>

static bool hasHardLinks = true; // false: as on a USB stick

// Replaces the function of the C library in this program.
extern "C" int link(const char* from, const char* to) noexcept {
    if (hasHardLinks) return linkat(AT_FDCWD, from, AT_FDCWD, to, 0);
    errno = EPERM;
    return -1;
}

namespace tidewake {
namespace {

namespace fs = std::filesystem;

std::string Bytes(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

TEST(SecureStorageTest, EncryptsSecretsAndRejectsTamperedFiles) {
    fs::path data = fs::temp_directory_path() / ("secure-test-" + std::to_string(getpid()));
    std::string before = std::getenv("TIDEWAKE_DATA") ? std::getenv("TIDEWAKE_DATA") : "";
    setenv("TIDEWAKE_DATA", data.c_str(), 1);

    EXPECT_EQ(SecureStorage::Get("a/../b"), "");
    SecureStorage::Set("a/../b", "old");
    SecureStorage::Set("a/../b", "my secret");
    SecureStorage::Set("other", "other secret");
    EXPECT_EQ(SecureStorage::Get("a/../b"), "my secret");

    fs::path folder = data / "secure", mine = folder / "_612f2e2e2f62", other = folder / "_6f74686572";
    EXPECT_EQ(fs::status(folder).permissions(), fs::perms::owner_all);
    std::string sealed = Bytes(mine);
    EXPECT_EQ(sealed.find("secret"), sealed.npos);

    LogCapture log;
    fs::copy_file(other, mine, fs::copy_options::overwrite_existing); // replaces the file with that of another secret
    EXPECT_EQ(SecureStorage::Get("a/../b"), "");
    std::ofstream(mine, std::ios::binary) << sealed.substr(0, 20);
    EXPECT_EQ(SecureStorage::Get("a/../b"), "");
    EXPECT_EQ(log.Count(LogLevel::Warning), 2);
    SecureStorage::Delete("other");
    EXPECT_EQ(SecureStorage::Get("other"), "");

    // A file in place of the folder acts like a full disk: the secret can't be written, but must not be lost.
    fs::rename(folder, data / "away");
    std::ofstream(folder) << "in the way";
    SecureStorage::Set("late", "late secret");
    EXPECT_EQ(SecureStorage::Get("late"), "late secret");
    EXPECT_FALSE(SecureStorage::Commit());
    fs::remove(folder);
    fs::rename(data / "away", folder);
    EXPECT_TRUE(SecureStorage::Commit());
    EXPECT_NE(Bytes(folder / "_6c617465"), "");
    EXPECT_EQ(SecureStorage::Get("late"), "late secret");

    fs::remove_all(data);
    fs::create_directory(data);
    hasHardLinks = false;
    SecureStorage::Set("on a stick", "kept");
    EXPECT_TRUE(SecureStorage::Commit());
    EXPECT_EQ(SecureStorage::Get("on a stick"), "kept");
    hasHardLinks = true;

    fs::remove_all(data);
    if (before.empty())
        unsetenv("TIDEWAKE_DATA");
    else
        setenv("TIDEWAKE_DATA", before.c_str(), 1);
}

}
}
