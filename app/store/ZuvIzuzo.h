#pragma once

#include "platform/Platform.h"
#include "platform/Store.h"
#include "platform/System.h"

namespace app {

class CIAPMgr;

/// The store's side of buying: asks for a product, pays for it, and tells the player and the manager how it went.
class ZuvIzuzo {
public:
    ZuvIzuzo(CIAPMgr& manager, platform::Store& store, platform::System& system, platform::Storage& storage)
        : _manager(manager), _store(store), _system(system), _storage(storage)
    {}
    ~ZuvIzuzo() { finishDelivered(); }

    void initStore();
    /// Buys the product if the store has it.
    void validateProductIdentifiers(const std::string& productId, int quantity, const std::string& accountName);
    void restoreProducts() { _store.restoreCompletedTransactions(); }

    /// Lets the store tell players apart without learning their names.
    static std::string hashedValueForAccountName(const std::string& name);

private:
    void didReceiveResponse(const platform::Store::Products& products, platform::Store::Payment payment);
    void updatedTransaction(const platform::Store::Transaction& transaction);
    void deliver(const platform::Store::Transaction& purchase);
    /// Only once the settings are on disk, and what the scripts gave for the purchase with them. Until then the store
    /// would bring it again at the next start.
    void finishDelivered();
    void showAlert(const char* title, const char* message) { _system.showAlert(title, message, "关闭"); }

    CIAPMgr& _manager;
    platform::Store& _store;
    platform::System& _system;
    platform::Storage& _storage;
    std::vector<platform::Store::Transaction> _delivered;   // purchases that the scripts know, but not the disk
};

}
