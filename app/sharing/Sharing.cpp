#include "app/sharing/Sharing.h"

#include "engine/base/Log.h"

namespace app {

Sharing::Sharing(const Config& config, platform::Phone& phone)
    : _tesselLibrary(config, phone),
      _tessel(config.tesselAppId),
      _chat(config.chatAppId, phone.chat()),
      _microblog(config.microblogAppKey, config.microblogServer, phone.microblog())
{
    makeCurrent();
}

void Sharing::addNativeMethods()
{
    addScriptAPI<&Sharing::_tessel>("TLScriptAPI");
    addScriptAPI<&Sharing::_chat>("WXScriptAPI");
    addScriptAPI<&Sharing::_microblog>("WBScriptAPI");
}

bool Sharing::handleOpenURL(const std::string& url)
{
    for (SDKManager* service : std::initializer_list<SDKManager*>{&_tessel, &_chat, &_microblog})
        if (!service->getAppId().empty() && url.starts_with(service->getUrlPrefix()))
            return service->handleOpenURL(url);
    cc::log("no openURL %s", url.substr(0, url.find(':')).c_str());   // the rest may contain a token
    return true;
}

/// All three methods return nil to scripts, also initSDK.
template<auto service> void Sharing::addScriptAPI(const std::string& className)
{
    const auto add = [&](const char* name, void (*call)(SDKManager&, const NativeArguments&)) {
        addNativeMethod(className, name, [call](const NativeArguments& table) {
            call(getInstance()->*service, table);
            return cc::Value();
        });
    };
    add("initSDK", [](SDKManager& manager, auto&) { manager.initSDK(); });
    add("shareText:", [](SDKManager& manager, auto& table) { manager.shareText(ShareArguments(table)); });
    add("shareImage:", [](SDKManager& manager, auto& table) { manager.shareImage(ShareArguments(table)); });
}

}
