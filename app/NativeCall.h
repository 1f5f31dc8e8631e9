#pragma once

#include <string>
#include <vector>

namespace app {

/// How a service of the phone, such as sharing, tells the scripts what has happened.
struct NativeCall {
    /// Calls the scripts' `onNativeCall` with the name and up to six arguments. Without any, it calls nothing.
    static void call(const std::string& name, const std::vector<std::string>& arguments);
};

}
