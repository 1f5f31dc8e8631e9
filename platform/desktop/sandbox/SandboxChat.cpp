#include "platform/desktop/sandbox/SandboxChat.h"

#include <cstdio>

namespace platform {

bool SandboxChat::registerApp(const std::string& id)
{
    _id = id;
    return !_id.empty();
}

bool SandboxChat::send(const Request& request)
{
    if (_id.empty()) return std::fprintf(stderr, "sandbox: initSDK must be called before sharing to chat\n"), false;
    const auto [code, error] =
        _sandbox.receive("chat", {request.text, request.image, request.thumbnail, request.scene});
    _sandbox.openGame(_id + "://response/0/" + std::to_string(code) + (error ? '/' + *error : ""));
    return true;
}

bool SandboxChat::handleOpenURL(const std::string& url, Delegate& delegate)
{
    if (_id.empty()) return std::fprintf(stderr, "sandbox: chat ignores links until initSDK is called\n"), false;
    if (!url.starts_with(_id)) return false;
    const char* path = url.c_str() + _id.size();
    if (int type; std::sscanf(path, "://request/%9d", &type) == 1) {
        delegate.onRequest(type);
        return true;
    }
    Response response;
    int length = 0;
    if (std::sscanf(path, "://response/%9d/%9d%n", &response.type, &response.code, &length) != 2) return false;
    if (path[length] == '/') response.error = path + length + 1;
    delegate.onResponse(response);
    return true;
}

}
