#pragma once

#include "platform/Store.h"
#include "platform/desktop/sandbox/Sandbox.h"

#include <mutex>

namespace platform {

/// Simulates the store. Players can buy the products in the game's sandbox.json without payment, and the receipts say
/// so. The game gets each transaction again, also in later runs, until it finishes it.
class SandboxStore : public Store {
public:
    explicit SandboxStore(const Sandbox& sandbox);

    void requestProduct(const std::string& productId, std::function<void(const Products&)> onResponse) override;
    void setObserver(Observer observer) override;
    void addPayment(const Payment& payment) override;
    void restoreCompletedTransactions() override;
    void finishTransaction(const Transaction& transaction) override;

private:
    Transaction settle(const Payment& payment) const;
    bool record(const Transaction& transaction) const;   // adds a purchase to the receipts, unless it is already there
    std::filesystem::path ledger() const { return _sandbox.folder() / "receipts.txt"; }    // one receipt a line
    std::filesystem::path queue() const { return _sandbox.folder() / "unfinished.txt"; }   // one transaction a line
    void add(Transaction transaction);
    void announce(const Transaction& transaction);
    std::vector<Transaction> unfinished() const;
    void setUnfinished(std::vector<Transaction> transactions);
    bool save(const std::vector<Transaction>& transactions, Durability durability) const;

    const Sandbox& _sandbox;
    Observer _observer;
    mutable std::mutex _mutex;   // guards _unfinished
    std::vector<Transaction> _unfinished;
};

}
