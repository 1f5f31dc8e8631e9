#include "tests/support/WebSocketPeer.h"

#include <openssl/evp.h>
#include <openssl/sha.h>

namespace test {

WebSocketPeer::WebSocketPeer(const HttpServer::Request& request, HttpServer::Client& client) : _client(client)
{
    const std::string key = request.header("Sec-WebSocket-Key") + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
    const std::string offer = request.header("Sec-WebSocket-Protocol");
    unsigned char digest[SHA_DIGEST_LENGTH], proof[32];
    SHA1(reinterpret_cast<const unsigned char*>(key.data()), key.size(), digest);
    const int length = EVP_EncodeBlock(proof, digest, sizeof digest);
    client.write("HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
                 "Sec-WebSocket-Accept: " +
                 std::string(proof, proof + length) +
                 "\r\nSec-WebSocket-Protocol: " + offer.substr(offer.rfind(',') + 1) + "\r\n\r\n");
}

std::string WebSocketPeer::urlOf(const HttpServer& server, const std::string& path)
{
    return server.url(path).replace(0, 4, "ws");
}

bool WebSocketPeer::send(const Frame& frame)
{
    const std::uint64_t size = frame.bytes.size();
    const int sizeBytes = size < 126 ? 0 : size < 65536 ? 2 : 8;
    std::string head{char(frame.head), char(sizeBytes == 0 ? size : sizeBytes == 2 ? 126 : 127)};
    for (int i = sizeBytes; i-- > 0;) head += char(size >> 8 * i);
    return _client.write(head + frame.bytes);
}

WebSocketPeer::Frame WebSocketPeer::receive()
{
    const std::string head = _client.read(2);
    if (head.size() < 2) return {GONE, {}};
    std::uint64_t size = head[1] & 127;
    if (size >= 126) {   // the size itself follows in 2 or 8 bytes
        const std::string bytes = _client.read(size == 126 ? 2 : 8);
        size = 0;
        for (unsigned char byte : bytes) size = size << 8 | byte;
    }
    const std::string mask = _client.read(4);
    Frame frame{Head(static_cast<unsigned char>(head[0])), _client.read(size)};
    for (std::size_t i = 0; i < frame.bytes.size(); ++i) frame.bytes[i] ^= mask[i % 4];
    return frame;
}

std::vector<WebSocketPeer::Frame> WebSocketPeer::echo()
{
    std::vector<Frame> frames;
    for (Frame frame = receive(); frame.head != GONE; frame = receive()) {
        frames.push_back(frame);
        if (!send(frame) || frame.head == CLOSE) break;
    }
    return frames;
}

}
