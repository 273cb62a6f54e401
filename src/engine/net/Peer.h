#pragma once
#include <functional>
#include <optional>

#include "engine/net/Http.h"

namespace engine {

// A server without sockets, threads or a clock of its own. What connects it hands it all three: a ServerPort for other
// processes, a LocalLink for games in this one. All calls come on one thread.
class Peer {
public:
    struct Reply {
        HttpResponse response;
        std::optional<std::size_t> breaksAfter;  // bytes of the body; then the connection is cut
    };
    // The WebSocket of one client; there until `closed`.
    class Client {
    public:
        virtual ~Client() = default;
        virtual void send(std::string text) = 0;
        virtual void close(std::string reason = {}) = 0;  // at most 120 bytes
        virtual void cut() = 0;                           // without a word
        // When all places of the server are taken, this one's is not given to somebody who comes later.
        virtual void keepPlace() {}
    };

    virtual ~Peer() = default;
    virtual void step(Instant now) = 0;  // before every other call, and many times a second without one
    // Addresses come without scheme and host: "/api/boot/config". Each request is answered once, now or later.
    virtual void request(const HttpRequest& request, std::function<void(Reply)> answer) = 0;
    virtual void opened(Client& client, const SocketRequest& handshake) = 0;
    virtual void received(Client& client, std::string text) = 0;
    virtual void closed(Client& client) = 0;  // whichever side ended it; last call for this client
};

}
