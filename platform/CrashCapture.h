#pragma once

#include "platform/CrashReport.h"

#include <memory>
#include <string>

namespace platform {

/// Writes a report when the process crashes, by a fatal signal or an uncaught exception. The game can read it at its
/// next start. A crashing process can neither allocate memory nor wait for a lock, so all texts of the report are
/// prepared before.
class CrashCapture {
public:
    explicit CrashCapture(std::string file);   // the report is written to `file`; CrashReport::parse can read it
    ~CrashCapture();

    /// Only one CrashCapture can be enabled at a time. After a crash was reported, the previous crash handlers are
    /// called.
    bool enable(std::string& error);
    void setNotes(const CrashReport::Notes& notes);   // information that the application wants to have in the report

private:
    class Handlers;

    std::string _file;
    std::unique_ptr<Handlers> _handlers;   // null unless it is enabled
};

}
