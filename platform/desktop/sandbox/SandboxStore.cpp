#include "platform/desktop/sandbox/SandboxStore.h"

#include "platform/System.h"

#include <rapidjson/pointer.h>
#include <rapidjson/writer.h>

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <set>

namespace platform {

namespace {

using Outcome = Sandbox::Product::Outcome;
using State = Store::Transaction::State;

/// A line of JSON, which is also the receipt of a purchase.
std::string lineOf(const Store::Transaction& transaction)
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
    json.Key("state"), json.Int(int(transaction.state));
    json.EndObject();
    return text.GetString();
}

std::vector<Store::Transaction> readTransactions(const std::filesystem::path& file)
{
    std::vector<Store::Transaction> transactions;
    std::ifstream lines(file);
    for (std::string line; std::getline(lines, line);) {
        rapidjson::Document json;
        json.Parse<rapidjson::kParseIterativeFlag>(line.c_str());
        const auto text = [&](const char* path) {
            const auto* value = rapidjson::Pointer(path).Get(json);
            return value && value->IsString() ? value->GetString() : "";
        };
        const auto number = [&](const char* path) {
            const auto* value = rapidjson::Pointer(path).Get(json);
            return value && value->IsInt() ? value->GetInt() : int(State::purchased);
        };
        Store::Transaction transaction{
            text("/transaction"), State(number("/state")), {text("/product"), number("/quantity"), text("/account")}};
        if (transaction.state == State::purchased) transaction.receipt = line;
        if (!transaction.id.empty()) transactions.push_back(std::move(transaction));
    }
    return transactions;
}

}

SandboxStore::SandboxStore(const Sandbox& sandbox) : _sandbox(sandbox), _unfinished(readTransactions(queue())) {}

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

void SandboxStore::addPayment(const Payment& payment)
{
    const Transaction transaction = settle(payment);
    announce(transaction);   // first: a game that dies now is to hear of it, too
    if (transaction.state == State::purchased) record(transaction);
}

void SandboxStore::restoreCompletedTransactions()
{
    std::set<std::string> seen;
    for (auto& purchase : readTransactions(ledger())) {
        const std::string& id = purchase.payment.productId;
        if (!seen.insert(id).second) continue;
        if (const auto product = _sandbox.product(id); product && product->isRestorable)
            announce({makeUUID(), State::restored, {id}});
    }
}

void SandboxStore::finishTransaction(const Transaction& transaction)
{
    std::erase_if(_unfinished, [&](const Transaction& other) { return other.id == transaction.id; });
    saveUnfinished();
}

Store::Transaction SandboxStore::settle(const Payment& payment) const
{
    Transaction transaction{makeUUID(), State::failed, payment};
    const auto product = _sandbox.product(payment.productId);
    const Outcome outcome = product && payment.quantity > 0 ? product->outcome : Outcome::failed;
    if (outcome == Outcome::deferred) transaction.state = State::deferred;
    if (outcome == Outcome::purchased) {
        transaction.state = State::purchased;
        transaction.receipt = lineOf(transaction);
    }
    return transaction;
}

void SandboxStore::record(const Transaction& transaction) const
{
    if (!(std::ofstream(ledger(), std::ios::app) << transaction.receipt << std::endl))
        std::fprintf(stderr, "%s: can't be written\n", ledger().c_str());
    const auto& [id, quantity, account] = transaction.payment;
    std::fprintf(stderr, "sandbox: %d of '%s' given away; no money has moved\n", quantity, id.c_str());
}

void SandboxStore::announce(const Transaction& transaction)
{
    _unfinished.push_back(transaction);
    saveUnfinished();
    _sandbox.later([this, transaction] {
        if (std::ranges::find(_unfinished, transaction.id, &Transaction::id) == _unfinished.end()) return;
        if (_observer) _observer({&transaction, 1});   // unless a newer one was faster, and it is finished
        else std::fprintf(stderr, "sandbox: the game hears of no purchase until it calls initStore\n");
    });
}

void SandboxStore::saveUnfinished() const
{
    std::string lines;
    for (auto& transaction : _unfinished) lines += lineOf(transaction) + '\n';
    std::error_code ignored;
    create_directories(_sandbox.folder(), ignored);
    if (!writeFile(queue(), {reinterpret_cast<const std::uint8_t*>(lines.data()), lines.size()}, Outlasts::process))
        std::fprintf(stderr, "%s: can't be written\n", queue().c_str());
}

}
