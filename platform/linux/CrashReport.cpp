#include "platform/CrashReport.h"

#include "platform/linux/Symbols.h"

#include <charconv>
#include <csignal>
#include <cstring>
#include <iomanip>
#include <sstream>

namespace platform {

namespace {

template<class Number> Number number(std::string_view digits)
{
    Number number = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), number);
    return number;
}

/// Takes the text up to the next zero byte. Returns nothing if there is none, because the report is incomplete.
std::optional<std::string> takeText(std::string_view& bytes)
{
    const std::size_t end = bytes.find('\0');
    if (end == bytes.npos) return std::nullopt;
    std::string text(bytes.substr(0, end));
    bytes.remove_prefix(end + 1);
    return text;
}

std::string nameOfCode(int signal, int code)
{
    static constexpr struct {
        int signal, code;
        const char* name;
    } names[]{{SIGSEGV, SEGV_MAPERR, "SEGV_MAPERR"}, {SIGSEGV, SEGV_ACCERR, "SEGV_ACCERR"},
        {SIGBUS, BUS_ADRALN, "BUS_ADRALN"}, {SIGBUS, BUS_ADRERR, "BUS_ADRERR"}, {SIGFPE, FPE_INTDIV, "FPE_INTDIV"},
        {SIGILL, ILL_ILLOPC, "ILL_ILLOPC"}, {SIGILL, ILL_ILLOPN, "ILL_ILLOPN"}, {SIGTRAP, TRAP_BRKPT, "TRAP_BRKPT"}};
    for (auto& known : names)
        if (known.signal == signal && known.code == code) return known.name;
    return '#' + std::to_string(code);
}

bool isUUID(const std::string& text)
{
    return text.size() == 36 && text.find_first_not_of("0123456789ABCDEF-") == text.npos;
}

}

std::optional<CrashReport> CrashReport::parse(std::string_view bytes)
{
    CrashReport report;
    std::map<std::string, std::string> fields;   // the last value of each key
    while (const auto key = takeText(bytes)) {
        const auto value = takeText(bytes);
        if (!value) break;
        if (key->starts_with("note ")) report.notes[key->substr(5)] = *value;
        else if (key != "offset") fields[*key] = *value;
        else if (report.frames.size() < mostFrames)
            report.frames.push_back({.module = fields["module"],
                .offset = number<std::uintptr_t>(*value),
                .built = number<std::int64_t>(fields["built"])});
    }

    const int signal = number<int>(fields["signal"]);
    const char* signalName = signal > 0 ? sigabbrev_np(signal) : nullptr;
    if (!signalName || !isUUID(fields["uuid"])) return std::nullopt;
    report.uuid = fields["uuid"];
    report.time = number<std::time_t>(fields["time"]);
    report.process = fields["process"];
    report.signalName = std::string("SIG") + signalName;
    report.signalCode = nameOfCode(signal, number<int>(fields["code"]));
    report.address = number<std::uintptr_t>(fields["address"]);
    if (fields.contains("exception")) report.exception = {fields["exception"], fields["reason"]};
    report.memory = {number<std::uint64_t>(fields["free"]), number<std::uint64_t>(fields["used"]),
        number<std::uint64_t>(fields["resident"])};
    return report;
}

void CrashReport::nameFrames()
{
    for (Frame& frame : frames)
        if (frame.built == buildTimeOf(frame.module.c_str())) frame.symbol = symbolAt(frame.module, frame.offset);
}

std::string CrashReport::text() const
{
    std::ostringstream text;
    text << "Incident Identifier: " << uuid << "\nProcess:             " << process
         << "\nDate/Time:           " << describeTime(time) << "\n\nException Type:  " << signalName
         << "\nException Codes: " << signalCode << " at 0x" << std::hex << address << "\n\n";
    if (exception) text << "Uncaught exception '" << exception->name << "', reason: '" << exception->reason << "'\n\n";

    text << "Crashed Thread:\n";
    for (int depth = 0; auto& [module, offset, symbol, built] : frames) {
        text << std::left << std::setw(4) << std::dec << depth++ << (module.empty() ? process : module) << " + 0x"
             << std::hex << offset << (symbol.empty() ? "" : "  ") << symbol;
        // After a jump to an invalid address, there is no module either, but then this address has caused the crash.
        if (module == "???" && offset != address) text << "  compiled from a script, or from a shader";
        text << '\n';
    }
    return text.str();
}

}
