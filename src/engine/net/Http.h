#pragma once
#include <stop_token>

#include "engine/time/Time.h"

namespace engine {

// The parts of an absolute address: "ws://127.0.0.1:8480/ws-api/".
struct Url {
    std::string scheme, host, port;  // in lower case; the port is never empty
    std::string target;              // path and query, at least "/"
    bool isSecure() const { return scheme == "https" || scheme == "wss"; }

    std::string root() const;  // "http://host:port"
};
std::optional<Url> readUrl(std::string_view text);  // none unless http, https, ws or wss

// In the order sent; names count in any letter case.
struct HttpHeaders : std::vector<std::pair<std::string, std::string>> {
    using vector::vector;
    void add(std::string name, std::string value) { emplace_back(std::move(name), std::move(value)); }
    const std::string* find(std::string_view name) const;  // none when it is missing
};

enum class HttpMethod { GET, POST };

enum class HttpEnd {
    Finished,  // an answer came whole, whatever its status
    Failed,    // no connection, or it broke
    Aborted,
    ConnectTimedOut,
    TimedOut,  // the whole took too long, or it stalled
};

struct HttpResponse {
    HttpEnd end = HttpEnd::Finished;
    int status = 0;  // 0: nothing was received
    HttpHeaders headers;
    std::string body;   // empty when it went to onData
    std::string error;  // for the log; says nothing secret
};

// Nothing is kept in a cache: each request reaches the server.
struct HttpRequest {
    static constexpr std::size_t fragmentSize = 256 * 1024;  // bytes

    HttpMethod method = HttpMethod::GET;
    std::string url;
    HttpHeaders headers;
    std::string body;
    Duration connectTimeout = 5s;
    std::optional<Duration> timeout;  // of the whole exchange
    // Ends a download that gets less than a byte a second for so long. Downloads have no time-out for the whole.
    std::optional<Duration> stallTimeout;
    std::stop_token cancel;  // ends it as Aborted

    // Takes the body in pieces of `fragmentSize`, the last one shorter, on the thread of the game. The answer in `head`
    // has no body yet. The download waits while pieces wait here. A throw ends the exchange and rejects its promise.
    std::function<void(const HttpResponse& head, std::string_view fragment)> onData;
};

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
