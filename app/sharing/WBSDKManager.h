#pragma once

#include "app/sharing/SDKManager.h"

namespace app {

/// Shares to the microblog service. Scripts don't get the result.
class WBSDKManager : public SDKManager {
public:
    WBSDKManager(std::string appKey, std::string server, platform::MicroblogLibrary& library)
        : SDKManager(std::move(appKey)), _server(std::move(server)), _library(library)
    {}

    std::string getUrlPrefix() const override { return "wb" + getAppId(); }
    std::string getOAuthCallbackURL() const { return _server + "/oauth2/default.html"; }
    const std::string& getToken() const { return _wbtoken; }

    bool initSDK() override { return _library.registerApp(getAppId()); }
    void shareText(const ShareArguments& arguments) override { send(arguments.text, std::nullopt); }
    void shareImage(const ShareArguments& arguments) override { send(arguments.comment, arguments.file()); }
    bool handleOpenURL(const std::string& url) override;

private:
    void send(const std::optional<std::string>& text, const std::optional<platform::Bytes>& image);

    std::string _server;
    platform::MicroblogLibrary& _library;
    std::string _wbtoken;   // saves the player another login; never written to disk
};

}
