#pragma once
#include "engine/net/Peer.h"

// Stands between client and server, and passes on all that a test does not change.
struct Relay : engine::Peer {
    explicit Relay(engine::Peer& server) : server(server) {}
    void step(engine::Instant now) override { server.step(now); }
    void request(const engine::HttpRequest& request, std::function<void(Reply)> answer) override {
        server.request(request, std::move(answer));
    }
    void opened(Client& client, const engine::SocketRequest& handshake) override { server.opened(client, handshake); }
    void received(Client& client, std::string text) override { server.received(client, std::move(text)); }
    void closed(Client& client) override { server.closed(client); }

protected:
    engine::Peer& server;
};
