#pragma once
#include "net/proxy/ApplicationMessage.h"

// The frames between client and server, one JSON text each.
namespace Game {

struct TransportLayerMessage {
    static constexpr auto unknownType = UnknownType::Fails;
    Instant timestamp{};  // when the sender queued it

    virtual ~TransportLayerMessage() = default;
    static void describe(Fields<TransportLayerMessage>& f);
};
using TransportPointer = std::shared_ptr<TransportLayerMessage>;

struct AckMessage final : TransportLayerMessage {
    int ackSequenceNumber = 0;  // and all before it
    static void describe(Fields<AckMessage>& f);
};

enum class PayloadFormat { DEFAULT, BASE64_GZIP };

// The only frame that is numbered, acknowledged and sent again.
struct EncapsulatedMessage final : TransportLayerMessage {
    int sequenceNumber = 0;
    JsonText payload;  // made of the message when the frame is written
    PayloadFormat payloadFormat = PayloadFormat::DEFAULT;
    std::shared_ptr<ApplicationMessage> applicationMessage;  // never changed: other threads write it
    static void describe(Fields<EncapsulatedMessage>& f);
};

struct InitMessage : TransportLayerMessage {
    std::optional<std::string> sessionId;
    std::optional<int> checkpoint;         // the server's own
    std::optional<int> ackSequenceNumber;  // the last number that came from the other side
    static void describe(Fields<InitMessage>& f);
};
struct ClientInitMessage final : InitMessage {
    static void describe(Fields<ClientInitMessage>& f) { f.inherit<InitMessage>(); }
};

enum class SessionStatus { CREATED, RESUMED, NOT_READY, NOT_FOUND };

struct ServerInitMessage final : InitMessage {
    SessionStatus sessionStatus = SessionStatus::NOT_READY;  // as is one that this build does not know
    std::string serverId;
    static void describe(Fields<ServerInitMessage>& f);
};
struct StartMessage final : TransportLayerMessage {
    static void describe(Fields<StartMessage>& f) { f.inherit<TransportLayerMessage>(); }
};
struct PingMessage final : TransportLayerMessage {
    int pingId = 0;
    static void describe(Fields<PingMessage>& f);
};
struct PongMessage final : TransportLayerMessage {
    int pingId = 0;
    Instant pingReceivedTime{};  // by the clock of who answers, as is its timestamp
    static void describe(Fields<PongMessage>& f);
};

// UTF-16 units of the whole frame; a longer one has its payload zipped.
constexpr std::size_t MAX_OUTGOING_MESSAGE_LENGTH = 102'400;

// Both work on any thread. Reading throws JsonError for what is no frame, or whose payload is no message; what comes in
// is never unzipped: only the client zips.
std::string writeFrame(const TransportPointer& message);
TransportPointer readFrame(std::string_view text);

}
