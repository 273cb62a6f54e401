#pragma once
#include <functional>
#include <string>

#include "engine/net/Http.h"

namespace engine {

// One end of a WebSocket that carries texts. Binary frames are left out.
class Socket {
public:
    virtual ~Socket() = default;  // cuts the connection without a word; no callback comes after it
    virtual void send(std::string text) = 0;
    virtual void ping() = 0;   // the other end answers by itself
    virtual void close() = 0;  // says so to the other end; `closed` follows
};

// Come on any thread, one after the other; `closed` or `failed` is the last one.
struct SocketEvents {
    std::function<void()> opened;
    std::function<void(std::string text)> received;
    // Tells how many bytes came in, of an answered ping or of a text on its way; or how many more bytes of a long text
    // have reached the other end, which is looked up at each ping.
    std::function<void(std::size_t bytes)> heard;
    std::function<void(int code, std::string reason)> closed;
    std::function<void(std::string reason)> failed;
};

struct SocketRequest {
    std::string url;  // ws: or wss:
    HttpHeaders headers;
};

}
