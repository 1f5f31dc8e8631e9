#pragma once

#include "app/Singleton.h"
#include "app/store/ZuvIzuzo.h"

namespace app {

/// The purchase that was started last.
struct packagedInfo {
    std::string productId, extra, quantity, accountName;
    std::string sn;        // a serial number, by which the game's own server tells purchases apart
    std::string receipt;   // of the last one that succeeded
    std::string rt;        // this store has none
};

/// The scripts' side of buying: keeps what they ask about later, and calls `onVerifyCheck` and `onRestoreProduct`.
class CIAPMgr : public Singleton<CIAPMgr> {
public:
    CIAPMgr(platform::Store& store, platform::System& system, platform::Storage& storage)
        : _system(system), _shop(*this, store, system, storage)
    {}

    void initStore();
    void buyTool(std::string productId, std::string extra, std::string quantity, std::string accountName);
    void restoreProducts() { _shop.restoreProducts(); }
    void finishErrands() { _shop.finishErrands(); }

    static constexpr char failure[] = "0";
    /// Takes a receipt, or `failure`. False while the scripts have no function that could hear of it.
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
