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

    Messages on(Instant when) const;  // by their `order`, then the newest first
    Messages between(Instant from, Instant to) const;
    Calendar<WrittenMessage> calendar;
};

}
