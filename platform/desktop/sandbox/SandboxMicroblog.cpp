#include "platform/desktop/sandbox/SandboxMicroblog.h"

#include <cstdio>

namespace platform {

bool SandboxMicroblog::registerApp(const std::string& key)
{
    _scheme = key.empty() ? "" : "wb" + key + "://";
    return !_scheme.empty();
}

bool SandboxMicroblog::send(const Request& request)
{
    if (_scheme.empty())
        return std::fprintf(stderr, "sandbox: initSDK must be called before sharing to microblog\n"), false;
    const bool isShared = _sandbox.receive("microblog", {request.text, request.image}).code == 0;
    const bool hasLoggedIn = isShared && request.accessToken.empty();
    _sandbox.openGame(_scheme + (hasLoggedIn ? "sent/sandbox" : "sent"));
    return true;
}

bool SandboxMicroblog::handleOpenURL(const std::string& url, const std::function<void(const Response&)>& onResponse)
{
    if (_scheme.empty())
        return std::fprintf(stderr, "sandbox: microblog ignores links until initSDK is called\n"), false;
    if (!url.starts_with(_scheme)) return false;
    const std::string path = url.substr(_scheme.size());
    const std::size_t slash = path.find('/');
    const std::string kind = path.substr(0, slash);

    Response response;
    if (kind == "authorized") response.kind = Response::Kind::authorization;
    if (kind == "sent") response.kind = Response::Kind::sendMessage;
    if (slash != path.npos) response.accessToken = path.substr(slash + 1);
    onResponse(response);
    return true;
}

}
