#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

namespace platform {

/// The store of the phone, in which players buy products. Its replies come on the main thread, and always after the
/// function that requested them has returned.
class Store {
public:
    struct Products {
        std::vector<std::string> valid, invalid;   // their ids
    };
    struct Payment {
        std::string productId;
        int quantity = 1;
        std::string applicationUsername{};
    };
    struct Transaction {
        enum class State { purchasing, purchased, failed, restored, deferred };

        std::string id;
        State state = State::purchasing;
        Payment payment;
        std::string receipt{};   // empty unless the state is `purchased`
    };
    using Observer = std::function<void(std::span<const Transaction> updated)>;

    virtual ~Store() = default;

    /// If the store can't be reached, `onResponse` is never called.
    virtual void requestProduct(const std::string& productId, std::function<void(const Products&)> onResponse) = 0;
    virtual void setObserver(Observer observer) = 0;   // also gets the unfinished transactions of earlier runs

    // These may have to wait for a disk. Any thread may call them, but only one at a time.
    virtual void addPayment(const Payment& payment) = 0;
    virtual void restoreCompletedTransactions() = 0;
    virtual void finishTransaction(const Transaction& transaction) = 0;
};

}
