#pragma once
#include <map>
#include <memory>

#include "engine/net/Peer.h"

// Stands between client and server, and changes one word of what the client hears: to a name or a value that another
// version of the server may have.
//     Misheard server(game.server);
//     game.world.part<Network>().use(std::make_shared<LocalLink>(game.world, server));
struct Misheard final : engine::Peer {
    explicit Misheard(engine::Peer& server) : server(server) {}
    std::string said, heard;
    std::function<void(const engine::SocketRequest&)> comesIn;  // told of each connection before the server is
    std::function<void(const std::string&)> isAsked;            // ... and of all that the client says

    void step(engine::Instant now) override { server.step(now); }
    void request(const engine::HttpRequest& request, std::function<void(Reply)> answer) override {
        server.request(request, std::move(answer));
    }
    void opened(Client& client, const engine::SocketRequest& handshake) override {
        if (comesIn) comesIn(handshake);
        server.opened(*(ears[&client] = std::make_unique<Ear>(*this, client)), handshake);
    }
    void received(Client& client, std::string text) override {
        if (isAsked) isAsked(text);
        server.received(*ears.at(&client), std::move(text));
    }
    void closed(Client& client) override {
        server.closed(*ears.at(&client));
        ears.erase(&client);
    }

private:
    struct Ear final : Client {
        Ear(Misheard& owner, Client& client) : owner(owner), client(client) {}
        void send(std::string text) override {
            const auto& [said, heard] = std::tie(owner.said, owner.heard);
            for (std::size_t at = 0; !said.empty() && (at = text.find(said, at)) != text.npos; at += heard.size())
                text.replace(at, said.size(), heard);
            client.send(std::move(text));
        }
        void close(std::string reason) override { client.close(std::move(reason)); }
        void cut() override { client.cut(); }
        Misheard& owner;
        Client& client;
    };
    engine::Peer& server;
    std::map<Client*, std::unique_ptr<Ear>> ears;
};
