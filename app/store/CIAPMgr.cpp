#include "app/store/CIAPMgr.h"

#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "script/bind/Callback.h"

namespace app {

void CIAPMgr::initStore()
{
    _shop.initStore();
    _system.keepScreenAwake();
}

void CIAPMgr::buyTool(std::string productId, std::string extra, std::string quantity, std::string accountName)
{
    _info.productId = std::move(productId);
    _info.extra = std::move(extra);
    _info.quantity = std::move(quantity);
    _info.accountName = std::move(accountName);
    _info.sn = platform::makeUUID();
    _shop.validateProductIdentifiers(_info.productId, cc::Value(_info.quantity).asInt(), _info.accountName);
}

bool CIAPMgr::onCheckDone(const std::string& result)
{
    const bool isBought = result != failure;
    if (isBought) _info.receipt = result;
    script::Call check("onVerifyCheck");
    if (check && !check.run(isBought ? _info.sn : result) && isBought)
        cc::log("onVerifyCheck has failed, and won't be called again for this purchase: %s", result.c_str());
    return bool(check);
}

void CIAPMgr::onRestoreProduct(const std::string& productId) { script::call("onRestoreProduct", productId); }

}
