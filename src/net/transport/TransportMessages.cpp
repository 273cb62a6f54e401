/*
 * Turns frames into JSON text and back. A numbered frame is converted in two stages, because its
 * payload is a JSON text of its own: writeFrame fills it from applicationMessage, and readFrame
 * rebuilds the message from it.
 */
#include "net/transport/TransportMessages.h"

#include "core/tasks/ZipUtils.h"
#include "core/text/PlayerText.h"
#include "engine/describe/Json.h"

namespace Game {

static const SubtypesOf<TransportLayerMessage, AckMessage, EncapsulatedMessage, ClientInitMessage, ServerInitMessage,
                        StartMessage, PingMessage, PongMessage>
    frames;

std::string writeFrame(const TransportPointer& message) {
    auto* encapsulated = dynamic_cast<const EncapsulatedMessage*>(message.get());
    if (!encapsulated) return writeJson(message);
    auto frame = std::make_shared<EncapsulatedMessage>(*encapsulated);
    // Without a message, a payload that the caller has already prepared is kept.
    if (frame->applicationMessage) frame->payload.text = writeJson(frame->applicationMessage);
    std::string text = writeJson(TransportPointer(frame));
    // UTF-8 never needs fewer bytes than UTF-16 units, so counting is skipped if the bytes fit.
    // 60,000 two-byte letters take 120,000 bytes but still fit.
    if (text.size() <= MAX_OUTGOING_MESSAGE_LENGTH || std::size_t(lengthOf(text)) <= MAX_OUTGOING_MESSAGE_LENGTH)
        return text;
    // Quoted, since the payload has to remain valid JSON.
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
