#pragma once
#include <memory>
#include <string>
#include <vector>

// What other features hang on a player's panel in a match.
namespace Game {

struct BallProgressionItem;
struct ChatMessage;

class BallAttributesApi {
public:
    virtual ~BallAttributesApi() = default;
    // Whether this ball can do anything special. No ball changes nothing.
    virtual bool setBallProgressionItem(const std::shared_ptr<const BallProgressionItem>& ball) = 0;
};

class ChatBubbleApi {
public:
    virtual ~ChatBubbleApi() = default;
    virtual void setUserId(const std::string& userId) = 0;  // whose messages it shows
    // Shows the first of them that nobody has seen yet; whether there was one. Where in the match it was said goes to
    // the analytics.
    virtual bool showNewMessageInList(const std::vector<ChatMessage>& messages, const std::string& locationSent) = 0;
};

}
