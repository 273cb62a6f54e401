#pragma once
#include "engine/net/Network.h"

namespace engine {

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
