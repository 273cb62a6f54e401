/*
 * Keeps a session with the server going across several sockets and carries numbered messages both
 * ways. openWebSocketConnection opens a socket whose events pass through the deferred action queue
 * to the handle methods. Arriving texts wait in receiveQueue, are parsed in batches and go to
 * processReceivedMessage, while outgoing frames pass through writeMessageToWebSocket and
 * sendQueue. processServerInit completes the handshake and resends what pendingAckQueue still
 * holds. socketId ties events, timers and batches to one socket, whereas connectAttempt and its
 * timeout can span several sockets until a session is established or the attempt fails.
 */
#include "net/transport/TransportLayer.h"

#include "core/time/TimeUtil.h"
#include "engine/async/Background.h"
#include "engine/describe/Json.h"
#include "net/transport/WebSocketDefereredActionHandler.h"

namespace Game {

namespace {

constexpr Seconds watchInterval = 0.25s, attemptStep = 1s;
constexpr Duration largestLead = 2s;  // how far a message may be ahead of the estimated server time
// If this many bytes arrive between two checks, a large text is being transferred. A ping or its answer then has to
// wait for it.
constexpr std::size_t bytesOfTransfer = 500;

// Long frames are converted to text and back on another thread, all waiting ones together. Each change of thread costs
// a frame of the game, and a millisecond or more on a busy machine. So frames that take less time than that are
// converted right here.
constexpr std::size_t mostInOneStep = 32, readAtOnce = 4096, writtenAtOnce = 4096;  // frames, bytes, bytes

// The result of one conversion. If it fails, the failure belongs to this frame only and does not affect the others.
template <class T>
struct Converted {
    T value{};
    Failure failure;
};
template <class T, class From>
std::vector<Converted<T>> converted(const std::vector<From>& all, T (*convert)(const From&)) {
    // Sized up front, so that result i belongs to input i even if an earlier conversion failed; a
    // failed entry keeps its default value.
    std::vector<Converted<T>> results(all.size());
    for (std::size_t i = 0; i < all.size(); ++i) try {
            results[i].value = convert(all[i]);
        } catch (...) {
            results[i].failure = Failure::current();
        }
    return results;
}

// None for a long frame, and for one that cannot be written. The other thread then tries again and reports the reason.
std::optional<std::string> shortText(const TransportPointer& message) try {
    auto* encapsulated = dynamic_cast<const EncapsulatedMessage*>(message.get());
    if (!encapsulated) return writeFrame(message);
    auto payload = writeShortJson(encapsulated->applicationMessage, writtenAtOnce);
    if (!payload) return std::nullopt;
    // Works on a copy, because the caller's frame must keep its applicationMessage for the other
    // thread if this attempt yields nothing.
    auto frame = std::make_shared<EncapsulatedMessage>(*encapsulated);
    frame->payload.text = std::move(*payload);
    // writeFrame makes the payload anew whenever a message is set. Without one it keeps the text
    // that was just stored.
    frame->applicationMessage = nullptr;
    return writeFrame(frame);
} catch (...) {
    return std::nullopt;
}

bool hasHandler() { return WebSocketDefereredActionHandler::instanceValid(); }

}

TransportLayer::TransportLayer(Callbacks callbacks)
    : world(World::current()), callbacks(std::move(callbacks)), routines(world) {}

void TransportLayer::start() {
    if (enabled) return;
    addConnectionLogEntry("Starting connection");
    // Must be set before the call below, which does nothing while the layer is not enabled.
    enabled = true;
    openWebSocketConnection();
}

void TransportLayer::stop() {
    // Cleared first, because shutDown can call listeners, and a resume from one of them must not
    // open a socket.
    enabled = false;
    shutDown("Stopping connection");
}

void TransportLayer::pause() {
    if (std::exchange(paused, true)) return;
    // Read before shutDown, which resets the state. Without a socket the flag keeps its value, so
    // a pause between two sockets does not forget that a session was interrupted earlier.
    if (state != State::NoSocket) resumingFlag = sessionEstablished();
    shutDown("Pausing connection");
}

Promise<> TransportLayer::resume() {
    if (std::exchange(paused, false)) {
        addConnectionLogEntry("Resuming connection");
        openWebSocketConnection();
    }
    // If a socket was just requested, connectAttempt is set by now. If the layer is not enabled,
    // nothing is awaited and the promise is already resolved.
    return connectAttempt ? *connectAttempt : Promise<>::resolved();
}

bool TransportLayer::closeSocket() {
    // A socket that is still opening does not count. The state is left alone here; the closed
    // event changes it later, by way of the receive queue and releaseSocket.
    if (state != State::Handshaking && state != State::Established) return false;
    webSocket->close();
    return true;
}

// Stops everything, whatever the state is. If a running attempt went on, it would end in a fatal message about a
// connection that nobody wants.
void TransportLayer::shutDown(std::string_view logEntry) {
    // The promise is dropped without an answer. Whoever wants to reject it has to copy it first,
    // as failConnectAttempt does.
    connectAttempt.reset();
    attemptTimeout.kill();
    reopening.kill();
    resumeSessionDeadline.reset();
    lastException = {};
    // The steps above also matter without a socket, because an attempt and a reopening timer can
    // be running between two sockets.
    if (state == State::NoSocket) return;
    addConnectionLogEntry(std::string(logEntry));
    if (state != State::Opening) webSocket->close();
    releaseSocket();
}

void TransportLayer::releaseSocket() {
    // Remembered before the state changes, because listeners are told last. They then find
    // everything reset and may even open a new socket. The session id, the sequence numbers and
    // pendingAckQueue are kept for resuming.
    bool wasEstablished = sessionEstablished();
    receiveQueue.clear();
    sendQueue.clear();
    webSocket.reset();
    state = State::NoSocket;
    // Makes queued events, ping timers, running batches and the watching routine of the old socket
    // stale. If it was number 5, the number is now 6 and the next socket gets 7.
    ++socketId;
    currentServerId.clear();
    pendingPingMessage.reset();
    if (wasEstablished) sessionEstablishedChanged(false);
}

void TransportLayer::openWebSocketConnection() {
    if (!enabled || paused || state != State::NoSocket || !hasHandler()) return;
    reopening.kill();
    int id = ++socketId;
    SocketRequest request;
    try {
        request.url = callbacks.urlSupplier();
        if (callbacks.requestDecorator) callbacks.requestDecorator(request.headers);
    } catch (...) {  // nobody is signed in, for example; this may have changed by the next attempt
        // Kept as the cause that is reported if the whole attempt runs out of time. The state is
        // still NoSocket, so the delayed call can try again.
        lastException = Failure::current();
        if (!connectAttempt) scheduleConnectionTimeout();
        return reopenAfter(afterErrorDelay);
    }

    // Shared by the socket's callback and watchSocket. The callback adds to it directly instead of
    // going through the queue, hence the atomic.
    auto bytesHeard = std::make_shared<std::atomic<std::size_t>>(0);
    auto queue = WebSocketDefereredActionHandler::instance()->queue();
    auto later = [queue, self = Ref<TransportLayer>(this), id](auto action) {
        queue->add([self, id, action = std::move(action)]() mutable {
            // Checked when the action runs, not when it is queued, since the layer may be gone or
            // may have moved on to another socket in between.
            if (self && self->socketId == id) action(*self);
        });
    };
    state = State::Opening;
    webSocket = world.part<Network>().open(
        std::move(request),
        {
            .opened = [later] { later([](TransportLayer& self) { self.handleSocketOpened(); }); },
            .received =
                [later](std::string text) {
                    later([text = std::move(text)](TransportLayer& self) mutable {
                        self.handleMessageReceived(std::move(text));
                    });
                },
            .heard = [bytesHeard](std::size_t bytes) { *bytesHeard += bytes; },
            .closed =
                [later](int code, std::string reason) {
                    later([code, reason](TransportLayer& self) { self.handleSocketClosed(code, reason); });
                },
            .failed =
                [later](std::string reason) {
                    later([reason](TransportLayer& self) { self.handleSocketException(reason); });
                },
        });
    routines.start(watchSocket(id, bytesHeard));
    // An attempt that is already running keeps its timeout, so repeated reopening cannot extend
    // it.
    if (!connectAttempt) scheduleConnectionTimeout();
}

void TransportLayer::reopenAfter(Seconds delay) {
    reopening.kill();
    // Without a delay the socket is opened within this call, as after the loss of an established
    // session.
    if (delay.count() <= 0) return openWebSocketConnection();
    reopening = callLater(this, delay, [this] { openWebSocketConnection(); }).onRealTime();
}

// Sends pings, and notices when the server has gone silent or no longer answers the session's own pings. A long frame
// counts for little time, because nothing could be received during it.
Routine TransportLayer::watchSocket(int id, std::shared_ptr<std::atomic<std::size_t>> bytesHeard) {
    double silence = 0, sincePing = 0, opening = 0, last = world.time.real;
    while (true) {
        co_await waitReal(watchInterval);
        if (socketId != id) co_return;
        // One check counts for at most 0.5 s. After a frame of 3 s, for example, the timers below
        // advance by 0.5 s only.
        double elapsed = std::min(world.time.real - std::exchange(last, world.time.real), 2 * watchInterval.count());
        if (state == State::Opening) {
            opening += elapsed;
            if (opening < openTimeout.count()) continue;
            co_return handleSocketException("No connection in time");
        }
        // Reads and clears in one atomic step, so bytes that arrive at this moment count for the
        // next check instead of being lost.
        std::size_t bytes = bytesHeard->exchange(0);
        silence = bytes > 0 ? 0 : silence + elapsed;
        // The WebSocket standard reserves 1006 for an end without a close frame. Going through
        // handleSocketClosed lets frames that have already arrived be handled first.
        if (silence >= websocketPingTimeout.count()) co_return handleSocketClosed(1006, "Nothing heard in time");
        if (pendingPingMessage) {
            double& waited = pendingPingMessage->waited;
            waited = bytes >= bytesOfTransfer ? 0 : waited + elapsed;
            if (waited >= pingTimeout.count()) {
                addConnectionLogEntry("Ping timeout");
                // Cleared before closing, so that the timeout is not reported again at the next
                // check while the socket is still shutting down.
                pendingPingMessage.reset();
                closeSocket();
            }
        }
        sincePing += elapsed;
        if (sincePing < websocketPingInterval.count()) continue;
        sincePing = 0;
        // This is the socket's own ping, separate from the numbered PingMessage that sendPing
        // writes to measure the clock.
        webSocket->ping();
    }
}

void TransportLayer::scheduleConnectionTimeout() {
    Promise<> attempt("connect attempt");
    attempt.orTold();  // the handler below reports it, whoever else listens
    connectAttempt = attempt;
    attemptTimeout.kill();
    // Waits in steps of a second. When the player was away, a single frame may take as long as that, and nobody could
    // have answered during it.
    const auto wait = [this](auto& again, Seconds left) -> void {
        // Each step starts the next with one second less. For 15 s the calls have 15, 14 and so on
        // down to 1 left, and the one with 1 ends in the failure. The lambda hands itself on as a
        // copy, because the local one is gone by then.
        attemptTimeout = callLater(this, std::min(left, attemptStep), [this, again, left] {
                             if (left > attemptStep) return again(again, left - attemptStep);
                             if (hasHandler()) failConnectAttempt(RequestErrorCode::BACKEND_UNAVAILABLE, lastException);
                         }).onRealTime();
    };
    wait(wait, initialConnect ? INITIAL_CONNECT_TIMEOUT : RECONNECT_TIMEOUT);
}

void TransportLayer::failConnectAttempt(RequestErrorCode code, Failure cause) {
    if (!connectAttempt) return;
    // Copied because stop discards connectAttempt. The cause is a parameter by value for the same
    // reason, as shutDown also clears lastException.
    auto attempt = *connectAttempt;
    auto exception = std::make_shared<RequestException>(code, std::move(cause));
    // Stops before anyone is told, so that a listener can call start again; start does nothing
    // while the layer is enabled.
    stop();
    attempt.reject(Failure(*exception));
    if (callbacks.requestExceptionHandler) callbacks.requestExceptionHandler(exception);
}

void TransportLayer::handleSocketOpened() {
    state = State::Handshaking;
    ClientInitMessage init;
    // Empty for the first session. Later these three values tell the server which session to
    // resume and which frames have already arrived.
    init.sessionId = sessionId;
    init.checkpoint = checkpoint;
    init.ackSequenceNumber = lastReceivedSequenceNumber;
    writeMessageToWebSocket(std::move(init));
}

// Frames that arrived before the end are still handled.
void TransportLayer::handleSocketClosed(int code, const std::string& reason) {
    addConnectionLogEntry("Websocket closed: " + std::to_string(code) + " " + reason);
    // An entry without messageJSON marks the end. Its place behind the waiting frames is what
    // keeps them from being dropped.
    receiveQueue.push_back({std::nullopt, reason.empty() ? "The server closed the connection" : reason});
    processReceiveQueue();
}

void TransportLayer::handleSocketException(const std::string& reason) {
    std::string message = reason.empty() ? "Unknown socket error" : reason;
    lastException = std::runtime_error(message);
    addConnectionLogEntry("Socket exception: " + message);
    // Unlike a normal close, this bypasses the receive queue: frames that are still waiting there
    // are discarded with the socket.
    releaseSocket();
    reopenAfter(afterErrorDelay);
}

void TransportLayer::handleMessageReceived(std::string text) {
    if (text == "X") return;  // only shows that the server is alive
    receiveQueue.push_back({std::move(text)});
    processReceiveQueue();
}

void TransportLayer::processReceiveQueue() {
    // While a batch is being read, new entries just wait; the end of that batch calls this method
    // again.
    if (isReceiving || receiveQueue.empty() || paused || state == State::NoSocket || !hasHandler()) return;
    if (!receiveQueue.front().messageJSON) {
        // The wait depends on how far the socket got: none after an established session, 1 s while
        // the server is restoring a session, and 2 s if the handshake was not completed.
        Seconds delay = 0s;
        if (resumeSessionDeadline) {
            delay = WAIT_FOR_READY_DELAY;
        } else if (state != State::Established) {  // the server takes nobody, at least for now
            delay = afterErrorDelay;
            lastException = std::runtime_error(receiveQueue.front().closeReason);
        }
        // Also clears the queue, including the entry at the front, so closeReason had to be used
        // before this.
        releaseSocket();
        return reopenAfter(delay);
    }
    std::vector<std::string> texts;
    std::size_t length = 0;
    // Stops at an end entry, which stays in the queue for the next round, or after 32 frames.
    for (; !receiveQueue.empty() && receiveQueue.front().messageJSON && texts.size() < mostInOneStep;
         receiveQueue.pop_front()) {
        texts.push_back(std::move(*receiveQueue.front().messageJSON));
        length += texts.back().size();
    }
    isReceiving = true;
    auto read = [texts = std::move(texts)] {
        return converted<TransportPointer, std::string>(texts, [](const std::string& text) { return readFrame(text); });
    };
    using Frames = std::vector<Converted<TransportPointer>>;
    (length > readAtOnce ? inBackground(world, std::move(read)) : Promise<Frames>::resolved(read()))
        .then(this,
              [this, id = socketId](const Frames& frames) {
                  for (auto& frame : frames) {
                      // Tested again for each frame, because handling the previous one may have
                      // closed or replaced the socket. The rest is then neither acknowledged nor
                      // recorded as received.
                      if (id != socketId || !hasHandler()) return;
                      try {
                          // Rethrown here so that unreadable frames and errors from handling a
                          // message end in the same report, and the next frame still gets its
                          // turn.
                          if (frame.failure) frame.failure.rethrow();
                          processReceivedMessage(*frame.value);
                      } catch (...) {
                          reportUnknownError(Failure::current());
                      }
                  }
              })
        .done(this, [this] {
            // releaseSocket does not reset this flag. If the socket was replaced during the batch,
            // the new socket's frames start here.
            isReceiving = false;
            processReceiveQueue();
        });
}

void TransportLayer::processReceivedMessage(const TransportLayerMessage& message) {
    // The server's clock has jumped forward. The times in this message already follow the new time.
    if (message.timestamp > TimeUtil::now() + largestLead)
        eventBus().Publish(ServerTimeOffsetUpdatedEvent(message.timestamp - TimeUtil::steadyNow(), Duration()));
    if (auto* init = dynamic_cast<const ServerInitMessage*>(&message)) return processServerInit(*init);
    if (auto* ack = dynamic_cast<const AckMessage*>(&message)) return removeAcknowledged(ack->ackSequenceNumber);
    if (auto* pong = dynamic_cast<const PongMessage*>(&message)) return processPong(*pong);
    if (auto* ping = dynamic_cast<const PingMessage*>(&message)) {
        PongMessage pong;
        pong.pingId = ping->pingId;
        pong.pingReceivedTime = TimeUtil::now();
        return writeMessageToWebSocket(std::move(pong));
    }
    auto* frame = dynamic_cast<const EncapsulatedMessage*>(&message);
    if (!frame) return;
    // Recorded and acknowledged before the handler runs, so a message whose handler throws still
    // counts as received.
    lastReceivedSequenceNumber = frame->sequenceNumber;
    AckMessage ack;
    ack.ackSequenceNumber = frame->sequenceNumber;
    writeMessageToWebSocket(std::move(ack));
    callbacks.messageHandler(*frame->applicationMessage);
}

void TransportLayer::processServerInit(const ServerInitMessage& message) {
    // A session that was established when the application paused is reported as expired, any other
    // as not found.
    auto missing = resumingFlag ? RequestErrorCode::SESSION_EXPIRED : RequestErrorCode::SESSION_NOT_FOUND;
    if (message.sessionStatus == SessionStatus::NOT_FOUND) return failConnectAttempt(missing);
    if (message.sessionStatus == SessionStatus::NOT_READY) {
        // Set at the first such answer only and kept across sockets, so the 15 s cover all
        // repeated questions together. Closing the socket leads to the next question after
        // WAIT_FOR_READY_DELAY.
        if (!resumeSessionDeadline) resumeSessionDeadline = TimeUtil::now() + RESUME_TIMEOUT;
        if (TimeUtil::now() <= *resumeSessionDeadline)
            closeSocket();
        else
            failConnectAttempt(missing);
        return;
    }
    sessionId = message.sessionId;
    checkpoint = message.checkpoint;
    currentServerId = message.serverId;
    // Must come before the resending below. With 4, 5 and 6 pending and 5 acknowledged, only 6 is
    // sent again.
    if (message.ackSequenceNumber) removeAcknowledged(*message.ackSequenceNumber);
    writeMessageToWebSocket(StartMessage());
    sendPing();
    for (auto& frame : pendingAckQueue) writeMessageToWebSocket(frame);
    int id = socketId;
    // Set only after the old frames are queued. Messages that listeners send from here on
    // therefore follow them and keep the order of their numbers.
    state = State::Established;
    sessionEstablishedChanged(true);
    if (id != socketId) return;  // a listener has closed the socket

    initialConnect = resumingFlag = false;
    resumeSessionDeadline.reset();
    if (!connectAttempt) return;
    if (message.sessionStatus == SessionStatus::RESUMED) {
        eventBus().Publish(ServerTimeOffsetUpdatedEvent(message.timestamp - TimeUtil::steadyNow(), Duration()));
        addConnectionLogEntry("Connection resumed");
    } else {
        addConnectionLogEntry("Initial connection established");
    }
    attemptTimeout.kill();
    // Emptied before resolving, so that listeners already see that no session is awaited any more.
    std::exchange(connectAttempt, std::nullopt)->resolve();
}

// Numbers are assigned in ascending order, so it is enough to look at the front. Repeated or older
// acknowledgements remove nothing.
void TransportLayer::removeAcknowledged(int upTo) {
    while (!pendingAckQueue.empty() && pendingAckQueue.front().sequenceNumber <= upTo) pendingAckQueue.pop_front();
}

void TransportLayer::sendPing() {
    PingMessage ping;
    ping.pingId = nextPingId++;
    pendingPingMessage = {ping.pingId, TimeUtil::steadyNow()};
    writeMessageToWebSocket(std::move(ping));
}

void TransportLayer::processPong(const PongMessage& pong) {
    // Answers to a ping that was given up or replaced are ignored, since their times would be
    // paired with the wrong start.
    if (!pendingPingMessage || pendingPingMessage->pingId != pong.pingId) return;
    Instant sent = pendingPingMessage->systemClockTimestamp, received = TimeUtil::steadyNow();
    pendingPingMessage.reset();
    // Adds the clock difference seen on the way there and on the way back, so that equal travel
    // times cancel out. Sent at 1000, received there at 1550, answered at 1560 and back at 1100
    // gives 550 + 460 = 1010, thus an offset of 505 and a latency of 100 - 10 = 90.
    Duration twice = (pong.pingReceivedTime - sent) + (pong.timestamp - received);
    auto offset = std::chrono::duration_cast<std::chrono::milliseconds>(twice) / 2;  // both steps round toward zero
    Duration latency = (received - sent) - (pong.timestamp - pong.pingReceivedTime);
    // Counted from the answer, not from the previous ping. A timer of an older socket does
    // nothing, because processServerInit starts a new series for each session.
    callLater(this, pingInterval, [this, id = socketId] {
        if (id == socketId && !pendingPingMessage) sendPing();
    }).onRealTime();
    eventBus().Publish(ServerTimeOffsetUpdatedEvent(offset, latency));
}

void TransportLayer::sendEncapsulatedMessage(std::shared_ptr<ApplicationMessage> message) {
    EncapsulatedMessage frame;
    frame.sequenceNumber = nextSequenceNumber++;
    frame.applicationMessage = std::move(message);
    // Kept even without a session; processServerInit then writes it once the next handshake
    // succeeds.
    pendingAckQueue.push_back(frame);
    if (sessionEstablished()) writeMessageToWebSocket(std::move(frame));
}

template <class M>
void TransportLayer::writeMessageToWebSocket(M message) {
    if (state == State::NoSocket) return;
    // Set on this call's own copy, so a frame that is sent again gets a new time but keeps its
    // number.
    message.timestamp = TimeUtil::now();
    sendQueue.push_back(std::make_shared<M>(std::move(message)));
    processSendQueue();
}

void TransportLayer::processSendQueue() {
    if (isSending || paused || state == State::NoSocket || !hasHandler()) return;
    for (; !sendQueue.empty(); sendQueue.pop_front()) {
        auto text = shortText(sendQueue.front());
        // The first long frame ends the direct way. Short ones behind it join the batch below, as
        // they would otherwise overtake it.
        if (!text) break;
        webSocket->send(std::move(*text));
    }
    if (sendQueue.empty()) return;
    isSending = true;
    std::size_t count = std::min(sendQueue.size(), mostInOneStep);
    std::vector<TransportPointer> messages(sendQueue.begin(), sendQueue.begin() + std::ptrdiff_t(count));
    sendQueue.erase(sendQueue.begin(), sendQueue.begin() + std::ptrdiff_t(count));
    inBackground(world, [messages = std::move(messages)] { return converted<std::string>(messages, writeFrame); })
        .then(this,
              [this, id = socketId](const std::vector<Converted<std::string>>& texts) {
                  for (auto& text : texts) {
                      if (text.failure)
                          reportUnknownError(text.failure);
                      else if (id == socketId)
                          webSocket->send(text.value);
                  }
              })
        .done(this, [this] {
            // Frames that were queued meanwhile, even for a newer socket, have waited for this.
            isSending = false;
            processSendQueue();
        });
}

void TransportLayer::reportUnknownError(const Failure& failure) {
    if (hasHandler() && callbacks.requestExceptionHandler)
        callbacks.requestExceptionHandler(std::make_shared<RequestException>(RequestErrorCode::UNKNOWN_ERROR, failure));
}

void TransportLayer::addConnectionLogEntry(std::string text) {
    logEntries.push_back({TimeUtil::now(), std::move(text)});
    if (logEntries.size() > MAX_CONNECTION_LOGS) logEntries.pop_front();
}

}
