// Preloaded into a server, to simulate power cuts. It replaces fdatasync(), so that the folder TIDEWAKE_DISK has the
// database's files as of their last sync, which is all that a power cut would leave. Each sync takes at least 20 ms.
// While that folder contains a file "hangs", syncs hang; without the folder, they fail.
#include <cerrno>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <sys/stat.h>
#include <unistd.h>
#include <vector>

extern "C" int fdatasync(int file) {
    static std::mutex oneByOne;
    std::lock_guard lock(oneByOne);
    std::error_code error;
    std::string name = std::filesystem::read_symlink("/proc/self/fd/" + std::to_string(file), error).filename();
    if (name != "server.db" && name != "server.db-wal") return 0;
    struct stat now{};
    fstat(file, &now);
    std::vector<char> bytes(size_t(now.st_size));
    bytes.resize(size_t(std::max<ssize_t>(0, pread(file, bytes.data(), bytes.size(), 0))));
    std::string disk = std::getenv("TIDEWAKE_DISK"), kept = disk + "/" + name, part = kept + ".part";
    do usleep(20'000);
    while (std::filesystem::exists(disk + "/hangs", error));
    std::ofstream(part, std::ios::binary).write(bytes.data(), std::streamsize(bytes.size()));
    std::filesystem::rename(part, kept, error);
    errno = EIO;
    return error ? -1 : 0;
}
