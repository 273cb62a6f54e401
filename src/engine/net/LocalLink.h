#pragma once
#include "engine/net/Network.h"
#include "engine/net/Peer.h"

namespace engine {

// Connects a game to a server inside its process, without threads, on the clock of the game: client and server step
// together, the same way each time. Messages travel at least one frame each way and keep their order.
//     world.part<Network>().use(std::make_shared<LocalLink>(world, server));
class LocalLink final : public NetworkLink {
public:
    LocalLink(World& world, Peer& peer);  // the peer outlives it
    ~LocalLink() override;
    Promise<HttpResponse> send(HttpRequest request) override;
    std::unique_ptr<Socket> open(SocketRequest request, SocketEvents events) override;
    void deliver() override;

    // How the way to the server is, from now on.
    struct Weather {
        Duration delay{};           // each way
        Duration clockAhead{};      // of the server's clock before the game's
        bool isHanging = false;     // nothing comes through and nobody says so; what was sent arrives once this is over
        bool isDown = false;        // nobody answers the door
        int messagesUntilCut = 0;   // of sockets, both ways; the last one is lost with them. 0: no cut
        double bytesPerSecond = 0;  // of sockets, both ways together. 0: no limit
    };
    Weather& weather();
    void cutSockets();  // what is under way is lost, both ends notice
    int messagesCarried() const;

private:
    struct Line;
    struct Exchange;
    class End;
    class ClientEnd;
    std::shared_ptr<Line> line;
};

}
