#pragma once
#include <memory>

#include "engine/net/Peer.h"

namespace engine {

// Puts a server on a port of this machine's loopback, for HTTP and WebSockets alike. Everything runs in `run`.
class ServerPort {
public:
    // Connections beyond the limits wait at the door, so that those inside can still open files.
    struct Limits {
        Duration opening = 10s;  // until a new connection has said what it wants
        // Without a single byte: the other side hangs, sleeps, or is gone without a word. Clients ping every 2.5 s.
        Duration silence = 8s;
        long connections = 0;  // 0: as many as the system lets this process have
        // Bytes that all clients together have asked for and don't read. Beyond it, the one with the most is cut.
        std::size_t unread = 256 << 20;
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
