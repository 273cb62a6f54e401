#include "net/transport/TransportMessages.h"

#include "core/tasks/ZipUtils.h"
#include "core/text/PlayerText.h"
#include "engine/describe/Json.h"

namespace Game {

namespace {

const SubtypeOf<TransportLayerMessage, AckMessage> ackMessage("AckMessage");
const SubtypeOf<TransportLayerMessage, EncapsulatedMessage> encapsulatedMessage("EncapsulatedMessage");
const SubtypeOf<TransportLayerMessage, ClientInitMessage> clientInitMessage("ClientInitMessage");
const SubtypeOf<TransportLayerMessage, ServerInitMessage> serverInitMessage("ServerInitMessage");
const SubtypeOf<TransportLayerMessage, StartMessage> startMessage("StartMessage");
const SubtypeOf<TransportLayerMessage, PingMessage> pingMessage("PingMessage");
const SubtypeOf<TransportLayerMessage, PongMessage> pongMessage("PongMessage");

}

void TransportLayerMessage::describe(Fields<TransportLayerMessage>& f) {
    f("timestamp", &TransportLayerMessage::timestamp);
}
void AckMessage::describe(Fields<AckMessage>& f) {
    f.inherit<TransportLayerMessage>();
    f("ackSequenceNumber", &AckMessage::ackSequenceNumber);
}
void EncapsulatedMessage::describe(Fields<EncapsulatedMessage>& f) {
    f.inherit<TransportLayerMessage>();
    f("sequenceNumber", &EncapsulatedMessage::sequenceNumber);
    f("payload", &EncapsulatedMessage::payload);
    f("format", &EncapsulatedMessage::payloadFormat);
}
void InitMessage::describe(Fields<InitMessage>& f) {
    f.inherit<TransportLayerMessage>();
    f("sessionId", &InitMessage::sessionId);
    f("checkpoint", &InitMessage::checkpoint);
    f("ackSequenceNumber", &InitMessage::ackSequenceNumber);
}
void ClientInitMessage::describe(Fields<ClientInitMessage>& f) { f.inherit<InitMessage>(); }
void StartMessage::describe(Fields<StartMessage>& f) { f.inherit<TransportLayerMessage>(); }
void ServerInitMessage::describe(Fields<ServerInitMessage>& f) {
    f.inherit<InitMessage>();
    f("sessionStatus", &ServerInitMessage::sessionStatus);
    f("serverId", &ServerInitMessage::serverId);
}
void PingMessage::describe(Fields<PingMessage>& f) {
    f.inherit<TransportLayerMessage>();
    f("pingId", &PingMessage::pingId);
}
void PongMessage::describe(Fields<PongMessage>& f) {
    f.inherit<TransportLayerMessage>();
    f("pingId", &PongMessage::pingId);
    f("pingReceivedTime", &PongMessage::pingReceivedTime);
}

std::string writeFrame(const TransportPointer& message) {
    auto* encapsulated = dynamic_cast<const EncapsulatedMessage*>(message.get());
    if (!encapsulated) return writeJson(message);
    auto frame = std::make_shared<EncapsulatedMessage>(*encapsulated);
    if (frame->applicationMessage) frame->payload.text = writeJson(frame->applicationMessage);
    std::string text = writeJson(TransportPointer(frame));
    if (text.size() <= MAX_OUTGOING_MESSAGE_LENGTH || std::size_t(lengthOf(text)) <= MAX_OUTGOING_MESSAGE_LENGTH)
        return text;
    frame->payload.text = '"' + ZipUtils::encodeBytesToString(ZipUtils::zipStringToBytes(frame->payload.text)) + '"';
    frame->payloadFormat = PayloadFormat::BASE64_GZIP;
    return writeJson(TransportPointer(frame));
}

TransportPointer readFrame(std::string_view text) {
    auto message = readJson<TransportPointer>(text);
    if (!message) throw JsonError("a frame without content");
    if (auto* frame = dynamic_cast<EncapsulatedMessage*>(message.get())) {
        frame->applicationMessage = readJson<std::shared_ptr<ApplicationMessage>>(frame->payload.text);
        if (!frame->applicationMessage) throw JsonError("a frame without a payload");
        frame->payload.text.clear();
    }
    return message;
}

}
