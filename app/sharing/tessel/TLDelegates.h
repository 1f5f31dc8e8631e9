// Callbacks from the Tessel library to the application that uses it.
#pragma once

#include "app/sharing/tessel/TLMessages.h"

namespace app {

class TLApiDelegate {
public:
    virtual ~TLApiDelegate() = default;

    virtual void onReceiveRequest(const TLBaseReq& request) = 0;
    virtual void onReceiveResponse(const TLBaseResp& response) = 0;
};

/// The data that Tessel shows about an application that has shared something.
struct TLShareAppInfo {
    std::string appID, appName;
    std::optional<SharedImage> appIcon;
};

/// Implemented by Tessel, to store the data of applications. Each function returns whether the data are stored now.
class TLAppCacheDelegate {
public:
    virtual ~TLAppCacheDelegate() = default;

    virtual bool appInfoCached(const std::string& appID) = 0;
    virtual bool saveAppInfos(const std::vector<TLShareAppInfo>& infos) = 0;
    virtual bool saveAppInfo(const TLShareAppInfo& info) = 0;
};

}
