#pragma once
#include "core/events/EventBus.h"
#include "core/events/EventHub.h"
#include "features/h2h/H2HMatchSession.h"
#include "models/User.h"
#include "net/proxy/ApplicationMessage.h"

// What the head-to-head service tells of the player's match.
namespace Game {

using H2HMatchSessionPointer = std::shared_ptr<const H2HMatchSession>;

// There is a match, or something has happened in it beside shots. Whoever subscribes hears of all that was.
struct H2HMatchSessionUpdatedEvent : EventHubEvent {
    H2HMatchSessionPointer matchSession;
    std::vector<MatchEventPointer> matchEvents;  // an empty one says that the match has just been found
};
// A shot was opened, timed or judged. Whoever subscribes hears the last ones of both players.
struct H2HShotEvent : EventHubEvent {
    std::shared_ptr<const ShotEvent> shotEvent;
};
// Somebody has done something, the player himself included.
struct GameUserMatchActionEvent : EventBase {
    explicit GameUserMatchActionEvent(std::shared_ptr<const UserMatchActionEvent> event)
        : userMatchActionEvent(std::move(event)) {}
    std::shared_ptr<const UserMatchActionEvent> userMatchActionEvent;  // always with an action
};

// All messages of the match's chat so far.
struct H2HChatMessagesUpdatedEvent : EventHubEvent {
    std::vector<ChatMessage> chatMessages;
};

struct H2HOpponentRematchStatusMessage : ApplicationMessage {
    enum class Status { ACCEPTED, REJECTED };
    std::string matchId, userId;
    Status status{};
    static void describe(Fields<H2HOpponentRematchStatusMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("matchId", &H2HOpponentRematchStatusMessage::matchId);
        f("userId", &H2HOpponentRematchStatusMessage::userId);
        f("status", &H2HOpponentRematchStatusMessage::status);
    }
};
struct H2HOpponentRematchStatusEvent : EventBase {
    explicit H2HOpponentRematchStatusEvent(H2HOpponentRematchStatusMessage message)
        : rematchStatusMessage(std::move(message)) {}
    H2HOpponentRematchStatusMessage rematchStatusMessage;
};

struct TourEntriesUpdatedEvent : EventHubEvent {
    std::vector<TourEntry> tourEntries;  // those that have changed
};

}
