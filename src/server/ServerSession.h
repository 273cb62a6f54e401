#pragma once
#include <deque>

#include "engine/describe/Json.h"
#include "engine/net/Peer.h"
#include "net/transport/TransportMessages.h"

namespace Game {

// The server's side of a session. It numbers and acknowledges frames, and keeps what it sends until the client has it,
// over any number of sockets.
class ServerSession {
public:
    ServerSession(std::string id, std::string playerId, std::string clientRun)
        : id(std::move(id)), playerId(std::move(playerId)), clientRun(std::move(clientRun)) {}

    void attach(Peer::Client& socket, const ClientInitMessage& init, bool isNew, Instant now);
    void detach(Instant now);
    void keepPlace();  // see Peer::Client
    void keepPlaceFor(Duration time, Instant now);
    void start(Instant now);  // the client is ready: first sends what it has missed
    void send(std::string payload, Instant now);
    void acknowledged(int upTo);
    bool isNew(int sequenceNumber) const { return !lastReceived || sequenceNumber > *lastReceived; }
    void receive(int sequenceNumber) { lastReceived = sequenceNumber; }
    void acknowledge(Instant now);

    std::size_t framesWaiting() const { return unacknowledged.size(); }
    std::size_t bytesWaiting() const { return unacknowledgedBytes; }

    const std::string id, playerId;
    const std::string clientRun;                       // the client's own id, from its start to its end
    std::shared_ptr<const HttpHeaders> clientHeaders;  // from its latest socket
    Peer::Client* client = nullptr;                    // null while there is no connection
    Instant lastSeen{};

private:
    struct Frame {
        int number;
        std::string payload;
    };
    void write(const Frame& frame, Instant now);

    std::deque<Frame> unacknowledged;
    std::size_t unacknowledgedBytes = 0;
    int nextNumber = 0;
    std::optional<int> lastReceived;
    bool hasStarted = false;  // on this socket
    bool keepsPlace = false;
    Instant keepsPlaceUntil{};  // whoever else comes
};

template <class M>
void sendFrame(Peer::Client& client, M message, Instant now) {
    message.timestamp = now;
    client.send(writeJson(TransportPointer(std::make_shared<M>(std::move(message)))));
}

}
