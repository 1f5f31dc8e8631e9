// What the users of the C libraries in this room share.
#pragma once

#include <memory>
#include <string_view>

namespace cc::network {

/// Comes before any use of libcurl or libwebsockets. Any thread may call it, any number of times.
void startLibraries();

template<auto function> struct FreeWith {
    void operator()(auto* object) const { function(object); }
};
/// An object of a library, and the function that frees it.
template<class T, auto function> using Owned = std::unique_ptr<T, FreeWith<function>>;

/// Whether the text would end its line early, and so could add lines of its own to a request. The libraries don't look.
bool breaksLine(std::string_view text);

}
