#pragma once

#include "app/sharing/ShareArguments.h"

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

}
