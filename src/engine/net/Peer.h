#pragma once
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
        // When all places of the server are taken, who comes later gets that of a client who has asked for nothing for
        // longest. Only the peer knows which messages ask for something: pings do not.
        virtual void hasAsked() {}
        // It is no stranger: many others who come at once take each other's places, and none of its time with the peer.
        virtual void keepPlace() {}
        // Nobody takes its place meanwhile. If strangers keep all places, the youngest of them goes.
        virtual void keepPlaceFor(Duration time) { (void)time; }
    };

    virtual ~Peer() = default;
    virtual void step(Instant now) = 0;  // before every other call, and many times a second without one
    // Addresses come without scheme and host: "/api/boot/config". Each request is answered once, now or later.
    virtual void request(const HttpRequest& request, std::function<void(Reply)> answer) = 0;
    virtual void opened(Client& client, const SocketRequest& handshake) = 0;
    virtual void received(Client& client, std::string text) = 0;
    virtual void closed(Client& client) = 0;  // whichever side ended it; last call for this client
};

// Puts a server on a port of this machine's loopback, for HTTP and WebSockets alike. Everything runs in `run`.
class ServerPort {
public:
    // Whoever can reach the port can ask for more than there is. Then somebody has to go, and those who take or say little
    // for long go first.
    struct Limits {
        Duration opening = 10s;  // until a new connection has said what it wants
        // Without a single byte: the other side hangs, sleeps, or is gone without a word. Clients ping every 2.5 s.
        Duration silence = 8s;
        // For a whole message, and for each piece that is taken of an answer: a slow line gets all of it in the end.
        Duration message = 30s;
        // Beyond it, who has asked for nothing for longest makes room for who comes (see Peer::Client). 0: as many as the
        // system lets this process have, so that the peer can still open files
        long connections = 0;
        // Bytes that are there for all clients together: what they have begun to say, and what they have yet to take. The
        // process needs up to three times as much.
        std::size_t held = 128 << 20;
    };
    ServerPort(Peer& peer, int port) : ServerPort(peer, port, Limits{}) {}
    ServerPort(Peer& peer, int port,
               Limits limits);  // port 0: any free one. Throws std::runtime_error when it is taken
    ~ServerPort();
    int port() const;
    void run();   // until `stop`
    void stop();  // from any thread

private:
    class Service;
    std::unique_ptr<Service> service;
};

}
