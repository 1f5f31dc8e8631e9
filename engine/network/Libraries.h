// Helpers for using libcurl, libwebsockets and other C libraries.
#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace cc::network {

/// Initialises libcurl, libwebsockets and OpenSSL. Call it before you use them: any thread may, any number of times.
void startLibraries();

template<auto function> struct FreeWith {
    void operator()(auto* object) const { function(object); }
};
/// Owns an object of a C library, and frees it with the given function.
template<class T, auto function> using Owned = std::unique_ptr<T, FreeWith<function>>;

/// Whether the text has a line break or a zero byte. In a header or a URL it would end the line early, and the rest
/// could add headers to the request. The libraries don't check this.
bool breaksLine(std::string_view text);

/// Writes spaces as "%20", because libcurl refuses a URL with a space. The rest of the URL stays as the game wrote it.
std::string escapeSpaces(std::string url);

}
