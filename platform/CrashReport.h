#pragma once

#include "platform/System.h"

#include <ctime>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace platform {

/// How a process died.
struct CrashReport {
    using Notes = std::map<std::string, std::string>;   // without zero bytes
    struct Exception {
        std::string name, reason;
    };
    struct Frame {
        std::string module;          // the file of the program or a library
        std::uintptr_t offset = 0;   // of the instruction in it
        std::string symbol{};        // see nameFrames
        std::int64_t built = 0;      // when that file was written
    };

    static constexpr std::size_t mostFrames = 128;

    std::string uuid;
    std::time_t time = 0;
    std::string process;                  // its name, if that is known
    std::string signalName, signalCode;   // such as "SIGSEGV" and "SEGV_MAPERR"
    std::uintptr_t address = 0;           // that could not be reached
    std::optional<Exception> exception;
    std::vector<Frame> frames;   // of the thread that crashed, the innermost first
    Memory memory;
    Notes notes;

    /// Reads what CrashCapture wrote. Frames may be missing at the end: walking a ruined stack can be fatal, too.
    static std::optional<CrashReport> parse(std::string_view bytes);
    /// Looks up the symbols, unless a file doesn't tell or has changed since the crash. This takes a good part of a second.
    void nameFrames();

    std::string text() const;   // for people
};

}
