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

void TLSDKManager::shareText(const ShareArguments& arguments)
{
    SendMessageToTLReq request;
    request.bText = true;
    request.text = arguments.text;
    request.scene = arguments.scene;
    TLApi::sendReq(request);
}

void TLSDKManager::shareImage(const ShareArguments& arguments)
{
    auto object = std::make_unique<TLImageObject>();
    object->imageData = arguments.file();

    SendMessageToTLReq request;
    request.message.emplace().mediaObject = std::move(object);
    if (const auto image = arguments.image()) request.message->thumbData = image->thumbnail();
    request.comment = arguments.comment;
    request.scene = arguments.scene;
    TLApi::sendReq(request);
}

void TLSDKManager::onReceiveRequest(const TLBaseReq& request)
{
    NativeCall::call("onTLRequest", {std::to_string(request.type)});
}

void TLSDKManager::onReceiveResponse(const TLBaseResp& response)
{
    reportResponse("onTLResponse", response.type, response.code, response.errDescription);
}

void WXSDKManager::shareText(const ShareArguments& arguments)
{
    _library.send({.isTextOnly = true, .scene = arguments.scene, .text = arguments.text});
}

void WXSDKManager::shareImage(const ShareArguments& arguments)
{
    platform::ChatLibrary::Request request{.scene = arguments.scene};
    if (const auto image = arguments.image()) {
        request.image = image->jpeg(0.6f);
        request.thumbnail = image->thumbnail();
    }
    _library.send(request);
}

void WXSDKManager::onRequest(int type) { NativeCall::call("onWXRequest", {std::to_string(type)}); }

void WXSDKManager::onResponse(const platform::ChatLibrary::Response& response)
{
    reportResponse("onWXResponse", response.type, response.code, response.error);
}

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
