/*
 * Carries messages between the server and its players across broken sockets. A session numbers
 * each payload and holds it until the client acknowledges it, so a client that resumes gets what
 * it missed. On a new socket, opened identifies the player, an init message joins the connection
 * to a session, and a start message lets the payloads flow. Connection and session point at each
 * other, so both ends have to be undone when a socket is lost or replaced, before the session is
 * erased.
 */
#include "server/ServerSession.h"

#include "core/tasks/ZipUtils.h"
#include "core/text/Guid.h"
#include "engine/log/Log.h"
#include "server/GameServer.h"

namespace Game {

void ServerSession::attach(Peer::Client& socket, const ClientInitMessage& init, bool isNew, Instant now) {
    client = &socket;
    // Holds back payloads until the client sends its start message on this socket; until then they
    // only queue.
    hasStarted = false;
    lastSeen = now;
    // The session remembers a kept place and passes it on to every socket it gets, with just the
    // time that is left.
    if (keepsPlace) socket.keepPlace();
    if (keepsPlaceUntil > now) socket.keepPlaceFor(keepsPlaceUntil - now);
    // Has to come before start, which sends all that still waits. If 5 to 8 wait and the client
    // reports 6, only 7 and 8 are sent again.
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
void ServerSession::keepPlaceFor(Duration time, Instant now) {
    keepsPlaceUntil = now + time;
    if (client) client->keepPlaceFor(time);
}

void ServerSession::start(Instant now) {
    // A second start on the same socket must not send everything twice. The first one needs an
    // attached client, since write does not check for it.
    if (std::exchange(hasStarted, true)) return;
    for (auto& frame : unacknowledged) write(frame, now);
}

void ServerSession::send(std::string payload, Instant now) {
    // The payload is queued even if it can be written at once, because only an acknowledgement
    // proves that it arrived. Without a started client it waits for start.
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
    // One number acknowledges all frames up to it. The queue is in rising order, so it is enough
    // to look at the front, and a repeated or older number removes nothing.
    while (!unacknowledged.empty() && unacknowledged.front().number <= upTo) {
        unacknowledgedBytes -= unacknowledged.front().payload.size();
        unacknowledged.pop_front();
    }
}

void ServerSession::acknowledge(Instant now) {
    // Before the first frame of the client there is no number to report.
    if (!client || !lastReceived) return;
    AckMessage ack;
    ack.ackSequenceNumber = *lastReceived;
    sendFrame(*client, std::move(ack), now);
}

// --- the server's side of the sockets: it knows who is connected, and in which session

static constexpr Duration sessionLifetime = std::chrono::hours(1);  // without a socket
static constexpr std::size_t mostFramesWaiting = 1000;    // without a socket; a client that is gone reads none of them
static constexpr std::size_t mostBytesWaiting = 8 << 20;  // always; a client may read without acknowledging
static constexpr std::size_t mostBytesKept = 2 << 20;     // without a socket
static constexpr std::size_t mostBytesOfAll = 256 << 20;  // waiting in all sessions together
static constexpr std::size_t largestMessage = 4 << 20;    // when unpacked

// What may wait in one session now, so that the memory is enough for all: those with the most go first.
static std::size_t shareOfEach(const auto& sessions) {
    std::size_t all = 0;
    for (auto& [id, session] : sessions) all += session->bytesWaiting();
    // Within the common limit only the limit of each session counts.
    if (all <= mostBytesOfAll) return mostBytesWaiting;
    std::vector<std::size_t> waiting;
    for (auto& [id, session] : sessions) waiting.push_back(session->bytesWaiting());
    std::ranges::sort(waiting, std::greater());
    std::size_t share = 0;
    // Takes off the largest until the rest fits. With a limit of 10 and sessions of 6, 5 and 3,
    // the sum of 14 falls to 8 after the 6, and the share is 5. The 1 is subtracted because
    // callers drop what is greater than the share: the session just taken off must be over it, and
    // so are others of equal size.
    for (auto largest = waiting.begin(); all > mostBytesOfAll; ++largest) all -= *largest, share = *largest - 1;
    return std::min(share, mostBytesWaiting);
}

void GameServer::endOldSessions() {
    const std::size_t share = shareOfEach(sessions);
    // A session with an open socket is not erased here, since its connection still points to it.
    // Its socket is cut instead.
    std::vector<Client*> stuck;
    for (auto& [id, session] : sessions)
        if (session->client && session->bytesWaiting() > share) stuck.push_back(session->client);
    for (Client* client : stuck) client->cut();
    // Without a socket, stricter limits hold: 2 MiB instead of 8, or the share if that is smaller.
    std::erase_if(sessions, [this, share](auto& each) {
        auto& session = *each.second;
        return !session.client &&
               (time - session.lastSeen > sessionLifetime || session.framesWaiting() > mostFramesWaiting ||
                session.bytesWaiting() > std::min(share, mostBytesKept));
    });
}

ServerSession* GameServer::sessionOf(const std::string& playerId) const {
    const auto found = sessions.find(playerId);
    return found == sessions.end() ? nullptr : found->second.get();
}
void GameServer::endSession(const std::string& playerId) {
    // The connection holds a plain pointer to the session, which must be cleared before the
    // session is destroyed.
    if (ServerSession* session = sessionOf(playerId)) leave(*session);
    sessions.erase(playerId);
}

bool ServerPlayer::isConnected() const {
    const ServerSession* session = server.sessionOf(id);
    return session && session->client;
}

void ServerPlayer::keepPlace() {
    if (ServerSession* session = server.sessionOf(id)) session->keepPlace();
}
void ServerPlayer::keepPlaceFor(Duration time) {
    if (ServerSession* session = server.sessionOf(id)) session->keepPlaceFor(time, server.now());
}

std::vector<ServerPlayer*> GameServer::connectedPlayers(Duration orLately) {
    std::vector<ServerPlayer*> connected;
    for (auto& [id, session] : sessions) {
        // `lastSeen` is set when a socket is attached or detached, so this also takes players who
        // lost theirs less than `orLately` ago. Zero leaves only those with a socket.
        const bool isThere = session->client || time - session->lastSeen < orLately;
        if (ServerPlayer* player = isThere ? findPlayer(id) : nullptr)  // none if the account ends here
            connected.push_back(player);
    }
    return connected;
}

void GameServer::push(const std::string& playerId, std::string payload) {
    // The session is looked up when the payload is sent, not now, because it may have ended or
    // been replaced by then. A player without one gets nothing.
    afterwards([this, playerId, payload = std::move(payload)]() mutable {
        if (ServerSession* session = sessionOf(playerId)) session->send(std::move(payload), time);
    });
}

void GameServer::forgetSessions() {
    // With the pointers cleared first, closed finds no session: it touches none of those about to
    // be destroyed and tells nobody that a player was lost.
    for (auto& [client, connection] : connections) connection.session = nullptr;
    cutSockets();
    sessions.clear();
}
void GameServer::cutSockets() {
    // The sockets are copied because closed erases from `connections`, which would upset a loop
    // over it if a cut leads there at once.
    std::vector<Client*> open;
    for (auto& [client, connection] : connections) open.push_back(client);
    for (Client* client : open) client->cut();
}

void GameServer::opened(Client& client, const SocketRequest& handshake) {
    std::optional<std::string> playerId;
    Failure failure = attempt("an opening", [&] {
        // Any other address leaves `playerId` empty and is refused like a missing login.
        if (handshake.url == "/ws-api/" || handshake.url == "//ws-api/") playerId = identify(handshake.headers);
        if (playerId) addPlayer(*playerId);
    });
    if (!playerId || failure) return client.close(failure ? failure.message() : "nobody is signed in");
    auto* run = handshake.headers.find("Session-Id");
    // The session stays null until the init message arrives.
    connections[&client] = {*playerId, run ? *run : "", handshake.headers, nullptr};
}

void GameServer::closed(Client& client) {
    auto found = connections.find(&client);
    if (found == connections.end()) return;
    // A copy, as erasing destroys the original and the session and player are still needed.
    const Connection connection = found->second;
    connections.erase(found);
    // Empty if no init succeeded, or if leave has already given the session to another socket.
    // Then the player is not lost.
    if (!connection.session) return;
    // Detached before telling, so that isConnected is already false for whoever hears of it.
    connection.session->detach(time);
    tell(PlayerMoment::Lost, player(connection.playerId));
}

void GameServer::received(Client& client, std::string text) {
    auto found = connections.find(&client);
    if (found == connections.end()) return;
    Connection& connection = found->second;
    TransportPointer message;
    try {
        message = readJson<TransportPointer>(text);
    } catch (const JsonError& error) {
        logWarning("the server cannot read a frame: " + std::string(error.what()));
        return client.close("unreadable");
    }
    // A frame that can be read but fails while it is handled is only logged; the socket stays open
    // for the next ones.
    try {
        if (auto* init = dynamic_cast<ClientInitMessage*>(message.get())) return handleInit(client, connection, *init);
        if (auto* ping = dynamic_cast<PingMessage*>(message.get())) {
            if (faults.holdsPongs) return;
            PongMessage pong;
            pong.pingId = ping->pingId;
            pong.pingReceivedTime = time;
            return sendFrame(client, std::move(pong), time);
        }
        ServerSession* session = connection.session;
        // Before a successful init, everything but init and ping is ignored.
        if (!session) return;
        if (dynamic_cast<StartMessage*>(message.get()))
            session->start(time);
        else if (auto* ack = dynamic_cast<AckMessage*>(message.get()))
            session->acknowledged(ack->ackSequenceNumber);
        else if (auto* frame = dynamic_cast<EncapsulatedMessage*>(message.get()))
            handleEncapsulated(client, connection, *frame);
    } catch (...) {
        logWarning("the server left out a frame: " + Failure::current().message());
    }
}

// Closes the session's socket, if it has one, because another socket takes its place.
void GameServer::leave(ServerSession& session) {
    Client* client = session.client;
    if (!client) return;
    // Cleared before the cut, so that closed does not detach the session from its next socket or
    // report the player as lost.
    connections[client].session = nullptr;
    session.detach(time);
    client->cut();
}

// The message that ends a game.
static std::string fatal(const ServiceException& why) {
    const auto message = std::make_shared<ServerErrorMessage>();
    message->exception = why;
    return writeJson(std::shared_ptr<ApplicationMessage>(message));
}
void ServerPlayer::sendAway(const ServiceException& why) { server.push(id, fatal(why)); }

void GameServer::handleInit(Client& client, Connection& connection, const ClientInitMessage& init) {
    auto refuse = [&](SessionStatus status) {
        ServerInitMessage answer;
        answer.sessionStatus = status;
        answer.serverId = "local";
        sendFrame(client, std::move(answer), time);
    };
    // A connection gets one session; a further init is ignored.
    if (connection.session) return;
    if (faults.notReadyAnswers > 0) {
        --faults.notReadyAnswers;
        return refuse(SessionStatus::NOT_READY);
    }
    ServerPlayer& who = player(connection.playerId);
    // Read before endSession or leave can detach the old socket, which would make everyone look
    // disconnected.
    bool isNew = !init.sessionId, wasConnected = who.isConnected();
    if (isNew) {
        endSession(connection.playerId);  // the game on another device is told when it asks for its session
        sessions[connection.playerId] =
            std::make_unique<ServerSession>(newGuid(), connection.playerId, connection.clientRun);
    } else {
        const ServerSession* latest = sessionOf(connection.playerId);
        const bool isKnown = !faults.knowsNoSession && latest && latest->id == *init.sessionId;
        // The session asked for is gone and the present one belongs to another run of the client.
        // A plain refusal would not say why, so a short-lived session under the old id delivers
        // the fatal message. It must be started before it sends, or the message would only queue.
        // It is not stored, and the connection remains without a session.
        if (!isKnown && latest && latest->clientRun != connection.clientRun) {
            ServerSession farewell(*init.sessionId, connection.playerId, connection.clientRun);
            farewell.attach(client, init, false, time);
            farewell.start(time);
            return farewell.send(fatal({"another device plays on", "INVALID_SESSION_ID", ""}), time);
        }
        if (!isKnown) return refuse(SessionStatus::NOT_FOUND);
    }
    ServerSession& session = *sessionOf(connection.playerId);
    connection.session = &session;
    // When a session is resumed while its old socket is still open, that one is cut before the new
    // one is attached.
    leave(session);
    session.clientHeaders = std::make_shared<const HttpHeaders>(connection.headers);
    session.attach(client, init, isNew, time);
    // Resuming over a socket that was still connected tells nothing, because the player was never
    // away.
    if (isNew || !wasConnected) tell(isNew ? PlayerMoment::Came : PlayerMoment::Returned, who);
}

void GameServer::handleEncapsulated(Client& client, Connection& connection, const EncapsulatedMessage& frame) {
    ServerSession& session = *connection.session;
    // Comes before the frame counts as received, so it is not acknowledged and can be sent again.
    if (session.bytesWaiting() > mostBytesWaiting) return client.cut();  // the client asks for too much within one step
    // A client that missed an acknowledgement may repeat a frame. It is acknowledged again, but
    // its command is not applied twice.
    bool isNew = session.isNew(frame.sequenceNumber);
    if (isNew) session.receive(frame.sequenceNumber), client.hasAsked();
    auto cut =
        faults.cutAt && faults.cutAt->frame == frame.sequenceNumber ? std::optional(faults.cutAt->when) : std::nullopt;
    if (cut) faults.cutAt.reset();
    // Confirms arrival, not success: the message is handled afterwards, and a failure there does
    // not take this back.
    if (cut != ServerFaults::Cut::BeforeAcknowledging) session.acknowledge(time);
    if (isNew) {
        std::string payload = frame.payload.text;
        // Such a payload is a JSON string with base64 in it, which holds the gzip data. The limit
        // keeps a small frame from unpacking into a huge text.
        if (frame.payloadFormat == PayloadFormat::BASE64_GZIP)
            payload = ZipUtils::unzipBytesToString(ZipUtils::decodeStringToBytes(readJson<Json>(payload).asText()),
                                                   largestMessage);
        handleMessage(session, payload);
    }
    if (cut) client.cut();
}

}
