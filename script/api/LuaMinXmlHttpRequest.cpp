#include "script/api/LuaMinXmlHttpRequest.h"

#include "engine/network/HttpClient.h"
#include "script/host/ScriptHandlerMgr.h"

#include <sstream>

namespace cc {
namespace {

using network::HttpRequest;

constexpr auto replyHandler = ScriptHandlerMgr::HandlerType::HTTP_REPLY;

}

void LuaMinXmlHttpRequest::open(const std::string& method, const std::string& url)
{
    _type = method == "POST" || method == "post" ? HttpRequest::Type::POST : HttpRequest::Type::GET;
    if (_type == HttpRequest::Type::GET && method != "GET" && method != "get")
        script::warn("XMLHttpRequest:open sends a GET without a body instead of '" + method +
                     "': it supports only 'GET' and 'POST'");
    _url = url;
    if (url.ends_with(".json") && url != ".json") responseType = ResponseType::JSON;
    _readyState = ReadyState::OPENED;

    // Remove the results of an earlier use.
    _statusText.clear();
    _responseHeaders.clear();
    _body.clear();
}

void LuaMinXmlHttpRequest::setRequestHeader(const std::string& name, const std::string& value)
{
    const auto [header, isNew] = _requestHeaders.emplace(name, value);
    if (!isNew) header->second += "," + value;
}

void LuaMinXmlHttpRequest::send(std::string_view body)
{
    const auto request = makeRef<HttpRequest>();
    request->type = _type;
    request->url = _url;
    if (_type == HttpRequest::Type::POST) request->body = body;
    for (const auto& [name, value] : _requestHeaders) request->headers.push_back(name + ": " + value);
    request->callback = [self = RefPtr(this)](auto*, auto* response) { self->handle_requestResponse(*response); };
    network::HttpClient::getInstance()->send(request);
}

void LuaMinXmlHttpRequest::registerScriptHandler(const script::Callback& handler)
{
    ScriptHandlerMgr::getInstance()->addObjectHandler(this, handler, replyHandler);
}

void LuaMinXmlHttpRequest::unregisterScriptHandler()
{
    ScriptHandlerMgr::getInstance()->removeObjectHandler(this, replyHandler);
}

std::optional<std::string> LuaMinXmlHttpRequest::getResponseHeader(const std::string& name) const
{
    const auto header = _responseHeaders.find(name);
    if (header == _responseHeaders.end()) return {};
    return header->second;
}

std::string LuaMinXmlHttpRequest::getAllResponseHeaders() const
{
    std::string text;
    for (const auto& [name, value] : _responseHeaders) text += name + ": " + value + "\n";
    return text;
}

void LuaMinXmlHttpRequest::handle_requestResponse(network::HttpResponse& response)
{
    if (!response.succeeded()) return;
    std::istringstream headers(response.headers.c_str());
    for (std::string line; std::getline(headers, line);) gotHeader(line);
    if (response.status == 200) {
        _readyState = ReadyState::DONE;
        _body = std::move(response.body);
    } else if (_readyState == ReadyState::DONE) {   // it was sent again without being opened
        _readyState = ReadyState::OPENED;
        _body.clear();
    }
    ScriptHandlerMgr::getInstance()->getObjectHandler(this, replyHandler)("");
}

void LuaMinXmlHttpRequest::gotHeader(const std::string& line)
{
    if (const std::size_t colon = line.find(':'); colon != line.npos) {
        _responseHeaders[line.substr(0, colon)] = line.substr(colon + 1);
        return;
    }
    // The status text is the two words after the protocol: "404 Not" of "HTTP/1.1 404 Not Found".
    std::istringstream words(line);
    auto nextWord = [&] {
        std::string word;
        while (word.empty() && std::getline(words, word, ' ')) {}
        return word;
    };
    for (std::string word = nextWord(); !word.empty(); word = nextWord()) {
        if (word.find("HTTP") == word.npos) continue;
        _statusText = nextWord();
        if (const std::string reason = nextWord(); !reason.empty()) _statusText += " " + reason;
    }
}

}
