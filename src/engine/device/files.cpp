#include "engine/device/files.h"

#include "engine/device/secure_storage.h"
#include "engine/json.h"
#include "engine/log.h"
#include "engine/setting.h"

#include <cerrno>
#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <map>
#include <unistd.h>

namespace tidewake {

namespace fs = std::filesystem;

// Returns the folder that the environment variable `setting` names. If the variable isn't set, returns the folder
// `name` inside the build folder that this program is in.
static std::string Folder(const char* setting, const char* name) {
    if (const char* folder = std::getenv(setting); folder && *folder) return folder;
    std::error_code error;
    fs::path program = fs::read_symlink("/proc/self/exe", error);
    for (fs::path above = program.parent_path(); above.has_relative_path(); above = above.parent_path())
        if (fs::exists(above / "assets" / "fonts", error)) return above / name;
    return (fs::path("build") / name).string();
}

std::string Files::AssetsFolder() { return Folder(Setting::ASSETS, "assets"); }
std::string Files::GameDataFolder() { return Folder(Setting::GAMEDATA, "gamedata"); }

std::string Files::DataFolder() {
    std::string folder = Folder(Setting::DATA, "saved");
    std::error_code error;
    fs::create_directories(folder, error);
    return folder;
}

std::optional<std::string> Files::Read(const std::string& path, std::string* reason) {
    int file = open(path.c_str(), O_RDONLY);
    std::string bytes;
    std::array<char, 1 << 16> part;
    ssize_t count = -1;
    while (file >= 0 && (count = read(file, part.data(), part.size())) > 0) bytes.append(part.data(), size_t(count));
    if (count < 0 && reason) *reason = std::strerror(errno);
    if (file >= 0) close(file);
    return count < 0 ? std::nullopt : std::optional(std::move(bytes));
}

bool Files::Write(const std::string& path, std::string_view bytes, std::string* reason) {
    std::error_code error;
    fs::create_directories(fs::path(path).parent_path(), error);
    std::string draft = path + ".draft." + std::to_string(getpid());
    int file = open(draft.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0644);
    bool done = file >= 0;
    for (size_t written = 0; done && written < bytes.size();) {
        ssize_t count = write(file, bytes.data() + written, bytes.size() - written);
        done = count > 0;
        if (done) written += size_t(count);
    }
    done = done && fsync(file) == 0;
    if (file >= 0) close(file);
    done = done && std::rename(draft.c_str(), path.c_str()) == 0;
    if (done) return true;
    if (reason) *reason = std::strerror(errno);
    unlink(draft.c_str());
    return false;
}

void Files::DeleteDrafts(const std::string& folder) {
    std::error_code error;
    for (auto file = fs::recursive_directory_iterator(folder, error); file != fs::recursive_directory_iterator();
         file.increment(error)) {
        std::string writer = file->path().extension().string();
        bool isDraft = writer.size() > 1 && writer.find_first_not_of("0123456789", 1) == writer.npos &&
                       file->path().stem().extension() == ".draft" && file->is_regular_file(error);
        if (isDraft && kill(std::atoi(writer.c_str() + 1), 0) && errno == ESRCH) Delete(file->path());
    }
}

bool Files::Exists(const std::string& path) {
    std::error_code error;
    return fs::is_regular_file(path, error);
}

void Files::Delete(const std::string& path) {
    std::error_code error;
    fs::remove(path, error);
}

namespace {

struct Entry {
    std::string Key;
    std::optional<std::string> Text;
    std::optional<int> Number;
    template<class Visitor> void Fields(Visitor& field) {
        field("Key", Key);
        field("Text", Text);
        field("Number", Number);
    }
};

struct Table {
    std::vector<Entry> Entries;
    template<class Visitor> void Fields(Visitor& field) { field("Entries", Entries); }
};

struct Store {
    std::string Path = Files::DataFolder() + "/preferences.json";
    std::map<std::string, Entry> Entries;
    bool Changed = false;

    Store() {
        auto text = Files::Read(Path);
        if (!text) return;
        JsonDocument document(*text);
        if (!document.Error().empty()) {
            LogWarning("The preferences in " + Path + " are damaged; starting without them");
            return;
        }
        Table table;
        FromJson(*text, table);
        for (Entry& entry : table.Entries) Entries[entry.Key] = std::move(entry);
    }
};

std::unique_ptr<Store>& Kept() {
    static std::unique_ptr<Store> store;
    if (!store) store = std::make_unique<Store>();
    return store;
}

void Set(Entry entry) {
    Kept()->Changed = true;
    std::string key = entry.Key;
    Kept()->Entries[key] = std::move(entry);
}

}

std::string Preferences::GetString(const std::string& key, const std::string& otherwise) {
    auto found = Kept()->Entries.find(key);
    return found != Kept()->Entries.end() && found->second.Text ? *found->second.Text : otherwise;
}

int Preferences::GetInt(const std::string& key, int otherwise) {
    auto found = Kept()->Entries.find(key);
    return found != Kept()->Entries.end() && found->second.Number ? *found->second.Number : otherwise;
}

void Preferences::SetString(const std::string& key, std::string value) { Set({key, std::move(value), {}}); }
void Preferences::SetInt(const std::string& key, int value) { Set({key, {}, value}); }
bool Preferences::HasKey(const std::string& key) { return Kept()->Entries.count(key); }
void Preferences::DeleteKey(const std::string& key) {
    if (Kept()->Entries.erase(key)) Kept()->Changed = true;
}

bool Preferences::Commit() {
    bool areSecretsKept = SecureStorage::Commit();
    Store& store = *Kept();
    if (!store.Changed) return areSecretsKept;
    Table table;
    for (auto& [key, entry] : store.Entries) table.Entries.push_back(entry);
    std::string reason;
    store.Changed = !Files::Write(store.Path, ToJson(table), &reason);
    if (store.Changed) LogWarning("Cannot save the preferences: " + reason);
    return areSecretsKept && !store.Changed;
}

void Preferences::Reload() { Kept().reset(); }

}
