#pragma once
#include <thread>

#include "engine/net/Peer.h"

// A server on a thread of its own, as near as another process.
struct ServedPeer {
    explicit ServedPeer(engine::Peer& peer, engine::ServerPort::Limits limits = {})
        : port(peer, 0, limits), thread([this] { port.run(); }) {}
    ~ServedPeer() { port.stop(); }
    std::string address() const { return "127.0.0.1:" + std::to_string(port.port()); }

    engine::ServerPort port;
    std::jthread thread;
};
