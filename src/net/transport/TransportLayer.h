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

// Fired for each measurement of the server's clock.
struct ServerTimeOffsetUpdatedEvent : EventBase {
    ServerTimeOffsetUpdatedEvent(Duration serverTimeOffset, Duration roundTripLatency)
        : serverTimeOffset(serverTimeOffset), roundTripLatency(roundTripLatency) {}
    Duration serverTimeOffset;  // the server's clock minus the device's
    Duration roundTripLatency;
};

// A session with the server that survives the loss of its socket. Sent messages are numbered and kept until the server
// has them, and are sent again on the next socket. Sockets are opened and reopened automatically. Only if there is no
// session in time does it give up, stop and report this. Messages that are sent without a session wait for the next
// one. Main thread only; waits are in real time.
class TransportLayer final : public Object {
public:
    static constexpr Seconds INITIAL_CONNECT_TIMEOUT = 15s;  // for the first session
    static constexpr Seconds RECONNECT_TIMEOUT = 30s;
    static constexpr Seconds WAIT_FOR_READY_DELAY = 1s;  // before asking again for a session that is being restored
    static constexpr Seconds afterErrorDelay = 2s;
    static constexpr Duration RESUME_TIMEOUT = 15s;                  // the longest that restoring a session may take
    static constexpr Seconds pingInterval = 15s, pingTimeout = 15s;  // the timeout does not run during a large transfer
    static constexpr Seconds websocketPingInterval = 2.5s, websocketPingTimeout = 7.5s;  // since the last sign of life
    static constexpr Seconds openTimeout = 10s;  // for one socket, including its handshake
    static constexpr std::size_t MAX_CONNECTION_LOGS = 100;

    struct Callbacks {
        std::function<std::string()> urlSupplier;                    // called for each socket
        std::function<void(HttpHeaders& headers)> requestDecorator;  // adds to the opening request; a throw delays it
        std::function<void(const ApplicationMessage& message)> messageHandler;
        std::function<void(RequestExceptionPointer exception)> requestExceptionHandler;
    };
    explicit TransportLayer(Callbacks callbacks);

    void start();
    void stop();   // keeps the session's numbers, so that a later start can resume it
    void pause();  // closes the socket while the application is in the background
    // Resolves with the next session, or at once if none is awaited. Rejected if there will be none.
    Promise<> resume();
    bool closeSocket();  // false if no socket is open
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
    // Something that came from a socket: a frame, or the end. They are kept in order.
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
    int socketId = 0;  // number of the current socket; events and timers of an older one are ignored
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

    std::deque<EncapsulatedMessage> pendingAckQueue;  // sent or waiting, but not yet acknowledged
    std::deque<MessageInfo> receiveQueue;
    std::deque<TransportPointer> sendQueue;
    bool isReceiving = false, isSending = false;  // only one step of each kind at a time, to keep the order
    std::deque<ConnectionLogEntry> logEntries;
    RoutineList routines;
};

}
