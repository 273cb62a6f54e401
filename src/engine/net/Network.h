#pragma once
#include "engine/async/Promise.h"
#include "engine/net/Http.h"

namespace engine {

class World;

// A way to reach others: the real network, or a link to a server inside this process (see LocalLink).
class NetworkLink {
public:
    virtual ~NetworkLink() = default;
    virtual Promise<HttpResponse> send(HttpRequest request) = 0;
    virtual std::unique_ptr<Socket> open(SocketRequest request, SocketEvents events) = 0;
    virtual void deliver() {}  // see Network
};

// Everything that a game sends to others goes through here: `world.part<Network>()`.
class Network {
public:
    explicit Network(World& world) : world(world) {}

    // The promise settles on the game's own thread. It is rejected only with what `onData` threw: that nobody answered,
    // or not with 200, stands in the response.
    Promise<HttpResponse> send(HttpRequest request) {
        if (!request.cancel.stop_possible()) request.cancel = everything.get_token();
        return link().send(std::move(request));
    }
    // Ends all exchanges under way but those that have a stop token of their own: their callers end those.
    void abortAll() { std::exchange(everything, {}).request_stop(); }
    // Fails by its events, never by a throw.
    std::unique_ptr<Socket> open(SocketRequest request, SocketEvents events) {
        return link().open(std::move(request), std::move(events));
    }

    // Answers arrive at the start of each frame. This is for the rare caller that holds the frame until one is there.
    // It hands over all answers that have come, also those to others, inside the caller's stack.
    void deliver() { link().deliver(); }

    void use(std::shared_ptr<NetworkLink> wanted) { current = std::move(wanted); }

private:
    NetworkLink& link();  // the real one unless another was named; without threads nobody is reached

    World& world;
    std::stop_source everything;
    std::shared_ptr<NetworkLink> current;
};

// The network of this machine. One thread serves all HTTP exchanges, another all sockets; each begins at first use.
class SystemLink final : public NetworkLink {
public:
    explicit SystemLink(World& world);
    ~SystemLink() override;  // ends what is under way; no callback comes after it
    Promise<HttpResponse> send(HttpRequest request) override;
    std::unique_ptr<Socket> open(SocketRequest request, SocketEvents events) override;
    void deliver() override;  // of HTTP only

private:
    class HttpThread;
    class SocketThread;
    struct End {
        void operator()(HttpThread* thread) const;
        void operator()(SocketThread* thread) const;
    };
    World& world;
    std::unique_ptr<HttpThread, End> http;
    std::unique_ptr<SocketThread, End> sockets;
};

}
