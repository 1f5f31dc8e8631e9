#pragma once

#include "engine/base/JobQueue.h"
#include "platform/Platform.h"
#include "platform/Store.h"
#include "platform/System.h"

#include <set>

namespace app {

class CIAPMgr;

/// The store's side of buying: asks for a product, pays for it, and tells the player and the manager how it went.
class ZuvIzuzo {
public:
    ZuvIzuzo(CIAPMgr& manager, platform::Store& store, platform::System& system, platform::Storage& storage)
        : _manager(manager), _store(store), _system(system), _storage(storage)
    {}
    ~ZuvIzuzo() { finishErrands(); }

    void initStore();
    /// Buys the product if the store has it.
    void validateProductIdentifiers(const std::string& productId, int quantity, const std::string& accountName);
    void restoreProducts();
    void finishErrands();   // waits until the disk has what was bought so far

    /// Lets the store tell players apart without learning their names.
    static std::string hashedValueForAccountName(const std::string& name);

private:
    void didReceiveResponse(const platform::Store::Products& products, platform::Store::Payment payment);
    void updatedTransaction(const platform::Store::Transaction& transaction);
    bool tell(const platform::Store::Transaction& transaction);   // false for one that is to come again
    void finishTold();
    void showAlert(const char* title, const char* message) { _system.showAlert(title, message, "关闭"); }

    CIAPMgr& _manager;
    platform::Store& _store;
    platform::System& _system;
    platform::Storage& _storage;
    std::set<std::string> _heard;                      // ids of the transactions that the scripts of this run know
    std::vector<platform::Store::Transaction> _told;   // those that the store still has; only errands touch them
    cc::JobQueue _errands{"Store"};                    // a purchase has to wait for the disk six times
};

}
