#pragma once
#include <memory>

#include "engine/net/Peer.h"

namespace engine {

// Puts a server on a port of this machine's loopback, for HTTP and WebSockets alike. Everything runs in `run`.
class ServerPort {
public:
    ServerPort(Peer& peer, int port);  // 0: any free one. Throws std::runtime_error when it is taken
    ~ServerPort();
    int port() const;
    void run();   // until `stop`
    void stop();  // from any thread

private:
    class Service;
    std::unique_ptr<Service> service;
};

}
