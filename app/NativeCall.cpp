#include "app/NativeCall.h"

#include "engine/base/Log.h"
#include "script/host/NativeModules.h"

#include <algorithm>

namespace app {

void NativeCall::call(const std::string& name, const std::vector<std::string>& arguments)
{
    constexpr std::size_t maxArguments = 6;
    if (arguments.empty()) return;
    if (arguments.size() > maxArguments) cc::log("error: SCRIPT::call supports 6 arguements at most!");
    const int count = int(std::min(arguments.size(), maxArguments));

    using Text = script::TypeConverter<std::string>;
    script::push_funs("onNativeCall");
    Text::push_value(name);
    std::for_each_n(arguments.begin(), count, Text::push_value);
    script::do_call(1 + count);
}

}
