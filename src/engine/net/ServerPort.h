#pragma once
#include <memory>

#include "engine/net/Peer.h"

namespace engine {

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
        // Beyond it, who keeps no place (Peer::Client::keepPlace) makes room for who comes. 0: as many as the system lets
        // this process have, so that the peer can still open files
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
