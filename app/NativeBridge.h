#pragma once

#include "engine/base/Value.h"
#include "script/bind/Callback.h"

#include <functional>
#include <string>
#include <unordered_map>
#include <variant>

namespace app {

/// What a script gives along, by name.
using NativeArguments = std::unordered_map<std::string, std::variant<bool, float, std::string, script::Callback>>;
using NativeMethod = std::function<cc::Value(const NativeArguments&)>;

/// Lets scripts call a service of the phone, such as sharing, by the names of its class and its own. One that takes
/// arguments has a name that ends in ":". (What the service has to say later goes through NativeCall.)
void addNativeMethod(const std::string& className, const std::string& name, NativeMethod method);

/// The table through which they call.
extern const script::Classes nativeBridge;

}
