#include "app/store/CIAPMgr.h"
#include "app/store/ZuvIzuzoModule.h"
#include "platform/linux/LinuxStorage.h"
#include "tests/app/TestPhone.h"

#include <gtest/gtest.h>

#include <thread>

using test::contains;
using test::holds;

namespace {

struct Store : testing::Test {
    Store()
    {
        phone.folder.write("sandbox.json", R"({"products": {"coins": {}, "castle": {"restorable": true},
            "moat": {"restorable": true}, "hat": {"outcome": "failed"}, "pony": {"outcome": "deferred"},
            "moon": {"outcome": "unanswered"}, "typo": {"outcome": "faild"}, "number": 1}})");
        cc::LuaEngine::getInstance();
        app::init_ZuvIzuzo();
        holds(R"lua(
            store, heard = _ZuvIzuzo, {}
            function onVerifyCheck(sn) heard[#heard + 1] = sn == store.getSN() and 'sn' or sn end
            function onRestoreProduct(id) heard[#heard + 1] = 'restored ' .. id end
            function buy(id, quantity) store.buyTool(id, 'extra', quantity or 1, 'ignored', 'abc') end
        )lua");
    }
    /// Runs the code, and returns whether scripts are notified of exactly these events afterwards.
    bool hears(const std::string& code, const std::string& expected)
    {
        const bool ran = holds("heard = {} " + code + " assert(#heard == 0)");
        settle();
        return ran && holds("local all = table.concat(heard, ', ') assert(all == '" + expected + "', all)");
    }

    /// Runs the event loop until the store has responded, the payment is made, and the purchase is finished.
    void settle()
    {
        for (int round = 0; round < 3; ++round) {
            phone.settle();
            app::CIAPMgr::getInstance()->finishPurchases();
        }
    }

    test::Phone phone;
    const TemporaryFolder settings;
    platform::LinuxStorage storage{{.data = settings / "data"}};
    app::CIAPMgr purchases{phone.store(), phone.system(), storage};
};

TEST_F(Store, ReportsTheResultOfAPurchaseToThePlayerAndToScripts)
{
    ASSERT_TRUE(holds("store.initStore()"));
    EXPECT_TRUE(phone.machine.isAwake);
    const struct {
        const char *code, *heard, *alerts;
    } cases[]{
        {"buy 'coins'", "sn", "恭喜交易成功！"},
        {"buy('coins', ' +2 bags')", "sn", "恭喜交易成功！"},
        {"buy('coins', 'many')", "0", "交易失败请重新购买"},
        {"buy('coins', -1)", "0", "交易失败请重新购买"},
        {"buy 'hat'", "0", "交易失败请重新购买"},
        {"buy 'typo'", "0", "交易失败请重新购买"},
        {"buy 'number'", "0", "交易失败该商品不存在！"},
        {"buy ''", "0", "交易失败该商品不存在！"},
        {"buy 'pony'", "", ""},
        {"buy 'moon'", "", ""},
    };
    for (auto [code, heard, alerts] : cases) {
        EXPECT_TRUE(hears(code, heard)) << code;
        EXPECT_EQ(alerts, std::exchange(phone.machine.alerts, "")) << code;
    }

    // The receipt is still that of the last success.
    EXPECT_TRUE(holds(R"lua(
        local receipt = require('cjson').decode(store.getRecepit())
        assert(receipt.sandbox == true and receipt.paid == false)
        assert(receipt.product == 'coins' and receipt.quantity == 2)
        assert(receipt.account == 'ba7816bf-8f01cfea-414140de-5dae2223-b00361a3-96177a9c-b410ff61-f20015ad')
    )lua"));
}

TEST_F(Store, RecordsTheQuantityOfEachPurchase)
{
    EXPECT_TRUE(hears(R"lua(
        store.initStore()
        buy('castle', 1)
        local first = store.getSN()
        buy('coins', 9)
        assert(first ~= store.getSN() and first:match '^[%u%d]+%-%w+%-4%w+%-%w+%-%w+$' and #first == 36)
    )lua",
        "sn, sn"));
    EXPECT_TRUE(contains(phone.folder.read("sandbox/receipts.txt"), R"("product":"castle","quantity":1,)"));
}

TEST_F(Store, ReportsAnEarlyPurchaseOnceAfterInitStore)
{
    EXPECT_TRUE(hears("buy 'coins'", ""));
    EXPECT_TRUE(hears("store.initStore()", "sn"));
    EXPECT_TRUE(hears("store.initStore()", ""));
}

TEST_F(Store, ReportsUnhandledPurchasesInTheNextRun)
{
    EXPECT_TRUE(hears("buy 'coins' buy 'hat'", ""));
    platform::SandboxStore store(phone.sandbox);
    app::CIAPMgr next(store, phone.system(), storage);
    EXPECT_TRUE(hears("store.initStore()", "sn, 0"));
    EXPECT_TRUE(holds("assert(store.getRecepit():find 'coins')"));
    EXPECT_EQ("", phone.folder.read("sandbox/unfinished.txt"));
}

TEST_F(Store, FinishesAPurchaseAfterTheSettingsAreSaved)
{
    ASSERT_TRUE(holds("store.initStore()"));
    settle();
    storage.set("coins", 100);
    std::filesystem::remove_all(settings / "data");
    settings.write("data", "in the way");
    EXPECT_TRUE(hears("buy 'coins'", "sn"));
    EXPECT_TRUE(contains(phone.folder.read("sandbox/unfinished.txt"), "coins"));
    EXPECT_TRUE(hears("store.initStore()", "")) << "they have handed out the goods";

    std::filesystem::remove(settings / "data");
    EXPECT_TRUE(hears("buy 'hat' buy 'coins'", "0, sn"));
    EXPECT_EQ("", phone.folder.read("sandbox/unfinished.txt"));
    EXPECT_TRUE(contains(settings.read("data/settings.json"), "coins"));
}

TEST_F(Store, FinishesAPurchaseAfterItsReceiptIsSaved)
{
    phone.folder.write("sandbox/receipts.txt/in the way", "");
    EXPECT_TRUE(hears("store.initStore() buy 'castle'", "sn"));
    std::filesystem::remove_all(phone.folder / "sandbox/receipts.txt");
    platform::SandboxStore store(phone.sandbox);   // the next run
    app::CIAPMgr next(store, phone.system(), storage);
    EXPECT_TRUE(hears("store.initStore() store.restoreProducts()", "sn, restored castle"));
}

TEST_F(Store, WritesFilesOnAnotherThread)
{
    static std::set<std::thread::id> writers;
    writers.clear();
    struct Settings : platform::LinuxStorage {
        using LinuxStorage::LinuxStorage;
        bool flush() override { return writers.insert(std::this_thread::get_id()), LinuxStorage::flush(); }
    } slow{{.data = settings / "slow"}};
    struct Shop : platform::SandboxStore {
        using SandboxStore::SandboxStore;
        void addPayment(const Payment& payment) override
        {
            writers.insert(std::this_thread::get_id());
            SandboxStore::addPayment(payment);
        }
    } shop(phone.sandbox);
    app::CIAPMgr next(shop, phone.system(), slow);
    EXPECT_TRUE(hears("store.initStore() buy 'coins'", "sn"));
    EXPECT_EQ(writers.size(), 1u);
    EXPECT_FALSE(writers.contains(std::this_thread::get_id()));
}

TEST_F(Store, WaitsUntilScriptsDefineOnVerifyCheck)
{
    EXPECT_TRUE(holds("later, onVerifyCheck = onVerifyCheck, nil store.initStore()"));
    EXPECT_TRUE(hears("buy 'coins'", ""));
    EXPECT_TRUE(hears("onVerifyCheck = later store.initStore()", "sn"));
    EXPECT_TRUE(hears("function onVerifyCheck() later '1' error 'after the goods were given' end buy 'coins'", "1"));
    EXPECT_TRUE(hears("store.initStore()", ""));
}

TEST_F(Store, RejectsPurchasesThatItCannotSave)
{
    phone.folder.write("sandbox", "in the way");
    EXPECT_TRUE(hears("store.initStore() buy 'coins'", "0"));
}

TEST_F(Store, RecoversTheReceiptsOfAKilledGame)
{
    const std::string bought = R"({"transaction":"1","product":"castle","quantity":1,"account":"","state":1})";
    phone.folder.write("sandbox/unfinished.txt", bought + '\n');
    phone.folder.write("sandbox/receipts.txt", R"({"transaction":"0","prod)");
    platform::SandboxStore store(phone.sandbox);
    app::CIAPMgr next(store, phone.system(), storage);
    EXPECT_TRUE(hears("store.initStore() store.restoreProducts()", "sn, restored castle"));
    EXPECT_TRUE(hears("store.restoreProducts()", "restored castle"));
}

TEST_F(Store, RestoresRestorableProductsOnce)
{
    phone.folder.write("sandbox/receipts.txt", "nonsense\n{\"product\": 1}\n");
    EXPECT_TRUE(hears("store.initStore() store.restoreProducts()", ""));
    EXPECT_TRUE(hears("buy 'coins' buy 'castle' buy 'castle'", "sn, sn, sn"));
    EXPECT_TRUE(hears("store.restoreProducts()", "restored castle"));
}

TEST_F(Store, RejectsPurchasesWithoutAValidProductList)
{
    for (const std::string& list :
        {std::string(), std::string("[]"), std::string(R"({"products": 1})"), std::string(100000, '[')}) {
        phone.folder.write("sandbox.json", list);
        EXPECT_TRUE(hears("store.initStore() buy 'coins'", "0"));
    }
}

TEST_F(Store, ChecksArgumentsAndReturnsConstants)
{
    EXPECT_TRUE(holds(R"lua(
        local function refuses(position, f, ...)
            local ok, message = pcall(f, ...)
            assert(not ok and message:find('bad argument #' .. position .. ' '), message)
        end
        refuses(5, store.buyTool, 'coins', '', 1, '')
        refuses(2, store.buyTool, 'coins', {}, 1, '', '')
        refuses(1, store.getChannelById)
        refuses(11, store.regProduct, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10)
        assert(store.getSN() == '' and store.getRecepit() == '' and store.getRt() == '')
        assert(store.getChannelById 'any' == 'app_store' and store.getPayChannel() == 'app_store')
        assert(store.getPackageType() == 'app_store' and store.isExitView() == false)
        assert(select('#', store.regNorvaneProduct()) == 0 and select('#', store.tryExit(1)) == 0)
    )lua"));
}

}
