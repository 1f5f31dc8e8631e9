#include "platform/desktop/sandbox/SandboxStore.h"

#include "platform/System.h"
#include "platform/desktop/sandbox/Json.h"

#include <rapidjson/writer.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <set>
#include <sstream>

namespace platform {

namespace {

using Outcome = Sandbox::Product::Outcome;
using State = Store::Transaction::State;

/// Describes a transaction in a line of JSON. If it is a purchase, this is also its receipt.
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

/// Reads all transactions of a file, except for damaged lines.
std::vector<Store::Transaction> readTransactions(const std::string& file)
{
    std::vector<Store::Transaction> transactions;
    std::istringstream lines(readFile(file).value_or(""));
    for (std::string line; std::getline(lines, line);) {
        const auto json = parseJson(line);
        const auto text = [&](const char* name) {
            const auto& value = member(json, name);
            return value.IsString() ? value.GetString() : "";
        };
        const auto number = [&](const char* name, int usual) {
            const auto& value = member(json, name);
            return value.IsInt() ? value.GetInt() : usual;
        };
        Store::Transaction transaction{text("transaction"), State(number("state", int(State::purchased))),
            {text("product"), number("quantity", 1), text("account")}};
        if (transaction.state == State::purchased) transaction.receipt = line;
        if (!transaction.id.empty()) transactions.push_back(std::move(transaction));
    }
    return transactions;
}

bool complain(const std::filesystem::path& file)
{
    std::fprintf(stderr, "%s: %s\n", file.c_str(), std::strerror(errno));
    return false;
}

bool write(
    const std::filesystem::path& file, const std::string& lines, Durability durability = Durability::survivesPowerCut)
{
    std::error_code ignored;
    create_directories(file.parent_path(), ignored);
    return writeFile(file, {reinterpret_cast<const std::uint8_t*>(lines.data()), lines.size()}, durability) ||
           complain(file);
}

}

SandboxStore::SandboxStore(const Sandbox& sandbox) : _sandbox(sandbox), _unfinished(readTransactions(queue()))
{
    for (auto& transaction : _unfinished) record(transaction);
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
        if (const auto left = unfinished(); !left.empty()) _observer(left);
    });
}

void SandboxStore::addPayment(const Payment& payment) { add(settle(payment)); }

void SandboxStore::restoreCompletedTransactions()
{
    std::set<std::string> seen;
    for (auto& purchase : readTransactions(ledger())) {
        const std::string& id = purchase.payment.productId;
        if (!seen.insert(id).second) continue;
        const auto product = _sandbox.product(id);
        if (!product || !product->isRestorable) continue;
        add({makeUUID(), State::restored, {id}});
    }
}

void SandboxStore::finishTransaction(const Transaction& transaction)
{
    if (!record(transaction)) return;   // without a receipt it couldn't be restored, so it stays unfinished
    auto left = unfinished();
    std::erase_if(left, [&](const Transaction& other) { return other.id == transaction.id; });
    setUnfinished(left);
    save(left, Durability::survivesCrash);   // at once: if the game is killed before, it gets the purchase again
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

bool SandboxStore::record(const Transaction& transaction) const
{
    if (transaction.state != State::purchased) return true;
    const auto before = readFile(ledger());
    if (!before && errno != ENOENT) return complain(ledger());
    std::string receipts = before.value_or("");
    if (receipts.find(transaction.id) != receipts.npos) return true;
    if (!receipts.empty() && !receipts.ends_with('\n')) receipts += '\n';   // the last line may be incomplete
    return write(ledger(), receipts + transaction.receipt + '\n');
}

void SandboxStore::add(Transaction transaction)
{
    auto all = unfinished();
    all.push_back(transaction);
    const bool isKept = save(all, Durability::survivesPowerCut);
    if (transaction.state == State::purchased && isKept) {
        record(transaction);
        std::fprintf(stderr, "sandbox: %d of '%s' given away; no money has moved\n", transaction.payment.quantity,
            transaction.payment.productId.c_str());
    } else if (transaction.state == State::purchased) {   // it can't be saved, and the next run wouldn't know it
        all.back().state = transaction.state = State::failed;
    }
    setUnfinished(std::move(all));   // after saving, or a new observer could get a purchase that then fails
    announce(transaction);
}

void SandboxStore::announce(const Transaction& transaction)
{
    _sandbox.later([this, transaction] {
        // A new observer may already have got the transaction and finished it.
        const auto left = unfinished();
        if (std::ranges::find(left, transaction.id, &Transaction::id) == left.end()) return;
        if (_observer) _observer({&transaction, 1});
        else std::fprintf(stderr, "sandbox: the game gets no purchases until it calls initStore\n");
    });
}

std::vector<Store::Transaction> SandboxStore::unfinished() const
{
    std::lock_guard lock(_mutex);
    return _unfinished;
}

void SandboxStore::setUnfinished(std::vector<Transaction> transactions)
{
    std::lock_guard lock(_mutex);
    _unfinished = std::move(transactions);
}

bool SandboxStore::save(const std::vector<Transaction>& transactions, Durability durability) const
{
    std::string lines;
    for (auto& transaction : transactions) lines += lineOf(transaction) + '\n';
    return write(queue(), lines, durability);
}

}
