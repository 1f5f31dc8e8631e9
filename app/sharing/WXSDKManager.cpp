#include "app/sharing/WXSDKManager.h"

#include "app/NativeCall.h"

namespace app {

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

}
