#pragma once
#include <string>
#include <vector>

#include "core/events/EventBus.h"

// What the player does in the window before a shot, and in the bag, to play with another ball or other pins. Replays
// record it, and play it again through BallChangeApi and PinChangeApi.
namespace Game {

// --- the ball
struct BallChangeBeginEvent : EventBase {};  // the page with the balls opens
struct BallSelectedEvent : EventBase {       // it is played now
    explicit BallSelectedEvent(std::string ballId) : ballId(std::move(ballId)) {}
    const std::string ballId;
};
struct SelectBallPreviewEvent : EventBase {  // it is picked, and not played yet
    explicit SelectBallPreviewEvent(std::string ballId) : ballId(std::move(ballId)) {}
    const std::string ballId;
};
struct PreviewBallEvent : EventBase {  // the window about a ball
    PreviewBallEvent(std::string ballId, bool opening) : ballId(std::move(ballId)), opening(opening) {}
    const std::string ballId;
    const bool opening;
};
struct UpdateBallSort : EventBase {
    UpdateBallSort(bool ascending, int sortFilterIndex) : ascending(ascending), sortFilterIndex(sortFilterIndex) {}
    const bool ascending;
    const int sortFilterIndex;
};
struct BallScrollUpdatedEvent : EventBase {
    explicit BallScrollUpdatedEvent(float pageScroll) : pageScroll(pageScroll) {}
    const float pageScroll;  // 0 is the first page, 1 the last
};

// --- the pins
struct PinChangeBeginEvent : EventBase {};
struct PinSelectedEvent : EventBase {
    explicit PinSelectedEvent(std::vector<std::string> pinIds) : pinIds(std::move(pinIds)) {}
    const std::vector<std::string> pinIds;  // by place, empty for an empty one
};
struct PinPreviewEvent : EventBase {  // the window about a pin
    PinPreviewEvent(std::string pinId, bool opening) : pinId(std::move(pinId)), opening(opening) {}
    const std::string pinId;
    const bool opening;
};
struct PinSortUpdateEvent : EventBase {
    PinSortUpdateEvent(int sortFilterIndex, int tabIndex) : sortFilterIndex(sortFilterIndex), tabIndex(tabIndex) {}
    const int sortFilterIndex, tabIndex;
};
struct PinScrollUpdatedEvent : EventBase {
    explicit PinScrollUpdatedEvent(float scrollPos) : scrollPos(scrollPos) {}
    const float scrollPos;
};

// --- practice within a tournament
struct PracticeToggleModeEvent : EventBase {
    PracticeToggleModeEvent(bool showing, int holeAttempt) : showing(showing), holeAttempt(holeAttempt) {}
    const bool showing;  // it is on now
    const int holeAttempt;
};
struct PracticePinToggleModelEvent : EventBase {  // the window about the pin that it costs
    explicit PracticePinToggleModelEvent(bool showing) : showing(showing) {}
    const bool showing;
};

}
