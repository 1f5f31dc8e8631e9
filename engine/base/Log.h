#pragma once

#include <string>
#include <string_view>

namespace cc {

/// Writes one line for the developer, in the manner of printf.
[[gnu::format(printf, 1, 2)]] void log(const char* format, ...);

/// Where lines go beside the standard output, such as to the clients of the console. Null for nowhere.
void setLogSink(void (*sink)(std::string_view line));

}
