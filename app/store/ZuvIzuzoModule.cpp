#include "app/store/ZuvIzuzoModule.h"

#include "app/store/CIAPMgr.h"
#include "script/bind/bind.h"

namespace app {
namespace {

CIAPMgr& purchases() { return *CIAPMgr::getInstance(); }

using Text = const std::string&;
const char* channel() { return "app_store"; }

const script::Classes store = {
    /// Sells products in the game, and restores purchases. See docs/services.md.
    TABLE(_ZuvIzuzo, {"initStore", [] { purchases().initStore(); }},
        {"buyTool", [](Text product, Text extra, Text quantity, Text /*unused*/,
                        Text account) { purchases().buyTool(product, extra, quantity, account); }},
        {"restoreProducts", [] { purchases().restoreProducts(); }}, {"getSN", [] { return purchases().getSN(); }},
        {"getRt", [] { return purchases().getRt(); }}, {"getRecepit", [] { return purchases().getRecepit(); }},

        // These functions are for scripts that support other stores, too. Such stores have several channels, an exit
        // screen, and a list of products to register.
        {"getChannelById", [](Text /*id*/) { return channel(); }}, {"getPayChannel", script::calls<channel>},
        {"getPackageType", script::calls<channel>}, {"isExitView", [] { return false; }}, {"tryExit", [] {}},
        {"regProduct", [](Text, Text, Text, Text, Text, Text, Text, Text, Text, Text, Text) {}},
        {"regNorvaneProduct", [] {}})
        .likeLua(),
};

}

void init_ZuvIzuzo() { script::open("_G", store, "store"); }

}
