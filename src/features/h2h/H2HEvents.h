#pragma once
#include "core/events/EventBus.h"
#include "core/events/EventHub.h"
#include "features/clubs/ChatMessage.h"
#include "models/User.h"
#include "net/transport/TransportMessages.h"

// Events by which the head-to-head service reports on the player's match.
namespace Game {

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
