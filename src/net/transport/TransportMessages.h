#pragma once
#include "net/proxy/ApplicationMessage.h"

// The frames that client and server send to each other. Each is a JSON text.
namespace Game {

struct TransportLayerMessage {
    static constexpr auto unknownType = UnknownType::Fails;
    Instant timestamp{};  // when the sender put it into the queue

    virtual ~TransportLayerMessage() = default;
    static void describe(Fields<TransportLayerMessage>& f);
};
using TransportPointer = std::shared_ptr<TransportLayerMessage>;

struct AckMessage final : TransportLayerMessage {
    int ackSequenceNumber = 0;  // acknowledges this number and all before it
    static void describe(Fields<AckMessage>& f);
};

enum class PayloadFormat { DEFAULT, BASE64_GZIP };

// The only kind of frame that is numbered, acknowledged and sent again.
struct EncapsulatedMessage final : TransportLayerMessage {
    int sequenceNumber = 0;
    JsonText payload;  // made from the message when the frame is written
    PayloadFormat payloadFormat = PayloadFormat::DEFAULT;
    std::shared_ptr<ApplicationMessage> applicationMessage;  // never changed, because other threads write it
    static void describe(Fields<EncapsulatedMessage>& f);
};

struct InitMessage : TransportLayerMessage {
    std::optional<std::string> sessionId;
    std::optional<int> checkpoint;         // set and used by the server
    std::optional<int> ackSequenceNumber;  // the last number received from the other side
    static void describe(Fields<InitMessage>& f);
};
struct ClientInitMessage final : InitMessage {
    static void describe(Fields<ClientInitMessage>& f);
};

enum class SessionStatus { CREATED, RESUMED, NOT_READY, NOT_FOUND };

struct ServerInitMessage final : InitMessage {
    SessionStatus sessionStatus = SessionStatus::NOT_READY;  // also used for a status that this build does not know
    std::string serverId;
    static void describe(Fields<ServerInitMessage>& f);
};
struct StartMessage final : TransportLayerMessage {
    static void describe(Fields<StartMessage>& f);
};
struct PingMessage final : TransportLayerMessage {
    int pingId = 0;
    static void describe(Fields<PingMessage>& f);
};
struct PongMessage final : TransportLayerMessage {
    int pingId = 0;
    Instant pingReceivedTime{};  // by the clock of the side that answers, like its timestamp
    static void describe(Fields<PongMessage>& f);
};

// The length of a whole frame in UTF-16 units. The payload of a longer frame is zipped.
constexpr std::size_t MAX_OUTGOING_MESSAGE_LENGTH = 102'400;

// Both may be used on any thread. Reading throws JsonError if the text is no frame, or its payload is no message.
// Incoming payloads are never unzipped, because only the client zips.
std::string writeFrame(const TransportPointer& message);
TransportPointer readFrame(std::string_view text);

}
