#include "engine/base/LegacyContainers.h"
#include "engine/network/AssetsManager.h"
#include "script/api/LuaMinXmlHttpRequest.h"
#include "script/api/LuaWebSocket.h"
#include "script/api/common.h"
#include "script/bind/Collected.h"

namespace script {

using namespace cc;
using extension::AssetsManager;
using std::string;

namespace {

// ---- the package updater

/// Passes the events of an AssetsManager to the functions that a script has set for them.
class LuaAssetsManagerDelegateProtocol : public Ref, public extension::AssetsManagerDelegateProtocol {
public:
    enum class Report { PROGRESS, SUCCESS, ERROR };

    void onProgress(int percent) override { handlers[Report::PROGRESS](percent); }
    void onSuccess() override { handlers[Report::SUCCESS]({}); }
    void onError(AssetsManager::ErrorCode error) override { handlers[Report::ERROR](int(error)); }

    using Handler = cc::Callback<void(std::optional<int>)>;
    std::unordered_map<Report, Handler> handlers;
};

void setDelegate(AssetsManager& self, const LuaAssetsManagerDelegateProtocol::Handler& handler,
    OrEmpty<LuaAssetsManagerDelegateProtocol::Report> report)
{
    auto* registry = ScriptHandlerMgr::getInstance();
    auto* delegate = registry->getAttachment<LuaAssetsManagerDelegateProtocol>(&self);
    if (!delegate) registry->attach(&self, delegate = autoreleased<LuaAssetsManagerDelegateProtocol>());
    delegate->handlers[report] = handler;
    self.setDelegate(delegate);
}

/// A function that `create` accepts but never calls.
struct IgnoredCallback : Any {};
bool take(Lua& lua, int at, IgnoredCallback&)
{
    if (lua_isfunction(lua.state, at))
        warn("AssetsManager:create doesn't call its functions: pass them to setDelegate");
    return true;
}

// ---- HTTP

using XMLHttpRequest = LuaMinXmlHttpRequest;

/// Any arguments except a single text. The request is then sent without a body.
struct NoBody : Ignored {
    operator std::string_view() const { return {}; }
};
bool take(Lua& lua, int at, NoBody& out)
{
    if (lua_istable(lua.state, at)) warn("XMLHttpRequest:send can only send text, not a table");
    return take(lua, at, static_cast<Ignored&>(out));
}

/// The body of a reply, in the type that the script has chosen.
struct Response {
    const XMLHttpRequest& request;
};
int give(Lua& lua, const Response& response)
{
    const string& body = response.request.getBody();
    if (response.request.responseType != XMLHttpRequest::ResponseType::ARRAY_BUFFER)
        return script::give(lua, body.c_str());
    return script::give(lua, std::span(reinterpret_cast<const std::uint8_t*>(body.data()), body.size()));
}

// Reads a field of the request when it is called without a value, otherwise sets it.
template<auto field, class Value> constexpr Binding property()
{
    auto access = [](XMLHttpRequest& self, const auto&... value) {
        if constexpr (sizeof...(value) == 0) return self.*field;
        else ((self.*field = value), ...);
    };
    return method<XMLHttpRequest>(access, with<>, with<Value>);
}

// ---- WebSocket

using WebSocket = LuaWebSocket;

/// The class table, on which `create` is called.
struct ClassTable {};
bool take(Lua& lua, int at, ClassTable&) { return lua_istable(lua.state, at); }

/// A text, or nil for none.
struct Text : std::optional<string> {};
bool take(Lua& lua, int at, Text& out) { return lua_isnil(lua.state, at) || script::take(lua, at, out.emplace()); }

Collected connect(const Text& url, const std::vector<string>& protocols = {})
{
    return {url ? std::make_unique<WebSocket>(*url, protocols) : nullptr};
}

std::vector<string> textsOf(const __Array* array)
{
    std::vector<string> texts;
    for (std::ptrdiff_t i = 0; array && i < array->count(); ++i)
        if (auto* text = dynamic_cast<__String*>(array->getObjectAtIndex(i))) texts.push_back(text->getCString());
    return texts;
}

}

template<> inline constexpr TypeName nameOf<IgnoredCallback> = nameOf<Any>;
template<> inline constexpr TypeName nameOf<Text>{"string"};
template<> inline constexpr TypeName nameOf<Response>{"string or {number, ...}"};

const Classes network = {
    CLASS(AssetsManager, Node,
        {"new", function([](auto&... texts) { return made<T>(texts...); }, with<>, with<string>, with<string, string>,
                    with<string, string, string>)},
        {"create", [](string package, string version, string storage, IgnoredCallback /*onError*/,
                       IgnoredCallback /*onProgress*/,
                       IgnoredCallback /*onSuccess*/) { return T::create(package, version, storage); }},
        PLAIN(setPackageUrl, getPackageUrl, setVersionFileUrl, getVersionFileUrl, setStoragePath, getStoragePath,
            setConnectionTimeout, getConnectionTimeout, checkUpdate, getVersion, deleteVersion),
        FN(update, with<>), {"setDelegate", calls<setDelegate>}),

    CLASS(XMLHttpRequest, Ref,
        Function("responseType", property<&T::responseType, OrEmpty<T::ResponseType>>()).asField(),
        Function("withCredentials", property<&T::withCredentials, LuaBoolean>()).asField(),
        Function("timeout", property<&T::timeout, OrEmpty<unsigned>>()).asField(),
        Function("readyState", calls<&T::getReadyState>).asField(), Function("status", calls<&T::getStatus>).asField(),
        Function("statusText", calls<&T::getStatusText>).asField(),
        Function("responseText", [](T& self) { return self.getBody().c_str(); }).asField(),   // ends at a zero byte
        Function("response", [](T& self) { return Response{self}; }).asField(),

        {"new", calls<made<T>>}, {"open", [](T& self, string method, string url, Ignored) { self.open(method, url); }},
        FN(send, with<std::string_view>, with<NoBody>), {"abort", [](Ignored) {}},
        PLAIN(setRequestHeader, getAllResponseHeaders, getResponseHeader, registerScriptHandler,
            unregisterScriptHandler)),

    CLASS(WebSocket, void,
        {"create",
            takingSelf([](ClassTable /*self*/, const Text& url) { return connect(url); }, with<ClassTable, Text>)},
        {"createByAProtocol",
            takingSelf([](ClassTable /*self*/, const Text& url,
                           const Text& protocol) { return protocol ? connect(url, {*protocol}) : connect(url); },
                with<ClassTable, Text, Text>)},
        {"createByProtocolArray", takingSelf([](ClassTable /*self*/, const Text& url,
                                                 const __Array* protocols) { return connect(url, textsOf(protocols)); },
                                      with<ClassTable, Text, __Array*>)},
        {"getReadyState", takingSelf([](T* self) { return self ? self->getReadyState() : T::State(-1); }, with<T*>)},
        {"close", onSelfOrNil<T>(calls<&T::close>, with<>)},
        {"sendString", takingSelf([](T* self, const Text& bytes) { self&& bytes ? self->sendString(*bytes) : void(); },
                           with<T*, Text>)},
        {"registerScriptHandler", onSelfOrNil<T>(calls<&T::registerScriptHandler>, with<OnlyFunction, T::Event>)},
        {"unregisterScriptHandler", onSelfOrNil<T>(calls<&T::unregisterScriptHandler>, with<T::Event>)})
        .raising(),
};

}
