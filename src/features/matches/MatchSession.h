#pragma once
#include "features/matches/MatchLog.h"

namespace Game {

enum class MatchChannel { Matches, Battles };  // on which the server tells of a match

// A match that is being played here. The service for its kind of match makes it, with the data that only this kind has;
// then MatchServiceApi::follow keeps its log.
struct MatchSession {
    std::shared_ptr<const MatchInfo> matchInfo;
    std::string localUserId;
    MatchChannel channel{};
    MatchLog log;

    virtual ~MatchSession() = default;
    const ShotEvents& ownEvents() const { return log.latestOf(localUserId); }
    // A player's place in the match. Both throw std::out_of_range for somebody who does not play here.
    int getPlayerIndex(const std::string& userId) const;
    const std::string& getUserId(int playerIndex) const {
        return matchInfo->players.at(std::size_t(playerIndex)).userId;
    }
    // For logs.
    const char* getPlayerDebugType(const std::string& userId) const {
        return userId == localUserId ? "LOCAL" : "OPPONENT";
    }
};
using MatchSessionPointer = std::shared_ptr<const MatchSession>;

}
