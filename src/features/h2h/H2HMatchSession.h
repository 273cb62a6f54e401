#pragma once
#include "features/clubs/ChatServiceApi.h"
#include "features/matches/MatchSession.h"
#include "models/CourseConfig.h"

namespace Game {

// A match against one opponent.
struct H2HMatchSession : MatchSession {
    std::shared_ptr<const H2HConfigItem> h2hConfig;  // of the tour
    std::shared_ptr<const CourseConfigItem> courseConfig, tieBreakerCourseConfig;
    std::string opponentUserId;
    bool isOpponentABot = false;
    bool isInTutorial = false;           // the player's first match
    std::optional<CurrencyType> paidIn;  // none when the game has been started anew since
    bool hasLocalUserLeft = false;       // by giving up; the server ends the match then
    mutable std::shared_ptr<ChatChannelSubscription> chatChannelSubscription;  // while the player is in its chat

    std::string winningUserId() const;  // both are empty when it is nobody
    std::string forfeitUserId() const;
    bool isInTieBreaker() const;    // the last completed hole was one
    std::string eventName() const;  // of the tour, for analytics
    bool isFriendMatch() const { return matchInfo && matchInfo->isFriendMatch; }
    bool didMatchEndInTie() const { return forfeitUserId().empty() && winningUserId().empty(); }  // so far
    bool didLocalUserWinMatch() const { return winningUserId() == localUserId; }
};
using H2HMatchSessionPointer = std::shared_ptr<const H2HMatchSession>;

}
