#pragma once

#include "app/sharing/ShareArguments.h"
#include "app/sharing/tessel/TLApi.h"

namespace app {

/// Connects scripts with one sharing service. It sends what scripts share, and reports the responses to their function
/// `onNativeCall`.
class SDKManager {
public:
    explicit SDKManager(std::string appId) : _appId(std::move(appId)) {}
    virtual ~SDKManager() = default;

    const std::string& getAppId() const { return _appId; }        // issued by the service for this game
    virtual std::string getUrlPrefix() const { return _appId; }   // of the URLs with the service's responses

    virtual bool initSDK() = 0;
    virtual void shareText(const ShareArguments& arguments) = 0;
    virtual void shareImage(const ShareArguments& arguments) = 0;
    virtual bool handleOpenURL(const std::string& url) = 0;

protected:
    static void reportResponse(
        const char* name, std::int64_t type, std::int64_t code, const std::optional<std::string>& error);

private:
    std::string _appId;
};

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
