#pragma once

#include <string>
#include <string_view>

namespace cc {

/// Writes a line to the standard output, formatted like printf.
[[gnu::format(printf, 1, 2)]] void log(const char* format, ...);

/// Sets a function that also gets each line, such as for the clients of the debug console. Null for none.
void setLogSink(void (*sink)(std::string_view line));

}
