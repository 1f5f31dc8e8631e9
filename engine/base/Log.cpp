#include "engine/base/Log.h"

#include <algorithm>
#include <atomic>
#include <cstdarg>
#include <cstdio>

namespace cc {

namespace {

std::atomic<LogSink> logSink = nullptr;

}

void log(const char* format, ...)
{
    constexpr std::size_t longest = 16380;
    static constexpr std::string_view prefix = "cc: ";
    char text[prefix.size() + longest + 2];
    prefix.copy(text, prefix.size());

    va_list arguments;
    va_start(arguments, format);
    const int length = std::vsnprintf(text + prefix.size(), longest + 1, format, arguments);
    va_end(arguments);
    if (length < 0) return;

    const std::size_t end = prefix.size() + std::min<std::size_t>(length, longest);
    text[end] = '\n';
    std::fwrite(text, 1, end + 1, stdout);   // in one call, so that lines of two threads don't mix
    std::fflush(stdout);
    if (auto* sink = logSink.load()) sink({text + prefix.size(), end + 1 - prefix.size()});
}

LogSink setLogSink(LogSink sink) { return logSink.exchange(sink); }

}
