#include "app/sharing/WBSDKManager.h"

namespace app {

bool WBSDKManager::handleOpenURL(const std::string& url)
{
    using Response = platform::MicroblogLibrary::Response;
    return _library.handleOpenURL(url, [this](const Response& response) {
        if (response.kind == Response::Kind::authorization) _wbtoken = response.accessToken.value_or("");
        if (response.kind == Response::Kind::sendMessage) _wbtoken = response.accessToken.value_or(_wbtoken);
    });
}

void WBSDKManager::send(const std::optional<std::string>& text, const std::optional<platform::Bytes>& image)
{
    _library.send(
        {.text = text, .image = image, .redirectURI = getOAuthCallbackURL(), .scope = "all", .accessToken = _wbtoken});
}

}
