#include "platform/linux/sandbox/SandboxStore.h"

#include "platform/System.h"

#include <rapidjson/document.h>
#include <rapidjson/writer.h>

#include <cstdio>
#include <fstream>
#include <set>

namespace platform {

namespace {

using Outcome = Sandbox::Product::Outcome;
using State = Store::Transaction::State;

std::string receiptOf(const Store::Transaction& transaction)
{
    rapidjson::StringBuffer text;
    rapidjson::Writer json(text);
    json.StartObject();
    json.Key("sandbox"), json.Bool(true);
    json.Key("paid"), json.Bool(false);
    json.Key("transaction"), json.String(transaction.id.c_str());
    json.Key("product"), json.String(transaction.payment.productId.c_str());
    json.Key("quantity"), json.Int(transaction.payment.quantity);
    json.Key("account"), json.String(transaction.payment.applicationUsername.c_str());
    json.EndObject();
    return text.GetString();
}

std::string productOf(const std::string& receipt)
{
    rapidjson::Document json;
    json.Parse<rapidjson::kParseIterativeFlag>(receipt.c_str());
    return json.IsObject() && json.HasMember("product") && json["product"].IsString() ? json["product"].GetString()
                                                                                      : "";
}

}

void SandboxStore::requestProduct(const std::string& productId, std::function<void(const Products&)> onResponse)
{
    const auto product = _sandbox.product(productId);
    if (product && product->outcome == Outcome::unanswered) return;
    if (!product) std::fprintf(stderr, "sandbox: the game's sandbox.json lists no product '%s'\n", productId.c_str());

    Products products;
    (product ? products.valid : products.invalid).push_back(productId);
    _sandbox.later([onResponse = std::move(onResponse), products] { onResponse(products); });
}

void SandboxStore::setObserver(Observer observer)
{
    _sandbox.later([this, observer = std::move(observer)] {
        _observer = observer;
        if (!_unfinished.empty()) _observer(std::vector(_unfinished));   // a copy: it finishes them
    });
}

void SandboxStore::addPayment(const Payment& payment) { announce(settle(payment)); }

void SandboxStore::restoreCompletedTransactions()
{
    std::set<std::string> seen;
    std::ifstream receipts(ledger());
    for (std::string receipt; std::getline(receipts, receipt);) {
        const std::string id = productOf(receipt);
        if (!seen.insert(id).second) continue;
        if (const auto product = _sandbox.product(id); product && product->isRestorable)
            announce({makeUUID(), State::restored, {id}});
    }
}

void SandboxStore::finishTransaction(const Transaction& transaction)
{
    std::erase_if(_unfinished, [&](const Transaction& other) { return other.id == transaction.id; });
}

Store::Transaction SandboxStore::settle(const Payment& payment) const
{
    Transaction transaction{makeUUID(), State::failed, payment};
    const auto product = _sandbox.product(payment.productId);
    const Outcome outcome = product && payment.quantity > 0 ? product->outcome : Outcome::failed;
    if (outcome == Outcome::deferred) transaction.state = State::deferred;
    if (outcome != Outcome::purchased) return transaction;

    transaction.state = State::purchased;
    transaction.receipt = receiptOf(transaction);
    std::error_code ignored;
    create_directories(_sandbox.folder(), ignored);
    if (!(std::ofstream(ledger(), std::ios::app) << transaction.receipt << std::endl))
        std::fprintf(stderr, "%s: can't be written\n", ledger().c_str());
    std::fprintf(
        stderr, "sandbox: %d of '%s' given away; no money has moved\n", payment.quantity, payment.productId.c_str());
    return transaction;
}

void SandboxStore::announce(const Transaction& transaction)
{
    _sandbox.later([this, transaction] {
        _unfinished.push_back(transaction);
        if (_observer) _observer({&transaction, 1});
        else std::fprintf(stderr, "sandbox: the game hears of no purchase until it calls initStore\n");
    });
}

}
