#pragma once

#include "engine/base/JobQueue.h"
#include "platform/Platform.h"
#include "platform/Store.h"
#include "platform/System.h"

#include <set>

namespace app {

class CIAPMgr;

/// Buys from the store: requests a product, pays for it, and reports the result to the player and to the manager.
class ZuvIzuzo {
public:
    ZuvIzuzo(CIAPMgr& manager, platform::Store& store, platform::System& system, platform::Storage& storage)
        : _manager(manager), _store(store), _system(system), _storage(storage)
    {}
    ~ZuvIzuzo() { finishPurchases(); }

    void initStore();
    /// Buys the product if the store has it.
    void validateProductIdentifiers(const std::string& productId, int quantity, const std::string& accountName);
    void restoreProducts();
    void finishPurchases();   // waits until all purchases so far are saved to disk

    /// The store can distinguish players by this hash, without knowing their names.
    static std::string hashedValueForAccountName(const std::string& name);

private:
    void didReceiveResponse(const platform::Store::Products& products, platform::Store::Payment payment);
    void updatedTransaction(const platform::Store::Transaction& transaction);
    bool report(const platform::Store::Transaction& transaction);   // false if the store has to send it again
    void finishTransactions();
    void showAlert(const char* title, const char* message) { _system.showAlert(title, message, "关闭"); }

    CIAPMgr& _manager;
    platform::Store& _store;
    platform::System& _system;
    platform::Storage& _storage;
    std::set<std::string> _reportedIds;   // IDs of the transactions that scripts were notified of in this run
    /// Transactions that scripts were notified of, but that aren't finished in the store yet. Only the thread of
    /// _storeJobs uses them.
    std::vector<platform::Store::Transaction> _unfinished;
    cc::JobQueue _storeJobs{"Store"};   // on a thread of its own, because a purchase waits for the disk six times
};

}
