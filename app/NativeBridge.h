#pragma once

#include "engine/base/Value.h"
#include "script/bind/Callback.h"

#include <functional>
#include <string>
#include <unordered_map>
#include <variant>

namespace app {

/// The arguments of a call from a script, by name.
using NativeArguments = std::unordered_map<std::string, std::variant<bool, float, std::string, script::Callback>>;
using NativeMethod = std::function<cc::Value(const NativeArguments&)>;

/// Lets scripts call a phone service, such as sharing, by the names of a class and a method. If the method takes
/// arguments, its name ends in ":". (Services report events through NativeCall.)
void addNativeMethod(const std::string& className, const std::string& name, NativeMethod method);

/// The table through which scripts call these methods.
extern const script::Classes nativeBridge;

}
