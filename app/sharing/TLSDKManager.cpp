#include "app/sharing/TLSDKManager.h"

#include "app/NativeCall.h"

namespace app {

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

}
