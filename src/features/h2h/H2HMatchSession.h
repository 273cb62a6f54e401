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
    bool isInTutorial = false;           // his first match
    std::optional<CurrencyType> paidIn;  // none when the game has been started anew since
    bool hasLocalUserLeft = false;       // by his own will; the server ends the match then
    mutable std::shared_ptr<ChatChannelSubscription> chatChannelSubscription;  // while he is in the match's chat

    std::string winningUserId() const;  // these two are empty for nobody
    std::string forfeitUserId() const;
    bool isInTieBreaker() const;  // the last hole that is complete was one
    bool isFriendMatch() const { return matchInfo && matchInfo->isFriendMatch; }
    bool didMatchEndInTie() const { return forfeitUserId().empty() && winningUserId().empty(); }  // so far
    bool didLocalUserWinMatch() const { return winningUserId() == localUserId; }
};
using H2HMatchSessionPointer = std::shared_ptr<const H2HMatchSession>;

}
