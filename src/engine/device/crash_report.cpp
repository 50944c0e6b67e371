#include "engine/device/crash_report.h"

#include "engine/device/files.h"

#include <charconv>
#include <csignal>
#include <execinfo.h>
#include <fcntl.h>
#include <link.h>
#include <sys/mman.h>
#include <unistd.h>

namespace tidewake {

namespace {

constexpr int FAULTS[] = {SIGSEGV, SIGBUS, SIGILL, SIGFPE, SIGTRAP, SIGABRT};

// A signal handler must not allocate memory or take locks. So everything that the report needs is prepared here.
std::array<char, 4096> path;
std::array<char, 128> programVersion, userID{"unknown"};
std::span<const ElfW(Sym)> functions; // from the symbol table; backtrace_symbols_fd can't name lambdas and coroutines
const char* functionNames = nullptr;

template<size_t N> void Keep(std::array<char, N>& kept, const std::string& text) {
    kept[text.copy(kept.data(), N - 1)] = 0;
}

void LearnFunctions() {
    int file = open("/proc/self/exe", O_RDONLY);
    void* mapped = mmap(nullptr, size_t(lseek(file, 0, SEEK_END)), PROT_READ, MAP_PRIVATE, file, 0);
    close(file);
    if (mapped == MAP_FAILED) return;
    auto* program = static_cast<const char*>(mapped);
    auto* header = reinterpret_cast<const ElfW(Ehdr)*>(program);
    std::span sections(reinterpret_cast<const ElfW(Shdr)*>(program + header->e_shoff), header->e_shnum);
    for (auto& section : sections) {
        if (section.sh_type != SHT_SYMTAB) continue;
        functions = {reinterpret_cast<const ElfW(Sym)*>(program + section.sh_offset),
                     section.sh_size / sizeof(ElfW(Sym))};
        functionNames = program + sections[section.sh_link].sh_offset;
    }
}

void WriteReport(int signal) {
    for (int fault : FAULTS) std::signal(fault, SIG_DFL); // a crash in this function ends the program
    alarm(5);                                             // ends the program if the report takes longer than 5 seconds

    int file = open(path.data(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
    auto write = [file](std::string_view text) { return ::write(file, text.data(), text.size()); };
    auto writeNumber = [&](uintptr_t number, int base) {
        std::array<char, 20> digits;
        write({digits.data(), std::to_chars(digits.begin(), digits.end(), number, base).ptr});
    };
    write(programVersion.data());
    write(", user ");
    write(userID.data());
    write(", signal ");
    writeNumber(uintptr_t(signal), 10);
    write("\n");

    std::array<void*, 64> stack;
    for (void*& place : std::span(stack).first(size_t(backtrace(stack.data(), int(stack.size()))))) {
        uintptr_t inProgram = uintptr_t(place) - _r_debug.r_map->l_addr;
        auto function = std::ranges::find_if(functions, [&](auto& f) { return inProgram - f.st_value < f.st_size; });
        if (function == functions.end()) {
            backtrace_symbols_fd(&place, 1, file);
            continue;
        }
        writeNumber(inProgram, 16);
        write(" ");
        write(functionNames + function->st_name);
        write("\n");
    }
    close(file);
    raise(signal); // takes effect when this handler returns, and then ends the program
}

}

std::string CrashReport::Path() { return Files::DataFolder() + "/crash.txt"; }

void CrashReport::SetUserID(const std::string& uid) { Keep(userID, uid); }

void CrashReport::Watch(const std::string& version) {
    Keep(path, Path());
    Keep(programVersion, version);
    LearnFunctions();
    void* place;
    backtrace(&place, 1); // its first call loads a library, which a signal handler must not do

    // The signal handler needs a stack of its own, since a stack overflow leaves no space on the normal one.
    alignas(16) static std::array<char, 65536> spare;
    stack_t stack{};
    if (!sigaltstack(nullptr, &stack) && stack.ss_flags & SS_DISABLE) {
        stack = {.ss_sp = spare.data(), .ss_size = spare.size()};
        sigaltstack(&stack, nullptr);
    }
    for (int fault : FAULTS) {
        struct sigaction action{};
        if (sigaction(fault, nullptr, &action) || action.sa_handler != SIG_DFL) continue;
        action.sa_handler = WriteReport;
        action.sa_flags = SA_ONSTACK;
        sigaction(fault, &action, nullptr);
    }
}

}
