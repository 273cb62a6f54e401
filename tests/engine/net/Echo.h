#pragma once
#include <atomic>
#include <mutex>

#include "engine/net/Peer.h"

// Answers what it is asked for by the address, and repeats what a socket says.
struct Echo : engine::Peer {
    void step(engine::Instant) override {}
    void request(const engine::HttpRequest& request, std::function<void(Reply)> answer) override {
        if (request.url == "/silent") return held.push_back(answer);
        Reply reply{{.status = request.url == "/missing" ? 404 : 200}};
        reply.response.headers.add("X-Seen",
                                   request.headers.find("x-sent") ? *request.headers.find("x-sent") : "nothing");
        reply.response.body = request.method == engine::HttpMethod::POST ? request.body : std::string(700'000, 'g');
        if (request.url == "/broken") reply.breaksAfter = 300'000;
        answer(reply);
    }
    void opened(Client& client, const engine::SocketRequest& handshake) override {
        ++come;
        auto* name = handshake.headers.find("Player");
        client.send("hello " + (name ? *name : "nobody"));
    }
    void received(Client& client, std::string text) override {
        if (text == "close")
            client.close("as you wish");
        else if (text == "cut")
            client.cut();
        else
            client.send(text);
    }
    void closed(Client&) override { ++gone; }

    std::vector<std::function<void(Reply)>> held;
    std::atomic<int> come = 0, gone = 0;
};

// What a socket has told.
struct Heard {
    std::mutex mutex;
    std::vector<std::string> texts;
    std::string end;
    std::atomic<int> anything = 0;

    void add(std::string text) {
        std::lock_guard lock(mutex);
        texts.push_back(std::move(text));
    }
    void finish(std::string how) {
        std::lock_guard lock(mutex);
        end = std::move(how);
    }
    std::size_t count() {
        std::lock_guard lock(mutex);
        return texts.size();
    }
    bool hasEnded() {
        std::lock_guard lock(mutex);
        return !end.empty();
    }
    engine::SocketEvents events() {
        return {.opened = [this] { add("opened"); },
                .received = [this](std::string text) { add(std::move(text)); },
                .heard = [this](std::size_t bytes) { anything += int(bytes); },
                .closed = [this](int code, std::string reason) { finish("closed " + std::to_string(code) + reason); },
                .failed = [this](std::string) { finish("failed"); }};
    }
};
