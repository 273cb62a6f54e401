#pragma once
#include <memory>
#include <string>
#include <vector>

// What other features add to a player's panel in a match.
namespace Game {

struct BallProgressionItem;
struct ChatMessage;

class BallAttributesApi {
public:
    virtual ~BallAttributesApi() = default;
    // Returns whether this ball can do anything special. Without a ball nothing changes.
    virtual bool setBallProgressionItem(const std::shared_ptr<const BallProgressionItem>& ball) = 0;
};

class ChatBubbleApi {
public:
    virtual ~ChatBubbleApi() = default;
    virtual void setUserId(const std::string& userId) = 0;  // whose messages it shows
    // Shows the first of these messages that has not been seen yet, and returns whether there was one. `locationSent`
    // tells analytics where in the match it was said.
    virtual bool showNewMessageInList(const std::vector<ChatMessage>& messages, const std::string& locationSent) = 0;
};

}
