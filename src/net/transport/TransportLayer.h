#pragma once
#include <atomic>
#include <deque>

#include "core/events/EventBus.h"
#include "engine/async/Routine.h"
#include "engine/net/Network.h"
#include "engine/tween/Tween.h"
#include "net/commands/RequestException.h"
#include "net/transport/TransportMessages.h"

namespace Game {

// A measurement of the server's clock.
struct ServerTimeOffsetUpdatedEvent : EventBase {
    ServerTimeOffsetUpdatedEvent(Duration serverTimeOffset, Duration roundTripLatency)
        : serverTimeOffset(serverTimeOffset), roundTripLatency(roundTripLatency) {}
    Duration serverTimeOffset;  // the server's clock minus the device's
    Duration roundTripLatency;
};

// A session with the server that outlives its sockets: what is sent is numbered, kept until the server has it, and sent
// again on the next socket. Opens and reopens sockets by itself; only when no session comes in time does it give up,
// stop and say so. Messages sent without a session wait for the next one. Main thread only; waits run on real time.
class TransportLayer final : public Object {
public:
    static constexpr Seconds INITIAL_CONNECT_TIMEOUT = 15s;  // until the first session
    static constexpr Seconds RECONNECT_TIMEOUT = 30s;
    static constexpr Seconds WAIT_FOR_READY_DELAY = 1s;  // before asking again for a session that is being restored
    static constexpr Seconds afterErrorDelay = 2s;
    static constexpr Duration RESUME_TIMEOUT = 15s;                  // as long as a session may take to be restored
    static constexpr Seconds pingInterval = 15s, pingTimeout = 15s;  // the latter without a large text on its way
    static constexpr Seconds websocketPingInterval = 2.5s, websocketPingTimeout = 7.5s;  // without anything heard
    static constexpr Seconds openTimeout = 10s;  // of one socket, its handshake included
    static constexpr std::size_t MAX_CONNECTION_LOGS = 100;

    struct Callbacks {
        std::function<std::string()> urlSupplier;                    // asked for each socket
        std::function<void(HttpHeaders& headers)> requestDecorator;  // of the opening request; a throw puts it off
        std::function<void(const ApplicationMessage& message)> messageHandler;
        std::function<void(RequestExceptionPointer exception)> requestExceptionHandler;
    };
    explicit TransportLayer(Callbacks callbacks);

    void start();
    void stop();   // keeps the session's numbers: a later start offers it again
    void pause();  // closes the socket for as long as the application is put aside
    // Resolves with the next session, or at once when none is awaited; rejected when it fails for good.
    Promise<> resume();
    bool closeSocket();  // false when none is open
    void sendEncapsulatedMessage(std::shared_ptr<ApplicationMessage> message);

    struct ConnectionLogEntry {
        Instant timestamp;
        std::string eventData;
    };
    bool sessionEstablished() const { return state == State::Established; }
    const std::string& serverId() const { return currentServerId; }
    const std::deque<ConnectionLogEntry>& connectionLogs() const { return logEntries; }
    Event<bool> sessionEstablishedChanged;

private:
    enum class State { NoSocket, Opening, Handshaking, Established };
    // What came from a socket, in order: a frame, or the end.
    struct MessageInfo {
        std::optional<std::string> messageJSON;
        std::string closeReason{};
    };
    struct PendingPing {
        int pingId;
        Instant systemClockTimestamp;
        double waited = 0;
    };

    void openWebSocketConnection();
    void reopenAfter(Seconds delay);
    void scheduleConnectionTimeout();
    void failConnectAttempt(RequestErrorCode code, Failure cause = {});
    void shutDown(std::string_view logEntry);
    void releaseSocket();
    Routine watchSocket(int id, std::shared_ptr<std::atomic<std::size_t>> bytesHeard);

    void handleSocketOpened();
    void handleSocketClosed(int code, const std::string& reason);
    void handleSocketException(const std::string& reason);
    void handleMessageReceived(std::string text);
    void processReceiveQueue();
    void processReceivedMessage(const TransportLayerMessage& message);
    void processServerInit(const ServerInitMessage& message);
    void processPong(const PongMessage& pong);
    void sendPing();
    void removeAcknowledged(int upTo);

    template <class M>
    void writeMessageToWebSocket(M message);
    void processSendQueue();
    void reportUnknownError(const Failure& failure);
    void addConnectionLogEntry(std::string text);

    World& world;
    Callbacks callbacks;

    bool enabled = false, paused = false;
    State state = State::NoSocket;
    std::unique_ptr<Socket> webSocket;
    int socketId = 0;  // of the current socket; what another one tells, or was begun for another one, comes too late
    std::optional<Promise<>> connectAttempt;
    Tween attemptTimeout, reopening;

    std::optional<std::string> sessionId;
    std::optional<int> checkpoint, lastReceivedSequenceNumber;
    std::string currentServerId;
    int nextSequenceNumber = 0, nextPingId = 0;
    bool initialConnect = true, resumingFlag = false;
    std::optional<Instant> resumeSessionDeadline;
    std::optional<PendingPing> pendingPingMessage;
    Failure lastException;

    std::deque<EncapsulatedMessage> pendingAckQueue;  // sent or waiting, and not acknowledged
    std::deque<MessageInfo> receiveQueue;
    std::deque<TransportPointer> sendQueue;
    bool isReceiving = false, isSending = false;  // one step of each kind at a time keeps the order
    std::deque<ConnectionLogEntry> logEntries;
    RoutineList routines;
};

}
