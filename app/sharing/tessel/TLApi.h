#pragma once

#include "app/sharing/tessel/TLAPIManager.h"

namespace app {

/// The functions of the Tessel library that an application needs.
struct TLApi {
    static bool registerApp(const std::string& appID) { return manager().registerApp(appID); }   // call it first

    static bool isTLAppInstalled() { return manager().canOpen("tessel"); }
    static bool isTLAppSupportApi() { return manager().canOpen(TLAPIManager::tesselID); }
    static bool isTLAppSupportOAuth() { return manager().canOpen("tesseloauth"); }
    static bool isTLAppSupportFav() { return manager().canOpen("tesselfav"); }
    static bool openTLApp() { return manager().open("tessel"); }

    static bool sendReq(TLBaseReq& request) { return manager().sendReq(request); }
    static bool sendResp(TLBaseResp& response) { return manager().sendResp(response); }
    static bool handleOpenURL(const std::string& url, TLApiDelegate& delegate)
    {
        return manager().handleOpenURL(url, delegate);
    }

private:
    static TLAPIManager& manager() { return TLAPIManager::sharedManager(); }
};

}
