#pragma once

#include "platform/Store.h"
#include "platform/System.h"

namespace app {

class CIAPMgr;

/// The store's side of buying: asks for a product, pays for it, and tells the player and the manager how it went.
class ZuvIzuzo {
public:
    ZuvIzuzo(CIAPMgr& manager, platform::Store& store, platform::System& system)
        : _manager(manager), _store(store), _system(system)
    {}

    void initStore();
    /// Buys the product if the store has it.
    void validateProductIdentifiers(const std::string& productId, int quantity, const std::string& accountName);
    void restoreProducts() { _store.restoreCompletedTransactions(); }

    /// Lets the store tell players apart without learning their names.
    static std::string hashedValueForAccountName(const std::string& name);

private:
    void didReceiveResponse(const platform::Store::Products& products, platform::Store::Payment payment);
    void updatedTransaction(const platform::Store::Transaction& transaction);
    void showAlert(const char* title, const char* message) { _system.showAlert(title, message, "关闭"); }

    CIAPMgr& _manager;
    platform::Store& _store;
    platform::System& _system;
};

}
