#include "server/ServerSession.h"

namespace Game {

void ServerSession::attach(Peer::Client& socket, const ClientInitMessage& init, bool isNew, Instant now) {
    client = &socket;
    hasStarted = false;
    lastSeen = now;
    if (keepsPlace) socket.keepPlace();
    if (init.ackSequenceNumber) acknowledged(*init.ackSequenceNumber);
    ServerInitMessage answer;
    answer.sessionId = id;
    answer.sessionStatus = isNew ? SessionStatus::CREATED : SessionStatus::RESUMED;
    answer.serverId = "local";
    answer.ackSequenceNumber = lastReceived;
    sendFrame(socket, std::move(answer), now);
}

void ServerSession::detach(Instant now) {
    client = nullptr;
    hasStarted = false;
    lastSeen = now;
}

void ServerSession::keepPlace() {
    keepsPlace = true;
    if (client) client->keepPlace();
}

void ServerSession::start(Instant now) {
    if (std::exchange(hasStarted, true)) return;
    for (auto& frame : unacknowledged) write(frame, now);
}

void ServerSession::send(std::string payload, Instant now) {
    unacknowledgedBytes += payload.size();
    unacknowledged.push_back({nextNumber++, std::move(payload)});
    if (client && hasStarted) write(unacknowledged.back(), now);
}

void ServerSession::write(const Frame& frame, Instant now) {
    EncapsulatedMessage message;
    message.sequenceNumber = frame.number;
    message.payload.text = frame.payload;
    sendFrame(*client, std::move(message), now);
}

void ServerSession::acknowledged(int upTo) {
    while (!unacknowledged.empty() && unacknowledged.front().number <= upTo) {
        unacknowledgedBytes -= unacknowledged.front().payload.size();
        unacknowledged.pop_front();
    }
}

void ServerSession::acknowledge(Instant now) {
    if (!client || !lastReceived) return;
    AckMessage ack;
    ack.ackSequenceNumber = *lastReceived;
    sendFrame(*client, std::move(ack), now);
}

}
