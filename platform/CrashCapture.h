#pragma once

#include "platform/CrashReport.h"

#include <memory>
#include <string>

namespace platform {

/// Writes down how the process dies, by a fatal signal or an uncaught exception, for the next launch to read.
/// A dying process may neither take memory nor wait for a lock, so all that it writes is prepared or a plain number.
class CrashCapture {
public:
    explicit CrashCapture(std::string file);   // where the report goes, for CrashReport::parse
    ~CrashCapture();

    /// Only one can be enabled at a time. Whoever handled crashes before still does, afterwards.
    bool enable(std::string& error);
    void setNotes(const CrashReport::Notes& notes);   // what the application wants to know when it reads the report

private:
    class Handlers;

    std::string _file;
    std::unique_ptr<Handlers> _handlers;   // while it is enabled
};

}
