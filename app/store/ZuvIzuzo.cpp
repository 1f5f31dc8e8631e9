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
    // The payment goes along with the request: another purchase may start before the answer is here.
    const Store::Payment payment{productId, quantity, hashedValueForAccountName(accountName)};
    _store.requestProduct(productId, [this, payment](auto& products) { didReceiveResponse(products, payment); });
    cc::log("vsender  ----------------------------------");
}

std::string ZuvIzuzo::hashedValueForAccountName(const std::string& name)
{
    std::string hash = sha256(name);
    for (std::size_t at = 8; at < hash.size(); at += 9) hash.insert(at, 1, '-');
    return hash;
}

void ZuvIzuzo::didReceiveResponse(const Store::Products& products, Store::Payment payment)
{
    cc::log("in delegete callbace!!!!!!");
    for (auto& id : products.valid) cc::log("valid product id %s", id.c_str());
    for (auto& id : products.invalid) {
        cc::log("invalid product id %s", id.c_str());
        showAlert("交易失败", "该商品不存在！");
        _manager.onCheckDone(CIAPMgr::failure);
    }
    if (products.valid.size() != 1) return;
    payment.productId = products.valid.front();
    _store.addPayment(payment);
}

void ZuvIzuzo::updatedTransaction(const Store::Transaction& transaction)
{
    using enum Store::Transaction::State;
    switch (transaction.state) {
    case purchased: return deliver(transaction);
    case failed:
        showAlert("交易失败", "请重新购买");
        _manager.onCheckDone(CIAPMgr::failure);
        break;
    case restored: _manager.onRestoreProduct(transaction.payment.productId); break;
    case purchasing:
    case deferred: return;
    }
    _store.finishTransaction(transaction);   // last: the store brings again what a crash has kept from the scripts
}

void ZuvIzuzo::deliver(const Store::Transaction& purchase)
{
    if (std::ranges::find(_delivered, purchase.id, &Store::Transaction::id) == _delivered.end()) {
        showAlert("恭喜", "交易成功！");
        if (!_manager.onCheckDone(purchase.receipt))
            return cc::log("There is no onVerifyCheck yet: the purchase of '%s' comes again after the next initStore",
                purchase.payment.productId.c_str());
        _delivered.push_back(purchase);
    }
    finishDelivered();
}

void ZuvIzuzo::finishDelivered()
{
    if (_delivered.empty() || !_storage.flush()) return;
    for (auto& purchase : std::exchange(_delivered, {})) _store.finishTransaction(purchase);
}

}
