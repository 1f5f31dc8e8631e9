#include "platform/linux/Symbols.h"

#include <cstdlib>
#include <memory>
#include <utility>

#include <backtrace.h>
#include <cxxabi.h>
#include <link.h>
#include <sys/stat.h>

namespace platform {

std::int64_t buildTimeOf(const char* module)
{
    struct stat file;
    return stat(*module ? module : "/proc/self/exe", &file) == 0 ? file.st_mtime : 0;
}

std::string symbolAt(const std::string& module, std::uintptr_t offset)
{
    std::pair wanted(&module, std::uintptr_t());
    const auto find = [](dl_phdr_info* loaded, std::size_t, void* data) {
        auto& [name, base] = *static_cast<decltype(wanted)*>(data);
        base = loaded->dlpi_addr;
        return int(loaded->dlpi_name == *name);
    };
    if (!dl_iterate_phdr(find, &wanted)) return {};

    constexpr auto ignoreError = [](void*, const char*, int) {};
    constexpr auto keepName = [](void* symbol, std::uintptr_t, const char* name, std::uintptr_t, std::uintptr_t) {
        if (name) *static_cast<std::string*>(symbol) = demangled(name);
    };
    static backtrace_state* const tables = backtrace_create_state(nullptr, true, ignoreError, nullptr);
    std::string symbol;
    if (tables) backtrace_syminfo(tables, wanted.second + offset, keepName, ignoreError, &symbol);
    return symbol;
}

std::string demangled(const char* name)
{
    const std::unique_ptr<char, decltype(&std::free)> plain(
        abi::__cxa_demangle(name, nullptr, nullptr, nullptr), std::free);
    return plain ? plain.get() : name;
}

}
