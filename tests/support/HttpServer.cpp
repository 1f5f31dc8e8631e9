#include "tests/support/HttpServer.h"

#include "tests/platform/TemporaryFolder.h"

#include <openssl/pem.h>
#include <openssl/ssl.h>

#include <csignal>

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

namespace test {
namespace {

/// The TLS settings of the server, with a new certificate. No file has the certificate of its issuer.
SSL_CTX* makeIdentity(const char* issuer)
{
    EVP_PKEY *key = EVP_EC_gen("P-256"), *issuerKey = EVP_EC_gen("P-256");
    X509* certificate = X509_new();
    for (auto [name, field, value] : {std::tuple{X509_get_issuer_name(certificate), "O", issuer},
             {X509_get_subject_name(certificate), "CN", "localhost"}})
        X509_NAME_add_entry_by_txt(name, field, MBSTRING_ASC, reinterpret_cast<const unsigned char*>(value), -1, -1, 0);
    X509_gmtime_adj(X509_getm_notBefore(certificate), -86400);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 86400);
    X509_set_pubkey(certificate, key);
    X509_sign(certificate, issuerKey, EVP_sha256());

    SSL_CTX* identity = SSL_CTX_new(TLS_server_method());
    SSL_CTX_use_certificate(identity, certificate);
    SSL_CTX_use_PrivateKey(identity, key);
    X509_free(certificate);
    EVP_PKEY_free(key);
    EVP_PKEY_free(issuerKey);
    return identity;
}

/// Prepares the process at its start, before other threads can read its environment.
const struct Setting {
    Setting()
    {
        std::signal(SIGPIPE, SIG_IGN);
        for (const char* proxy : {"http_proxy", "https_proxy", "HTTPS_PROXY", "all_proxy", "ALL_PROXY"})
            unsetenv(proxy);
        const std::string path = folder / "trusted.pem";
        BIO* file = BIO_new_file(path.c_str(), "w");
        PEM_write_bio_X509(file, SSL_CTX_get0_certificate(trusted));
        BIO_free(file);
        setenv("SSL_CERT_FILE", path.c_str(), true);
    }

    TemporaryFolder folder;
    SSL_CTX* trusted = makeIdentity("Tests");
    SSL_CTX* untrusted = makeIdentity("Strangers");
} setting;

}

std::string HttpServer::Request::header(const std::string& name) const
{
    const std::string lines = "\r\n" + headers, start = "\r\n" + name + ": ";
    const std::size_t found = lines.find(start);
    if (found == lines.npos) return {};
    const std::size_t value = found + start.size();
    return lines.substr(value, lines.find('\r', value) - value);
}

void HttpServer::Client::reply(const std::string& status, const std::string& body, const std::string& headerLines)
{
    write("HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n" + headerLines + "\r\n" +
          body);
    _isReusable = true;
}

bool HttpServer::Client::write(std::string_view bytes)
{
    while (!bytes.empty()) {
        const ssize_t sent =
            _tls ? SSL_write(_tls, bytes.data(), bytes.size()) : send(_socket, bytes.data(), bytes.size(), 0);
        if (sent <= 0) return false;
        bytes.remove_prefix(sent);
    }
    return true;
}

std::string HttpServer::Client::read(std::size_t size)
{
    std::string bytes(size, 0);
    std::size_t have = 0;
    while (have < size) {
        const ssize_t got =
            _tls ? SSL_read(_tls, &bytes[have], size - have) : recv(_socket, &bytes[have], size - have, 0);
        if (got <= 0) break;
        have += got;
    }
    bytes.resize(have);
    return bytes;
}

void HttpServer::Client::waitUntilGone()
{
    while (!read(1).empty()) {}
}

bool HttpServer::Client::readRequest(Request& request)
{
    _isReusable = false;
    request.connection = _socket;
    std::string head;
    while (!head.ends_with("\r\n\r\n")) {
        const std::string next = read(1);
        if (next.empty()) return false;
        head += next;
    }
    const std::size_t path = head.find(' ') + 1, headers = head.find('\n') + 1;
    request.method = head.substr(0, path - 1);
    request.path = head.substr(path, head.find(' ', path) - path);
    request.headers = head.substr(headers, head.size() - headers - 2);
    if (!request.header("Expect").empty()) write("HTTP/1.1 100 Continue\r\n\r\n");
    request.body = read(std::atol(request.header("Content-Length").c_str()));
    return true;
}

HttpServer::HttpServer(Handler handler, Security security)
    : _handler(std::move(handler)), _security(security), _listening(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0))
{
    sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
    socklen_t size = sizeof address;
    auto* anyAddress = reinterpret_cast<sockaddr*>(&address);
    if (bind(_listening, anyAddress, size) || listen(_listening, SOMAXCONN) ||
        getsockname(_listening, anyAddress, &size))
        throw std::system_error(errno, std::system_category(), "The test server can't listen");
    _port = ntohs(address.sin_port);
    _acceptor = std::thread([this] { acceptClients(); });
}

HttpServer::~HttpServer()
{
    shutdown(_listening, SHUT_RDWR);
    _acceptor.join();
    close(_listening);
    for (auto& [socket, thread] : _connections) {
        shutdown(socket, SHUT_RDWR);
        thread.join();
        close(socket);
    }
}

std::string HttpServer::url(const std::string& path) const
{
    return (_security == Security::NONE ? "http://127.0.0.1:" : "https://localhost:") + std::to_string(_port) + path;
}

std::vector<HttpServer::Request> HttpServer::waitForRequests(std::size_t count) const
{
    std::unique_lock lock(_mutex);
    _requestCame.wait_for(lock, std::chrono::minutes(1), [&] { return _requests.size() >= count; });
    return _requests;
}

void HttpServer::acceptClients()
{
    for (int socket; (socket = accept4(_listening, nullptr, nullptr, SOCK_CLOEXEC)) >= 0;) {
        const int yes = 1;
        setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
        _connections.emplace_back(socket, [this, socket] { serve(socket); });
    }
}

void HttpServer::serve(int socket)
{
    SSL* tls = nullptr;
    if (_security != Security::NONE) {
        tls = SSL_new(_security == Security::TRUSTED ? setting.trusted : setting.untrusted);
        SSL_set_fd(tls, socket);
        SSL_set_accept_state(tls);
    }
    Client client(socket, tls);
    for (Request request; client.readRequest(request);) {
        {
            std::lock_guard lock(_mutex);
            _requests.push_back(request);
        }
        _requestCame.notify_all();
        _handler(request, client);
        if (!client._isReusable) break;
    }
    SSL_free(tls);
    shutdown(socket, SHUT_WR);
}

}
