#pragma once
#include "models/Messages.h"
#include "server/Calendar.h"
#include "server/GameServer.h"

namespace Game {

// One message as designers write it in content/events/messages.json: a MessageItem in which each text is an object with
// a text for each language. Its pictures and pages are paths on this server.
struct WrittenMessage : Json {
    using Json::Json;
};

// The messages for any time, the same for all players.
class MessageList {
public:
    using Messages = std::vector<std::shared_ptr<MessageItem>>;

    explicit MessageList(GameServer& server);

    // By their `order`, then the newest first. On home's strip, players of some divisions see a picture of their own.
    Messages on(Instant when, std::optional<int> divisionId = {}) const;
    Messages between(Instant from, Instant to, std::optional<int> divisionId = {}) const;
    Calendar<WrittenMessage> calendar;
};

// Whom an offer is for, as hosts write it: "tour > 2, gems < 50". All of it has to hold. The README in content/events
// lists what can be asked. Throws a runtime_error that names a mistake.
bool areMetBy(const std::string& eligibilityRules, const ServerCall& call);

}
