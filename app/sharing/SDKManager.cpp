#include "app/sharing/SDKManager.h"

#include "app/NativeCall.h"

namespace app {

void SDKManager::reportResponse(
    const char* name, std::int64_t type, std::int64_t code, const std::optional<std::string>& error)
{
    std::vector arguments{std::to_string(type), std::to_string(code)};
    if (error) arguments.push_back(*error);
    NativeCall::call(name, arguments);
}

}
