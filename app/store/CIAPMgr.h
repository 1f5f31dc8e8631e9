#pragma once

#include "app/store/ZuvIzuzo.h"
#include "engine/base/Current.h"

namespace app {

/// The data of the purchase that was started last.
struct packagedInfo {
    std::string productId, extra, quantity, accountName;
    std::string sn;        // a serial number that identifies the purchase for the game's own server
    std::string receipt;   // of the last successful purchase
    std::string rt;        // always empty in this store
};

/// Lets scripts buy from the store. Keeps the data of purchases for them, and calls their functions `onVerifyCheck` and
/// `onRestoreProduct`.
class CIAPMgr : public cc::Current<CIAPMgr> {
public:
    CIAPMgr(platform::Store& store, platform::System& system, platform::Storage& storage)
        : _system(system), _shop(*this, store, system, storage)
    {
        makeCurrent();
    }

    void initStore();
    void buyTool(std::string productId, std::string extra, std::string quantity, std::string accountName);
    void restoreProducts() { _shop.restoreProducts(); }
    void finishPurchases() { _shop.finishPurchases(); }

    static constexpr char failure[] = "0";
    /// `result` is a receipt, or `failure`. Returns false if the scripts have no function `onVerifyCheck` yet.
    bool onCheckDone(const std::string& result);
    void onRestoreProduct(const std::string& productId);

    const packagedInfo& getProductInfo() const { return _info; }
    const std::string& getSN() const { return _info.sn; }
    const std::string& getRecepit() const { return _info.receipt; }
    const std::string& getRt() const { return _info.rt; }

private:
    platform::System& _system;
    ZuvIzuzo _shop;
    packagedInfo _info;
};

}
