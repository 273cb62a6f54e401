#pragma once
#include "core/Failures.h"
#include "engine/describe/Fields.h"

namespace Game {

// A message in a numbered frame: a command, its reply or a push. "type" contains the name of its class. A message of an
// unknown class is read as this base class.
struct ApplicationMessage {
    static constexpr auto unknownType = UnknownType::ReadAsBase;
    std::string id;                    // a new one each time it is sent
    std::optional<std::string> topic;  // none for commands, their replies and server errors

    virtual ~ApplicationMessage() = default;
    static void describe(auto& f) {
        f("id", &ApplicationMessage::id);
        f("topic", &ApplicationMessage::topic);
    }
};

// Reports a failure on the server that belongs to no command.
struct ServerErrorMessage : ApplicationMessage {
    std::optional<ServiceException> exception;
    static void describe(auto& f) { ApplicationMessage::describe(f), f("exception", &ServerErrorMessage::exception); }
};

// The frames that client and server send to each other. Each is a JSON text.
struct TransportLayerMessage {
    static constexpr auto unknownType = UnknownType::Fails;
    Instant timestamp{};  // when the sender put it into the queue

    virtual ~TransportLayerMessage() = default;
    static void describe(auto& f) { f("timestamp", &TransportLayerMessage::timestamp); }
};
using TransportPointer = std::shared_ptr<TransportLayerMessage>;

struct AckMessage final : TransportLayerMessage {
    int ackSequenceNumber = 0;  // acknowledges this number and all before it
    static void describe(auto& f) {
        TransportLayerMessage::describe(f), f("ackSequenceNumber", &AckMessage::ackSequenceNumber);
    }
};

enum class PayloadFormat { DEFAULT, BASE64_GZIP };

// The only kind of frame that is numbered, acknowledged and sent again.
struct EncapsulatedMessage final : TransportLayerMessage {
    int sequenceNumber = 0;
    JsonText payload;  // made from the message when the frame is written
    PayloadFormat payloadFormat = PayloadFormat::DEFAULT;
    std::shared_ptr<ApplicationMessage> applicationMessage;  // never changed, because other threads write it
    static void describe(auto& f) {
        TransportLayerMessage::describe(f), f("sequenceNumber", &EncapsulatedMessage::sequenceNumber);
        f("payload", &EncapsulatedMessage::payload);
        f("format", &EncapsulatedMessage::payloadFormat);
    }
};

struct InitMessage : TransportLayerMessage {
    std::optional<std::string> sessionId;
    std::optional<int> checkpoint;         // set and used by the server
    std::optional<int> ackSequenceNumber;  // the last number received from the other side
    static void describe(auto& f) {
        TransportLayerMessage::describe(f), f("sessionId", &InitMessage::sessionId);
        f("checkpoint", &InitMessage::checkpoint);
        f("ackSequenceNumber", &InitMessage::ackSequenceNumber);
    }
};
struct ClientInitMessage final : InitMessage {};

enum class SessionStatus { CREATED, RESUMED, NOT_READY, NOT_FOUND };

struct ServerInitMessage final : InitMessage {
    SessionStatus sessionStatus = SessionStatus::NOT_READY;  // also used for a status that this build does not know
    std::string serverId;
    static void describe(auto& f) {
        InitMessage::describe(f), f("sessionStatus", &ServerInitMessage::sessionStatus);
        f("serverId", &ServerInitMessage::serverId);
    }
};
struct StartMessage final : TransportLayerMessage {};
struct PingMessage final : TransportLayerMessage {
    int pingId = 0;
    static void describe(auto& f) { TransportLayerMessage::describe(f), f("pingId", &PingMessage::pingId); }
};
struct PongMessage final : TransportLayerMessage {
    int pingId = 0;
    Instant pingReceivedTime{};  // by the clock of the side that answers, like its timestamp
    static void describe(auto& f) {
        TransportLayerMessage::describe(f), f("pingId", &PongMessage::pingId);
        f("pingReceivedTime", &PongMessage::pingReceivedTime);
    }
};

// The length of a whole frame in UTF-16 units. The payload of a longer frame is zipped.
constexpr std::size_t MAX_OUTGOING_MESSAGE_LENGTH = 102'400;

// Both may be used on any thread. Reading throws JsonError if the text is no frame, or its payload is no message.
// Incoming payloads are never unzipped, because only the client zips.
std::string writeFrame(const TransportPointer& message);
TransportPointer readFrame(std::string_view text);

}
