#pragma once
#include "models/Messages.h"
#include "server/Calendar.h"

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

}
