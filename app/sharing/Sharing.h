#pragma once

#include "app/Config.h"
#include "app/sharing/SDKManager.h"
#include "engine/base/Current.h"
#include "platform/Phone.h"

namespace app {

/// The three services that a game can share to. Scripts call them, and they respond by URLs.
class Sharing : public cc::Current<Sharing> {
public:
    Sharing(const Config& config, platform::Phone& phone);

    static void addNativeMethods();   // of the classes TLScriptAPI, WXScriptAPI and WBScriptAPI
    bool handleOpenURL(const std::string& url);

private:
    template<auto service> static void addScriptAPI(const std::string& className);

    TLAPIManager _tesselLibrary;
    TLSDKManager _tessel;
    WXSDKManager _chat;
    WBSDKManager _microblog;
};

}
