#pragma once

#include "app/sharing/tessel/SDKExceptionLogger.h"
#include "app/sharing/tessel/TLDelegates.h"
#include "engine/base/Current.h"
#include "platform/Phone.h"

namespace app {

/// Exchanges messages between Tessel and another application, and can be used on either side. The sender puts a message
/// on the pasteboard and opens a URL of the receiver, which then reads the message.
class TLAPIManager : public cc::Current<TLAPIManager> {
public:
    static constexpr char tesselID[] = "tesselopenapi";
    static constexpr char reservedKey[] =
        "00000000-0000-0000-0000-000000000000";   // Tessel itself registers with this ID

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

    /// The delegate gets the data of all applications that it doesn't know yet.
    void setCacheDelegate(TLAppCacheDelegate* delegate);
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
