#pragma once

#include <string>
#include <string_view>

namespace cc {

/// Writes a line to the standard output, formatted like printf.
[[gnu::format(printf, 1, 2)]] void log(const char* format, ...);

/// A function that also gets each line, such as for the clients of the debug console.
using LogSink = void (*)(std::string_view line);

/// Returns the previous sink. Null for none.
LogSink setLogSink(LogSink sink);

}
