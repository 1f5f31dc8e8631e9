#pragma once

#include "engine/network/HttpClient.h"
#include "script/bind/Callback.h"

#include <map>
#include <optional>

namespace cc {

/// An HTTP request for scripts, similar to that of web browsers. After `send`, it exists at least until its reply
/// arrives. Its handler is called for every reply, but not for a transfer that fails.
class LuaMinXmlHttpRequest : public Ref {
public:
    enum class ReadyState { UNSENT = 0, OPENED = 1, DONE = 4 };
    enum class ResponseType { TEXT = 0, ARRAY_BUFFER = 1, JSON = 4 };   // JSON is also returned as text

    void open(const std::string& method, const std::string& url);   // any method except "POST" and "post" means GET
    /// Sets a request header. A second value of the same name is appended after a comma.
    void setRequestHeader(const std::string& name, const std::string& value);
    void send(std::string_view body);
    void registerScriptHandler(const script::Callback& handler);
    void unregisterScriptHandler();

    /// Only a reply with the status 200 sets the state to DONE and has a body. For any other reply, the status is 0.
    ReadyState getReadyState() const { return _readyState; }
    int getStatus() const { return _readyState == ReadyState::DONE ? 200 : 0; }
    const std::string& getStatusText() const { return _statusText; }
    const std::string& getBody() const { return _body; }

    /// Values contain everything after the colon, with the space before and the carriage return after the text.
    std::optional<std::string> getResponseHeader(const std::string& name) const;
    std::string getAllResponseHeaders() const;

    ResponseType responseType = ResponseType::TEXT;
    unsigned timeout = 0;          // has no effect
    bool withCredentials = true;   // has no effect

private:
    void handle_requestResponse(network::HttpResponse& response);
    void gotHeader(const std::string& line);

    network::HttpRequest::Type _type = network::HttpRequest::Type::UNKNOWN;
    std::string _url;
    std::map<std::string, std::string> _requestHeaders, _responseHeaders;
    ReadyState _readyState = ReadyState::UNSENT;
    std::string _statusText, _body;
};

}
