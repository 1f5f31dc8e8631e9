#pragma once

#include "app/sharing/SDKManager.h"
#include "app/sharing/tessel/TLApi.h"

namespace app {

/// Shares to Tessel.
class TLSDKManager : public SDKManager, TLApiDelegate {
public:
    using SDKManager::SDKManager;

    bool initSDK() override { return TLApi::registerApp(getAppId()); }
    void shareText(const ShareArguments& arguments) override;
    void shareImage(const ShareArguments& arguments) override;
    bool handleOpenURL(const std::string& url) override { return TLApi::handleOpenURL(url, *this); }

private:
    void onReceiveRequest(const TLBaseReq& request) override;
    void onReceiveResponse(const TLBaseResp& response) override;
};

}
