#pragma once

#include "platform/System.h"

#include <ctime>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace platform {

/// Describes the crash of a process.
struct CrashReport {
    using Notes = std::map<std::string, std::string>;   // without zero bytes
    struct Exception {
        std::string name, reason;
    };
    struct Frame {
        std::string module;          // the file of the program or a library
        std::uintptr_t offset = 0;   // of the instruction in the module
        std::string symbol{};        // the name of the function, see nameFrames
        std::int64_t built = 0;      // the modification time of the module's file
    };

    static constexpr std::size_t mostFrames = 128;

    std::string uuid;
    std::time_t time = 0;
    std::string process;                  // the name of the process, if it is known
    std::string signalName, signalCode;   // such as "SIGSEGV" and "SEGV_MAPERR"
    std::uintptr_t address = 0;           // the memory address that caused the crash
    std::optional<Exception> exception;
    std::vector<Frame> frames;   // of the thread that crashed, the innermost first
    Memory memory;
    Notes notes;

    /// Reads a report of CrashCapture. The outer frames may be missing, because walking a damaged stack can crash
    /// again.
    static std::optional<CrashReport> parse(std::string_view bytes);
    /// Looks up the symbols of all frames, which can take most of a second. A symbol stays empty if the module has no
    /// symbols, or has changed since the crash.
    void nameFrames();

    std::string text() const;   // the whole report in readable form
};

}
