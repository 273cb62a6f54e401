/*
 * Ties sockets to players and sessions: opened identifies the player, received sorts the frames,
 * handleInit binds the socket to a new or earlier session, and closed unties it. A session
 * outlives its socket, so a client can come back to it until endOldSessions drops it. Connection
 * and session point at each other. Whoever parts them first clears the connection's pointer or
 * erases the connection, and only then detaches or destroys the session.
 */
#include "core/tasks/ZipUtils.h"
#include "core/text/Guid.h"
#include "engine/log/Log.h"
#include "server/GameServer.h"

// The server's side of the sockets: it knows who is connected, and in which session.
namespace Game {

static constexpr Duration sessionLifetime = std::chrono::hours(1);  // without a socket
static constexpr std::size_t mostFramesWaiting = 1000;    // without a socket; a client that is gone reads none of them
static constexpr std::size_t mostBytesWaiting = 8 << 20;  // always; a client may read without acknowledging
// Lower than the limit with a socket: a session with 3 MiB waiting may stay while its client is
// connected, and ends at the next endOldSessions once it is not.
static constexpr std::size_t mostBytesKept = 2 << 20;     // without a socket
static constexpr std::size_t largestMessage = 4 << 20;    // when unpacked
static constexpr std::size_t mostSessions = 4;            // for each player: some devices, and lost connections

void GameServer::endOldSessions() {
    // Collected first, so that whatever a cut sets off does not run in the middle of the walk over
    // sessions.
    std::vector<Client*> stuck;
    for (auto& [id, session] : sessions)
        if (session->client && session->bytesWaiting() > mostBytesWaiting) stuck.push_back(session->client);
    for (Client* client : stuck) client->cut();
    // No connection points at a session without a socket, so nothing has to be untied here. The
    // limits themselves are still allowed: 1000 waiting frames stay, 1001 end the session.
    std::erase_if(sessions, [this](auto& each) {
        auto& session = *each.second;
        return !session.client &&
               (time - session.lastSeen > sessionLifetime || session.framesWaiting() > mostFramesWaiting ||
                session.bytesWaiting() > mostBytesKept);
    });
    if (sessions.size() <= mostSessions) return;
    // If a player opens too many sessions, the oldest ones end.
    std::map<std::string_view, std::vector<ServerSession*>> byPlayer;
    // The keys are views into the sessions' own playerId. Erasing a group below can destroy its
    // key's text, so the loop may walk on, but nothing may be looked up in byPlayer after that.
    for (auto& [id, session] : sessions) byPlayer[session->playerId].push_back(session.get());
    for (auto& [player, his] : byPlayer) {
        if (his.size() <= mostSessions) continue;
        // Sessions without a socket come first, since false sorts before true, and then those
        // unseen for longest. The resize keeps the ones that are to end: of six sessions, the
        // first two.
        std::ranges::sort(his, {}, [](auto* each) { return std::pair(each->client != nullptr, each->lastSeen); });
        his.resize(his.size() - mostSessions);
        // Must come before the erasing, or the connections would keep pointers to destroyed
        // sessions.
        for (ServerSession* oldest : his) leave(*oldest);
        std::erase_if(sessions, [&his](auto& each) { return std::ranges::count(his, each.second.get()) > 0; });
    }
}

void GameServer::endSessionsOf(const std::string& playerId) {
    std::erase_if(sessions, [&](auto& each) {
        if (each.second->playerId != playerId) return false;
        leave(*each.second);
        return true;
    });
}

bool ServerPlayer::isConnected() const {
    return std::ranges::any_of(server.sessions,
                               [this](auto& each) { return each.second->client && each.second->playerId == id; });
}

std::vector<ServerPlayer*> GameServer::connectedPlayers() {
    // A set, so that a player with two connected sessions is listed once.
    std::set<std::string> ids;
    for (auto& [id, session] : sessions)
        if (session->client) ids.insert(session->playerId);
    std::vector<ServerPlayer*> connected;
    for (auto& id : ids)
        if (ServerPlayer* player = findPlayer(id)) connected.push_back(player);  // none if the account ends here
    return connected;
}

void GameServer::push(const std::string& playerId, std::string payload) {
    // Copies answeredSession now, so that a later change of it does not alter who is left out.
    // Sessions without a socket get the payload too, and what waits there counts towards the
    // limits in endOldSessions.
    afterwards([this, playerId, without = isForOthers ? answeredSession : "", payload = std::move(payload)] {
        for (auto& [id, session] : sessions)
            if (session->playerId == playerId && id != without) session->send(payload, time);
    });
}
bool GameServer::hasOtherSession(const std::string& playerId) const {
    return std::ranges::any_of(
        sessions, [&](auto& each) { return each.second->playerId == playerId && each.first != answeredSession; });
}

void GameServer::forgetSessions() {
    // With the pointers cleared first, closed returns early for these sockets and tells nobody
    // that a player is lost, and no connection points at what clear destroys.
    for (auto& [client, connection] : connections) connection.session = nullptr;
    cutSockets();
    sessions.clear();
}
void GameServer::cutSockets() {
    // A copy of the pointers, because closed erases from connections and would invalidate a walk
    // over the map itself.
    std::vector<Client*> open;
    for (auto& [client, connection] : connections) open.push_back(client);
    for (Client* client : open) client->cut();
}

void GameServer::opened(Client& client, const SocketRequest& handshake) {
    std::optional<std::string> playerId;
    Failure failure = attempt("an opening", [&] {
        if (handshake.url == "/ws-api/" || handshake.url == "//ws-api/") playerId = identify(handshake.headers);
        if (playerId) addPlayer(*playerId);
    });
    // A refused socket does not enter connections, so received and closed ignore it.
    if (!playerId || failure) return client.close(failure ? failure.message() : "nobody is signed in");
    auto* run = handshake.headers.find("Session-Id");
    connections[&client] = {*playerId, run ? *run : "", handshake.headers, nullptr};
}

void GameServer::closed(Client& client) {
    auto found = connections.find(&client);
    if (found == connections.end()) return;
    const Connection connection = found->second;
    connections.erase(found);
    if (!connection.session) return;
    // Detached before isConnected is asked, so that this socket no longer counts. While another
    // session of the player has a socket, the player is not lost.
    connection.session->detach(time);
    if (ServerPlayer& lost = player(connection.playerId); !lost.isConnected()) tell(PlayerMoment::Lost, lost);
}

// A frame that cannot be parsed closes the socket. One whose handling throws is only logged and
// left out, and the socket stays open.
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
    try {
        if (auto* init = dynamic_cast<ClientInitMessage*>(message.get())) return handleInit(client, connection, *init);
        // Answered before the session is looked at, so a socket without one gets its pong too.
        if (auto* ping = dynamic_cast<PingMessage*>(message.get())) {
            if (faults.holdsPongs) return;
            PongMessage pong;
            pong.pingId = ping->pingId;
            pong.pingReceivedTime = time;
            return sendFrame(client, std::move(pong), time);
        }
        ServerSession* session = connection.session;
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
    // Must come before the cut: closed then returns at the missing session, instead of detaching
    // it again when a newer socket may already hold it.
    connections[client].session = nullptr;
    session.detach(time);
    client->cut();
}

// The message to a device when its player has signed in on another one.
static std::string playsElsewhere() {
    const auto message = std::make_shared<ServerErrorMessage>();
    message->exception = ServiceException{"another device plays on", "INVALID_SESSION_ID", ""};
    return writeJson(std::shared_ptr<ApplicationMessage>(message));
}

void GameServer::handleInit(Client& client, Connection& connection, const ClientInitMessage& init) {
    auto refuse = [&](SessionStatus status) {
        ServerInitMessage answer;
        answer.sessionStatus = status;
        answer.serverId = "local";
        sendFrame(client, std::move(answer), time);
    };
    if (connection.session) return;
    // With 2 here, the first two inits are refused and the third goes on. A refusal leaves the
    // socket open for it.
    if (faults.notReadyAnswers > 0) return --faults.notReadyAnswers, refuse(SessionStatus::NOT_READY);
    ServerPlayer& who = player(connection.playerId);
    // Asked before endSessionsOf or leave cuts a socket, which could make a player who was here
    // all along seem to return.
    bool isNew = !init.sessionId, wasConnected = who.isConnected();
    if (isNew) {
        endSessionsOf(connection.playerId);  // the game on the other device is told when it asks for its session
        auto made = std::make_unique<ServerSession>(newGuid(), connection.playerId, connection.clientRun);
        connection.session = made.get();
        sessions[made->id] = std::move(made);
    } else {
        auto found = sessions.find(*init.sessionId);
        // Knowing an id is not enough: the session must also belong to the player of this socket.
        const bool isKnown =
            !faults.knowsNoSession && found != sessions.end() && found->second->playerId == connection.playerId;
        const bool isElsewhere = std::ranges::any_of(sessions, [&](auto& each) {
            return each.second->playerId == connection.playerId && each.second->clientRun != connection.clientRun;
        });
        if (!isKnown && isElsewhere) {
            // Lives only for this one message, under the id that the client asked for. It enters
            // neither sessions nor connection, so received goes on dropping what needs a session.
            ServerSession farewell(*init.sessionId, connection.playerId, connection.clientRun);
            farewell.attach(client, init, false, time);
            farewell.start(time);
            return farewell.send(playsElsewhere(), time);
        }
        if (!isKnown) return refuse(SessionStatus::NOT_FOUND);
        connection.session = found->second.get();
    }
    ServerSession& session = *connection.session;
    // Does nothing for a new session. For one taken up again, the older socket must go before
    // attach sets this one.
    leave(session);
    session.clientHeaders = connection.headers;
    session.attach(client, init, isNew, time);
    if (isNew || !wasConnected) tell(isNew ? PlayerMoment::Came : PlayerMoment::Returned, who);
}

void GameServer::handleEncapsulated(Client& client, Connection& connection, const EncapsulatedMessage& frame) {
    ServerSession& session = *connection.session;
    if (session.bytesWaiting() > mostBytesWaiting) return client.cut();  // the client asks for too much within one step
    bool isNew = session.isNew(frame.sequenceNumber);
    // Noted before the payload is handled, so a frame whose handling throws is not handled again
    // when it is repeated.
    if (isNew) session.receive(frame.sequenceNumber);
    auto cut =
        faults.cutAt && faults.cutAt->frame == frame.sequenceNumber ? std::optional(faults.cutAt->when) : std::nullopt;
    if (cut) faults.cutAt.reset();
    // Repeated frames are acknowledged too, since the first acknowledgement may have been lost
    // with its socket. Only new ones are handled below.
    if (cut != ServerFaults::Cut::BeforeAcknowledging) session.acknowledge(time);
    if (isNew) {
        std::string payload = frame.payload.text;
        if (frame.payloadFormat == PayloadFormat::BASE64_GZIP)
            payload = ZipUtils::unzipBytesToString(ZipUtils::decodeStringToBytes(readJson<Json>(payload).asText()),
                                                   largestMessage);
        handleMessage(session, payload);
    }
    // After the handling: with BeforeAcknowledging, the message has taken effect though its
    // acknowledgement was not sent, and a repetition meets isNew as false.
    if (cut) client.cut();
}

}
