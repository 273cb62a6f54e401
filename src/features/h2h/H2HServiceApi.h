#pragma once
#include "core/events/EventHub.h"
#include "engine/async/Promise.h"
#include "features/clubs/ChatMessage.h"
#include "features/h2h/H2HMatchSession.h"
#include "features/leaderboards/LeaderboardEntry.h"
#include "models/CourseConfig.h"
#include "models/User.h"

namespace Game {

// All messages of the match's chat so far.
struct H2HChatMessagesUpdatedEvent : EventHubEvent {
    std::vector<ChatMessage> chatMessages;
};

struct TourEntriesUpdatedEvent : EventHubEvent {
    std::vector<TourEntry> tourEntries;  // those that have changed
};

// Matches against one opponent: finding one, what the player does in it, and how far the player's tours are unlocked.
// The log of the match's session tells what happens in it.
class H2HServiceApi {
public:
    using JoinedMatch = Promise<std::shared_ptr<const MatchInfo>>;

    // Phrases that the server says for the players after a match.
    static constexpr const char *requestedRematchChatId = "private-chat-text-1",
                                *rejectedRematchChatId = "private-chat-text-2";
    static bool isRematchChatId(const std::string& id) {
        return id == requestedRematchChatId || id == rejectedRematchChatId;
    }

    virtual ~H2HServiceApi() = default;

    // --- tours. These throw std::out_of_range for one that the game data lacks.
    virtual bool isValid() const = 0;  // the game data is there
    virtual bool isTourEntryLocked(const User& user, int tour) const = 0;
    virtual int getMaxTourUnlocked() const = 0;                      // by trophies, of those that the player has played
    virtual int getHighestTourUnlocked(const User& user) const = 0;  // by trophies, of all
    virtual Promise<H2HUserData> debugSetTourValuesCommand(User& user, int tour, std::optional<int> trophies,
                                                           std::optional<std::int64_t> coinsEarned) = 0;
    virtual Promise<H2HUserData> debugResetH2HUserDataCommand(User& user) = 0;

    // --- to a match. These promises resolve when there is an opponent and the fee is paid. When the server refuses,
    // they are rejected with its ServiceApiException: "CANCELLED_MATCH_REQUEST" after cancelMatch,
    // "REJECTED_MATCH_REQUEST" when the opponent wants no rematch.
    virtual JoinedMatch joinMatch(const std::shared_ptr<const H2HConfigItem>& tour, CurrencyType currency,
                                  bool usingMasteryPin) = 0;
    virtual JoinedMatch rematch(const std::shared_ptr<const H2HConfigItem>& tour, const std::string& matchId,
                                CurrencyType currency, bool usingMasteryPin) = 0;
    virtual JoinedMatch resumeMatch() = 0;  // the one that the player's document names, after a restart
    virtual Promise<std::string> initiateFriendMatch(const H2HConfigItem& tour, const std::string& friendId,
                                                     const CurrencyPrice& entryCost, const std::string& status) = 0;
    virtual JoinedMatch joinMatchByUserLobbyId(const std::shared_ptr<const H2HConfigItem>& tour,
                                               const std::string& userLobbyId, CurrencyType currency,
                                               bool usingMasteryPin) = 0;
    virtual void cancelMatch() = 0;  // withdraws the request; a match that was found meanwhile counts
    virtual void rejectRematch(const std::string& matchId) = 0;

    // --- in the match. Without one nothing is sent, and the promise never settles.
    virtual void leaveChat(const H2HMatchSession& session) = 0;
    virtual void rejectBotRematch() = 0;  // the computer golfer says no in the chat
    virtual Promise<> sendForfeitMatchAction() = 0;
    // The present match, or none. After a match it stays until the next one is found.
    virtual H2HMatchSessionPointer getCurrentMatchSession() const = 0;

    virtual LeaderboardTrackingInfo getAndResetLBTrackingInfo() = 0;  // since it was last asked for
    virtual InGameChatData getInGameChatData() = 0;
    virtual void sendInGameChatMessage(const std::shared_ptr<InGameChatItem>& item) = 0;

    // Every hole that a tour may lead to, with each pin that it may have.
    virtual std::vector<CourseHoleInfo> getRegulationCourseHoleInfos() = 0;
    virtual std::vector<CourseHoleInfo> getTieBreakerCourseHoleInfos() = 0;

    // Whether the remote configuration says that nobody loses trophies just now.
    static bool isZeroTrophiesLostInEffect();
};

}
