#include "app/store/ZuvIzuzo.h"

#include "app/Digests.h"
#include "app/store/CIAPMgr.h"
#include "engine/base/Log.h"

#include <algorithm>

using platform::Store;

namespace app {

void ZuvIzuzo::initStore()
{
    _store.setObserver([this](std::span<const Store::Transaction> updated) {
        for (auto& transaction : updated) updatedTransaction(transaction);
    });
}

void ZuvIzuzo::validateProductIdentifiers(const std::string& productId, int quantity, const std::string& accountName)
{
    // The request has its own copy of the payment, because another purchase may start before the response.
    const Store::Payment payment{productId, quantity, hashedValueForAccountName(accountName)};
    _store.requestProduct(productId, [this, payment](auto& products) { didReceiveResponse(products, payment); });
    cc::log("vsender  ----------------------------------");   // all versions log this text, so keep it as it is
}

void ZuvIzuzo::restoreProducts()
{
    _storeJobs.run([this](auto) { _store.restoreCompletedTransactions(); });
}

void ZuvIzuzo::finishPurchases()
{
    _storeJobs.waitUntilIdle();
    finishTransactions();
}

std::string ZuvIzuzo::hashedValueForAccountName(const std::string& name)
{
    std::string hash = sha256(name);
    for (std::size_t at = 8; at < hash.size(); at += 9) hash.insert(at, 1, '-');
    return hash;
}

void ZuvIzuzo::didReceiveResponse(const Store::Products& products, Store::Payment payment)
{
    cc::log("in delegete callbace!!!!!!");   // all versions log this text, so keep it as it is
    for (auto& id : products.valid) cc::log("valid product id %s", id.c_str());
    for (auto& id : products.invalid) {
        cc::log("invalid product id %s", id.c_str());
        showAlert("交易失败", "该商品不存在！");
        _manager.onCheckDone(CIAPMgr::failure);
    }
    if (products.valid.size() != 1) return;
    payment.productId = products.valid.front();
    _storeJobs.run([this, payment](auto) { _store.addPayment(payment); });
}

void ZuvIzuzo::updatedTransaction(const Store::Transaction& transaction)
{
    if (!_reportedIds.contains(transaction.id) && !report(transaction)) return;
    _reportedIds.insert(transaction.id);
    _storeJobs.run([=, this](auto) {
        _unfinished.push_back(transaction);
        finishTransactions();
    });
}

bool ZuvIzuzo::report(const Store::Transaction& transaction)
{
    using enum Store::Transaction::State;
    const std::string& product = transaction.payment.productId;
    switch (transaction.state) {
    case purchased:
        showAlert("恭喜", "交易成功！");
        if (_manager.onCheckDone(transaction.receipt)) return true;
        cc::log(
            "There is no function onVerifyCheck yet: the purchase of '%s' is reported again after the next initStore",
            product.c_str());
        return false;
    case failed:
        showAlert("交易失败", "请重新购买");
        _manager.onCheckDone(CIAPMgr::failure);
        return true;
    case restored: _manager.onRestoreProduct(product); return true;
    case purchasing:
    case deferred: break;
    }
    return false;
}

/// Finishes a transaction only after the settings are saved to disk, with everything that scripts have given the player
/// for it. Until then, the store would send the transaction again at the next start.
void ZuvIzuzo::finishTransactions()
{
    if (_unfinished.empty() || !_storage.flush()) return;
    for (auto& transaction : std::exchange(_unfinished, {})) _store.finishTransaction(transaction);
}

}
