#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

namespace platform {

/// Where players buy things. It answers on the main thread, and never before the call that asked has returned.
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
        std::string receipt{};   // of a purchase
    };
    using Observer = std::function<void(std::span<const Transaction> updated)>;

    virtual ~Store() = default;

    /// A request that doesn't reach the store is never answered.
    virtual void requestProduct(const std::string& productId, std::function<void(const Products&)> onResponse) = 0;
    virtual void setObserver(Observer observer) = 0;   // it also hears of what was left unfinished before

    // These may have to wait for a disk. Any thread may call them, but only one at a time.
    virtual void addPayment(const Payment& payment) = 0;
    virtual void restoreCompletedTransactions() = 0;
    virtual void finishTransaction(const Transaction& transaction) = 0;
};

}
