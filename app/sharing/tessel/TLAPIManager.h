#pragma once

#include "app/Singleton.h"
#include "app/sharing/tessel/SDKExceptionLogger.h"
#include "app/sharing/tessel/TLDelegates.h"
#include "platform/Phone.h"

namespace app {

/// Exchanges messages with Tessel, or for Tessel with the other applications. The sender leaves a message on the
/// pasteboard and opens the receiver by a URL, which takes it from there.
class TLAPIManager : public Singleton<TLAPIManager> {
public:
    static constexpr char tesselID[] = "tesselopenapi";
    static constexpr char reservedKey[] =
        "00000000-0000-0000-0000-000000000000";   // with which Tessel itself registers

    TLAPIManager(const Config& config, platform::Phone& phone);
    static TLAPIManager& sharedManager() { return *getInstance(); }

    bool registerApp(const std::string& id);
    const std::string& appID() const { return _appID; }
    bool isTesselApp() const { return _isTesselApp; }

    bool canOpen(const std::string& scheme) const;
    bool open(const std::string& scheme);
    bool sendReq(TLBaseReq& request) { return send(request, true); }
    bool sendResp(TLBaseResp& response) { return send(response, false); }
    bool handleOpenURL(const std::string& url, TLApiDelegate& delegate);

    void setCacheDelegate(TLAppCacheDelegate* delegate);   // which gets what it doesn't have yet
    std::optional<TLShareAppInfo> infoFromAppID(const std::string& id);

    void log(const std::string& reason, const TLObject* related, bool fromWap = false);   // reports a failure

private:
    bool send(TLMessage& message, bool withAppInfo);
    void setMessageToPasteBoard(TLMessage& message, bool withAppInfo);
    std::unique_ptr<TLMessage> getMessageFromPasteBoard();
    platform::Dictionary getAppRegisterInfoDic() const;
    void saveAppInfos();
    platform::Dictionary readRecord() const;

    Config _config;
    platform::Pasteboard& _pasteboard;
    platform::Applications& _applications;
    SDKExceptionLogger _logger;

    std::string _appID;
    bool _isTesselApp = false;
    TLAppCacheDelegate* _cacheDelegate = nullptr;
};

}
