#pragma once

#include "app/sharing/SDKManager.h"

namespace app {

/// Shares to the chat service.
class WXSDKManager : public SDKManager, platform::ChatLibrary::Delegate {
public:
    WXSDKManager(std::string appId, platform::ChatLibrary& library) : SDKManager(std::move(appId)), _library(library) {}

    bool initSDK() override { return _library.registerApp(getAppId()); }
    void shareText(const ShareArguments& arguments) override;
    void shareImage(const ShareArguments& arguments) override;
    bool handleOpenURL(const std::string& url) override { return _library.handleOpenURL(url, *this); }

private:
    void onRequest(int type) override;
    void onResponse(const platform::ChatLibrary::Response& response) override;

    platform::ChatLibrary& _library;
};

}
