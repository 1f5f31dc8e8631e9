#pragma once

#include "engine/network/HttpResponse.h"
#include "script/bind/Callback.h"

#include <map>
#include <optional>

namespace cc {

/// An HTTP request for scripts, in the manner of web browsers. Once it is sent it lives until its reply has come. Its
/// handler hears of every reply, but not of a transfer that fails.
class LuaMinXmlHttpRequest : public Ref {
public:
    enum class ReadyState { UNSENT = 0, OPENED = 1, DONE = 4 };
    enum class ResponseType { TEXT = 0, ARRAY_BUFFER = 1, JSON = 4 };   // JSON is given as text too

    void open(const std::string& method, const std::string& url);               // all but "POST" and "post" mean GET
    void setRequestHeader(const std::string& name, const std::string& value);   // adds to an earlier value
    void send(std::string_view body);
    void registerScriptHandler(const script::Callback& handler);
    void unregisterScriptHandler();

    // Only a reply with the status 200 is DONE and has a body. Any other has the status 0.
    ReadyState getReadyState() const { return _readyState; }
    int getStatus() const { return _readyState == ReadyState::DONE ? 200 : 0; }
    const std::string& getStatusText() const { return _statusText; }
    const std::string& getBody() const { return _body; }

    // A value is all that follows the colon: with the blank before it and the carriage return behind it.
    std::optional<std::string> getResponseHeader(const std::string& name) const;
    std::string getAllResponseHeaders() const;

    ResponseType responseType = ResponseType::TEXT;
    unsigned timeout = 0;          // without effect,
    bool withCredentials = true;   // like this one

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
