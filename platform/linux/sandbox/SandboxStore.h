#pragma once

#include "platform/Store.h"
#include "platform/linux/sandbox/Sandbox.h"

namespace platform {

/// Gives away what the game's sandbox.json lists. Its receipts say that nothing was paid.
class SandboxStore : public Store {
public:
    explicit SandboxStore(const Sandbox& sandbox) : _sandbox(sandbox) {}

    void requestProduct(const std::string& productId, std::function<void(const Products&)> onResponse) override;
    void setObserver(Observer observer) override;
    void addPayment(const Payment& payment) override;
    void restoreCompletedTransactions() override;
    void finishTransaction(const Transaction& transaction) override;

private:
    Transaction settle(const Payment& payment) const;
    std::filesystem::path ledger() const { return _sandbox.folder() / "receipts.txt"; }   // one a line
    void announce(const Transaction& transaction);

    const Sandbox& _sandbox;
    Observer _observer;
    std::vector<Transaction> _unfinished;
};

}
