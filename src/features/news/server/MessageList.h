#pragma once
#include "models/Messages.h"
#include "server/Calendar.h"

namespace Game {

// One message as designers write it in content/events/messages.json: a MessageItem whose texts are objects of texts by
// language, and whose pictures and pages are paths on this server.
struct WrittenMessage : Json {
    using Json::Json;
};

// What there is to say at any time, whoever reads it.
class MessageList {
public:
    using Messages = std::vector<std::shared_ptr<MessageItem>>;

    explicit MessageList(GameServer& server);  // Throws std::runtime_error for what nobody could read

    Messages on(Instant when) const;  // by their `order`, then the newest first
    Messages between(Instant from, Instant to) const;
    Calendar<WrittenMessage> calendar;
};

}
