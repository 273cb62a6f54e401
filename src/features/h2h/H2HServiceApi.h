#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/events/EventHub.h"

// A match of two players, as far as a hole being played knows of it.
namespace Game {

// What players can say during a match: a phrase of the file "ingamechat", or a picture.
struct InGameChatItem {
    std::string id;        // of the phrase
    std::string imageUrl;  // of the picture, else empty
};
struct ChatUser {
    std::string id, name;
};
struct ChatMessage {
    std::int64_t id = 0;
    ChatUser sender;
    InGameChatItem item;
};

// All messages of the match so far.
struct H2HChatMessagesUpdatedEvent : EventHubEvent {
    std::vector<ChatMessage> chatMessages;
};

struct H2HMatchSession {
    int startedHole = 0;  // 0 is the match's own hole, the ones after it break a tie
};

class H2HServiceApi {
public:
    virtual ~H2HServiceApi() = default;
    virtual std::shared_ptr<const H2HMatchSession> getCurrentMatchSession() const = 0;  // or none
};

}
