#include "engine/network/WsThreadHelper.h"

#include <curl/curl.h>
#include <openssl/ssl.h>

#include <cstdlib>

#include <netdb.h>
#include <netinet/in.h>

namespace cc::network {
namespace {

using namespace std::chrono_literals;
using State = WebSocket::State;
using Kind = WsThreadHelper::Event::Kind;

constexpr std::size_t longestBacklog = 4 << 20;   // bytes of waiting events, beyond which the server has to wait
constexpr std::chrono::microseconds longestFarewell = 5s;

/// The number of closed sockets whose last messages may not have reached the server. The process waits for them before
/// it ends.
std::atomic<int> farewells = 0;

void waitForFarewells()
{
    while (const int count = farewells) farewells.wait(count);
}

std::size_t memoryOf(const WsThreadHelper::Event& event) { return sizeof event + event.data.bytes.size(); }

struct Address {
    bool isSecure;
    std::string host, path;
    int port;
    std::string authority;   // host and port as in the URL
};

std::optional<Address> readAddress(const std::string& text)
{
    const Owned<CURLU, curl_url_cleanup> url(curl_url());
    if (breaksLine(text)) return {};
    if (curl_url_set(url.get(), CURLUPART_URL, escapeSpaces(text).c_str(), CURLU_NON_SUPPORT_SCHEME)) return {};
    auto part = [&](CURLUPart which, const std::string& prefix = {}) {
        char* value = nullptr;
        curl_url_get(url.get(), which, &value, 0);
        const Owned<char, curl_free> owner(value);
        return value ? prefix + value : "";
    };
    const std::string scheme = part(CURLUPART_SCHEME), host = part(CURLUPART_HOST), port = part(CURLUPART_PORT);
    if (scheme != "ws" && scheme != "wss") return {};
    const bool isSecure = scheme == "wss";
    const int usualPort = isSecure ? 443 : 80;
    return Address{.isSecure = isSecure,
        .host = host.starts_with('[') ? host.substr(1, host.size() - 2) : host,
        .path = part(CURLUPART_PATH) + part(CURLUPART_QUERY, "?"),
        .port = port.empty() ? usualPort : std::stoi(port),
        .authority = host + part(CURLUPART_PORT, ":")};
}

/// The host's IPv4 address, or an empty string if it has none.
std::string ipv4Of(const std::string& host)
{
    addrinfo wanted{};
    wanted.ai_family = AF_INET;
    addrinfo* found = nullptr;
    if (getaddrinfo(host.c_str(), nullptr, &wanted, &found)) return {};
    const Owned<addrinfo, freeaddrinfo> owner(found);
    char address[INET_ADDRSTRLEN] = "";
    getnameinfo(found->ai_addr, found->ai_addrlen, address, sizeof address, nullptr, 0, NI_NUMERICHOST);
    return address;
}

std::string offerOf(const std::vector<std::string>& protocols)
{
    if (protocols.empty()) return "default-protocol";
    std::string offer = protocols[0];
    for (std::size_t i = 1; i < protocols.size(); ++i) offer += "," + protocols[i];
    return offer;
}

/// If the server's certificate isn't trusted, the library's own reason doesn't say so, but OpenSSL does.
std::string reasonFor(lws* failedConnection, std::string_view reason)
{
    SSL* const tls = lws_get_ssl(failedConnection);
    const long verdict = tls ? SSL_get_verify_result(tls) : X509_V_OK;
    return verdict == X509_V_OK ? std::string(reason) : X509_verify_cert_error_string(verdict);
}

}

std::shared_ptr<WsThreadHelper> WsThreadHelper::start(const std::string& url, const std::vector<std::string>& protocols)
{
    const std::shared_ptr<WsThreadHelper> helper(new WsThreadHelper);
    if (helper->_worker) helper->_worker->run([=] { return helper->run(url, protocols); });
    else helper->finish("too many files are open");
    return helper;
}

WsThreadHelper::~WsThreadHelper()
{
    if (!_isAwaited) return;
    --farewells;
    farewells.notify_all();
}

void WsThreadHelper::send(WebSocket::Data message)
{
    message.bytes.insert(0, LWS_PRE, 0);   // the library writes the header of the frame there
    {
        std::lock_guard lock(_mutex);
        _outgoing.push_back(std::move(message));
    }
    _worker->wakeUp();
}

std::optional<WsThreadHelper::Event> WsThreadHelper::takeEvent()
{
    std::lock_guard lock(_mutex);
    if (_events.empty()) return {};
    std::optional event(std::move(_events.front()));
    _events.pop_front();
    _backlog -= memoryOf(*event);
    _hasRoom.notify_one();
    return event;
}

std::size_t WsThreadHelper::countEvents()
{
    std::lock_guard lock(_mutex);
    return _events.size();
}

void WsThreadHelper::leave()
{
    if (_state == State::OPEN) {
        static const int isRegistered [[maybe_unused]] = std::atexit(waitForFarewells);
        _isAwaited = true;
        ++farewells;
    }
    std::lock_guard lock(_mutex);   // or `report` could miss this, and wait for ever
    _isLeaving = true;
    _hasRoom.notify_one();
    if (_worker) _worker->wakeUp();
}

WsThreadHelper::WsThreadHelper() : _worker(WsWorker::take()) {}

bool WsThreadHelper::run(const std::string& url, const std::vector<std::string>& protocols)
{
    serve(url, protocols);
    finish("the server can't be reached");
    lws_sul_cancel(&_deadline);
    if (_connection) return false;
    if (_vhost) lws_vhost_destroy(_vhost);
    return true;
}

void WsThreadHelper::serve(const std::string& url, const std::vector<std::string>& protocols)
{
    const auto address = readAddress(url);
    const std::string offer = offerOf(protocols);
    if (!address) return finish("its URL is invalid, or doesn't begin with ws:// or wss://");
    if (breaksLine(offer)) return finish("the name of a protocol has a line break");

    // Request TLS with the vhost. With the context, it would reset data that the connections of other threads are
    // using. Each connection has a new vhost, because a vhost reads the trusted certificates only once.
    static const lws_protocols handlers[] = {{"game", onCallback, 0, 64 << 10, 0, nullptr, 0}, {}};
    lws_context_creation_info settings = _worker->newSettings();
    settings.options = address->isSecure ? LWS_SERVER_OPTION_DO_SSL_GLOBAL_INIT : 0;
    settings.port = CONTEXT_PORT_NO_LISTEN;
    settings.protocols = handlers;
    settings.http_proxy_address = "";   // or it would use the proxy of the environment, even for this machine
    settings.user = this;
    settings.connect_timeout_secs = 10;   // for each of the two tries below
    _vhost = lws_create_vhost(_worker->context(), &settings);
    if (!_vhost) return;

    lws_client_connect_info request{};
    request.context = _worker->context();
    request.vhost = _vhost;
    request.port = address->port;
    request.host = address->authority.c_str();
    request.path = address->path.c_str();
    request.ssl_connection = LCCSCF_HTTP_NO_FOLLOW_REDIRECT | (address->isSecure ? LCCSCF_USE_SSL : 0);
    request.alpn = "http/1.1";
    request.protocol = offer.c_str();
    request.local_protocol_name = handlers[0].name;

    // Some firewalls drop IPv6 without an error, so try IPv4 alone if the first try fails. IPv4 doesn't come first,
    // because a server may bind a session to the player's address, and HTTP requests prefer IPv6.
    for (const bool isLastTry : {false, true}) {
        wakeUp();   // the main thread may have called `leave` before this thread could notice it
        if (_connection || _isFinished) return;
        _isLastTry = isLastTry;
        const std::string host = isLastTry ? ipv4Of(address->host) : address->host;
        if (host.empty()) return;
        request.address = host.c_str();
        _connection = lws_client_connect_via_info(&request);
        while (_connection && lws_service(_worker->context(), 0) >= 0) {}
    }
}

int WsThreadHelper::onCallback(lws* connection, lws_callback_reasons reason, void* user, void* bytes, std::size_t size)
{
    if (reason == LWS_CALLBACK_OPENSSL_LOAD_EXTRA_CLIENT_VERIFY_CERTS) {
        // As libcurl does, trust each certificate in the list, even without that of its issuer.
        X509_VERIFY_PARAM* const rules = SSL_CTX_get0_param(static_cast<SSL_CTX*>(user));
        return X509_VERIFY_PARAM_set_flags(rules, X509_V_FLAG_PARTIAL_CHAIN) ? 0 : -1;
    }
    lws_vhost* const vhost = connection ? lws_get_vhost(connection) : nullptr;
    if (!vhost) return 0;   // an event of the whole context
    auto* self = static_cast<WsThreadHelper*>(lws_vhost_user(vhost));
    if (reason == LWS_CALLBACK_WSI_DESTROY) {
        self->_connection = nullptr;
        // If a timer has closed the connection, lws_service would otherwise wait for another event.
        lws_cancel_service(lws_get_context(connection));
    }
    // When the server accepts a connection, the library drops the timeout with which `finish` closes it. So refuse it.
    if (self->_isFinished) return reason == LWS_CALLBACK_CLIENT_ESTABLISHED ? -1 : 0;
    return self->handle(connection, reason, {static_cast<const char*>(bytes), bytes ? size : 0}) ? 0 : -1;
}

bool WsThreadHelper::handle(lws* connection, lws_callback_reasons reason, std::string_view bytes)
{
    switch (reason) {
    case LWS_CALLBACK_CLIENT_ESTABLISHED:
        _state = State::OPEN;
        report({Kind::OPENED});
        break;
    case LWS_CALLBACK_EVENT_WAIT_CANCELLED: wakeUp(); break;
    case LWS_CALLBACK_CLIENT_RECEIVE: return receive(bytes);
    case LWS_CALLBACK_CLIENT_WRITEABLE: return writeNext();
    case LWS_CALLBACK_WSI_CREATE: _isLastTry = true; break;   // the server can be reached
    case LWS_CALLBACK_CLIENT_CONNECTION_ERROR:
        if (_isLastTry) finish(reasonFor(connection, bytes));
        break;
    case LWS_CALLBACK_CLIENT_CLOSED: finish({}); break;
    case LWS_CALLBACK_CLOSED_CLIENT_HTTP: finish("the server closed the connection"); break;
    default: break;
    }
    return true;
}

/// Called after `send` and `leave`.
void WsThreadHelper::wakeUp()
{
    if (_state == State::CONNECTING && _isLeaving) finish({});
    if (_state != State::OPEN) return;
    if (_isLeaving) {
        auto giveUp = [](lws_sorted_usec_list_t* deadline) { static_cast<Deadline*>(deadline)->owner->finish({}); };
        lws_sul_schedule(_worker->context(), 0, &_deadline, giveUp, longestFarewell.count());
    }
    lws_callback_on_writable(_connection);
}

bool WsThreadHelper::receive(std::string_view piece)
{
    if (_isLeaving) return true;
    if (piece.size() + lws_remaining_packet_payload(_connection) > longestMessage - _incoming.size()) {
        finish("a message is too long");
        return false;
    }
    _incoming += piece;
    if (lws_is_final_fragment(_connection))
        report({Kind::MESSAGE, {std::exchange(_incoming, {}), bool(lws_frame_is_binary(_connection))}});
    return true;
}

bool WsThreadHelper::writeNext()
{
    if (_state != State::OPEN) return true;
    const bool isLeaving = _isLeaving;   // read this before _outgoing, to which nothing is added once it is true
    std::unique_lock lock(_mutex);
    if (_outgoing.empty()) {
        if (!isLeaving) return true;
        // The library now sends a close frame, and waits for that of the server. If the connection ended sooner, the
        // server's next reply would break it, and messages that the server hasn't read yet would be lost.
        _state = State::CLOSING;
        lws_close_reason(_connection, LWS_CLOSE_STATUS_NORMAL, nullptr, 0);
        return false;
    }
    auto [bytes, isBinary] = std::move(_outgoing.front());
    _outgoing.pop_front();
    lock.unlock();

    lws_callback_on_writable(_connection);   // to send the next message
    auto* start = reinterpret_cast<unsigned char*>(bytes.data()) + LWS_PRE;
    return lws_write(_connection, start, bytes.size() - LWS_PRE, isBinary ? LWS_WRITE_BINARY : LWS_WRITE_TEXT) >= 0;
}

/// Waits while the backlog is full, so that the server has to wait, too. With the library's own flow control, a
/// connection with TLS could hang in an endless loop.
void WsThreadHelper::report(Event event)
{
    std::unique_lock lock(_mutex);
    _backlog += memoryOf(event);
    _events.push_back(std::move(event));
    _hasRoom.wait(lock, [this] { return _backlog <= longestBacklog || _isLeaving; });
}

/// Reports the last event and closes the connection, which ends `run`. Only the first call has an effect.
void WsThreadHelper::finish(std::string problem)
{
    if (_isFinished) return;
    _isFinished = true;
    const bool wasOpen = _state == State::OPEN;
    _state = wasOpen ? State::CLOSED : State::CLOSING;
    report({wasOpen ? Kind::CLOSED : Kind::FAILED, {std::move(problem)}});
    if (_connection) lws_set_timeout(_connection, PENDING_TIMEOUT_CLOSE_ACK, LWS_TO_KILL_ASYNC);
}

}
