#include "platform/CrashCapture.h"

#include "platform/linux/Symbols.h"

#include <array>
#include <atomic>
#include <charconv>
#include <csignal>
#include <cstring>
#include <filesystem>

#include <cxxabi.h>
#include <dlfcn.h>
#include <fcntl.h>
#include <link.h>
#include <unistd.h>
#include <unwind.h>

namespace platform {

namespace {

constexpr std::array fatalSignals{SIGABRT, SIGBUS, SIGFPE, SIGILL, SIGSEGV, SIGSYS, SIGTRAP};

/// Makes a field of the report. The report is a sequence of keys and values, each of which ends with a zero byte.
std::string field(std::string_view key, const std::string& value)
{
    return std::string(key) + '\0' + value.c_str() + '\0';
}

/// Writes the report during a crash. It calls only functions that are allowed in signal handlers.
class ReportWriter {
public:
    explicit ReportWriter(const char* path) : _file(open(path, O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600)) {}
    ~ReportWriter() { close(_file); }
    ReportWriter(const ReportWriter&) = delete;

    void write(std::string_view bytes)
    {
        while (!bytes.empty()) {
            const ssize_t written = ::write(_file, bytes.data(), bytes.size());
            if (written <= 0) return;
            bytes.remove_prefix(written);
        }
    }
    void write(const char* key, const char* value)
    {
        for (const char* text : {key, value}) write({text, std::strlen(text) + 1});
    }
    void write(const char* key, std::integral auto number)
    {
        char digits[24] = "";
        std::to_chars(digits, std::end(digits) - 1, number);
        write(key, digits);
    }
    void writeStack()
    {
        _Unwind_Backtrace([](auto* frame, void* self) { return static_cast<ReportWriter*>(self)->visit(frame); }, this);
    }

private:
    _Unwind_Reason_Code visit(_Unwind_Context* frame)
    {
        int wasInterrupted = 0;
        const std::uintptr_t next = _Unwind_GetIPInfo(frame, &wasInterrupted);
        if (_frames == 0 && !wasInterrupted) return _URC_NO_REASON;   // a frame of the signal handler
        // `next` is the address after the call. The call itself is before it.
        if (next || wasInterrupted) writeFrame(wasInterrupted ? next : next - 1);
        return ++_frames < CrashReport::mostFrames ? _URC_NO_REASON : _URC_END_OF_STACK;
    }
    void writeFrame(std::uintptr_t address)
    {
        dl_find_object found;
        const link_map* module =
            _dl_find_object(reinterpret_cast<void*>(address), &found) == 0 ? found.dlfo_link_map : nullptr;
        write("module", module ? module->l_name : "???");
        write("built", module ? buildTimeOf(module->l_name) : 0);
        write("offset", module ? address - module->l_addr : address);
    }

    int _file;
    std::size_t _frames = 0;
};

}

/// Has all data that is needed during a crash. Its handlers are installed until it is destroyed.
class CrashCapture::Handlers {
public:
    static inline std::atomic<Handlers*> installed = nullptr;

    explicit Handlers(std::string file) : _file(std::move(file))
    {
        installed = this;
        _Unwind_Backtrace([](auto*, void*) { return _URC_NO_REASON; }, nullptr);   // only the first call needs a lock

        const stack_t stack{.ss_sp = _stack.data(), .ss_flags = 0, .ss_size = _stack.size()};
        sigaltstack(&stack, &_stackBefore);
        struct sigaction action = {};
        action.sa_sigaction = onSignal;
        action.sa_flags = SA_SIGINFO | SA_ONSTACK;
        sigfillset(&action.sa_mask);   // so a crash inside the handler ends the process at once
        for (std::size_t i = 0; i < fatalSignals.size(); ++i) sigaction(fatalSignals[i], &action, &_actionsBefore[i]);
        _terminateBefore = std::set_terminate(onTerminate);
    }
    ~Handlers()
    {
        std::set_terminate(_terminateBefore);
        restoreSignals();
        sigaltstack(&_stackBefore, nullptr);
        installed = nullptr;
        delete _notes.load();
    }

    void setNotes(std::string fields)
    {
        const std::string* before = _notes.exchange(new std::string(std::move(fields)));
        if (!_isCrashing) delete before;   // during a crash, another thread may be writing it to the report
    }

private:
    /// Handles an uncaught exception. Unlike a signal handler, it may allocate memory. The previous handler then
    /// aborts, which raises a signal.
    static void onTerminate()
    {
        Handlers& self = *installed;
        if (const std::type_info* type = abi::__cxa_current_exception_type()) {
            std::string reason;
            try {
                throw;
            } catch (const std::exception& exception) {
                reason = exception.what();
            } catch (...) {   // only its type is known
            }
            self._exception = new std::string(field("exception", demangled(type->name())) + field("reason", reason));
        }
        self._terminateBefore();
    }

    static void onSignal(int signal, siginfo_t* info, void*)
    {
        Handlers& self = *installed;
        if (!self._isCrashing.exchange(true)) self.writeReport(*info);
        else sleep(5);   // another thread is already writing the report, and then ends the process
        self.restoreSignals();

        // A faulty instruction runs again when this function returns, so the previous handler gets the original signal.
        const bool comesAgain = info->si_code > 0 && signal != SIGTRAP && signal != SIGSYS;
        if (!comesAgain) raise(signal);
    }

    void writeReport(const siginfo_t& info) const
    {
        ReportWriter report(_file.c_str());
        report.write(_identity);
        for (const std::string* fields : {_notes.load(), _exception.load()})
            if (fields) report.write(*fields);
        const Memory memory = Memory::now();
        report.write("free", memory.free);
        report.write("used", memory.used);
        report.write("resident", memory.resident);
        report.write("time", time(nullptr));
        report.write("address", info.si_code > 0 ? reinterpret_cast<std::uintptr_t>(info.si_addr) : 0);
        report.write("code", info.si_code);
        report.write("signal", info.si_signo);
        report.writeStack();
    }

    void restoreSignals() const
    {
        for (std::size_t i = 0; i < fatalSignals.size(); ++i) sigaction(fatalSignals[i], &_actionsBefore[i], nullptr);
    }

    const std::string _file;
    const std::string _identity = field("uuid", makeUUID()) + field("process", program_invocation_short_name);
    std::atomic<const std::string*> _notes = nullptr, _exception = nullptr;
    std::atomic<bool> _isCrashing = false;

    alignas(16) std::array<char, 1 << 17> _stack;   // for the signal handler, in case of a stack overflow
    stack_t _stackBefore;
    std::array<struct sigaction, fatalSignals.size()> _actionsBefore;
    std::terminate_handler _terminateBefore;
};

CrashCapture::CrashCapture(std::string file) : _file(std::move(file)) {}

CrashCapture::~CrashCapture() = default;

bool CrashCapture::enable(std::string& error)
{
    const auto folder = std::filesystem::path(_file).parent_path();
    if (Handlers::installed) {
        error = "crashes are captured already";
        return false;
    }
    if (access(folder.c_str(), W_OK) != 0) {
        error = folder.string() + ": " + std::strerror(errno);
        return false;
    }
    _handlers = std::make_unique<Handlers>(_file);
    return true;
}

void CrashCapture::setNotes(const CrashReport::Notes& notes)
{
    if (!_handlers) return;
    std::string fields;
    for (auto& [key, value] : notes) fields += field("note " + key, value);
    _handlers->setNotes(std::move(fields));
}

}
