#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/object/Event.h"

// Panels around a shot that other features provide.
namespace Game {

struct BallProgressionItem;
struct ChatMessage;

// The pages for choosing another ball and other pins, in the window before a shot. Replays repeat what the player did
// there.
class BallChangeApi {
public:
    virtual ~BallChangeApi() = default;
    virtual void showController() = 0;  // opens its page
    virtual void setIsReplay(bool isReplay) = 0;

    virtual void handleScrollRectPos(float position) = 0;  // 0 is the first page, 1 the last
    virtual void handleBallSort(bool ascending, int sortFilterIndex) = 0;
    virtual void handlePreviewBallSelect(const std::string& ballId) = 0;
    virtual void handlePreviewBall(const std::string& ballId, bool opening) = 0;
};

class PinChangeApi {
public:
    virtual ~PinChangeApi() = default;
    virtual void showController() = 0;

    virtual void handleScrollRectPos(float position) = 0;
    virtual void handleSort(int sortFilterIndex, int tabSelected) = 0;
    virtual void handlePinPreview(const std::string& pinId, bool opening) = 0;
};

// On a player's panel in a match.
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

// A ball on the interface that shows where it will be struck, and lets a finger choose the place. Spins go from -1 to
// 1: forward and to the right.
class SpinBallApi {
public:
    virtual ~SpinBallApi() = default;
    virtual void setBall(const std::string& ballId) = 0;
    virtual void spin(float forwardSpin, float sideSpin) = 0;
    engine::Event<float, float> spinDragged;
};

}
