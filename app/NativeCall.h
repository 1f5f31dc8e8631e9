#pragma once

#include <string>
#include <vector>

namespace app {

/// Reports events of a phone service, such as sharing, to the scripts.
struct NativeCall {
    /// Calls the scripts' function `onNativeCall` with the name and up to six arguments. Does nothing if there are no
    /// arguments.
    static void call(const std::string& name, const std::vector<std::string>& arguments);
};

}
