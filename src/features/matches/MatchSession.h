#pragma once
#include <map>

#include "features/matches/MatchEvents.h"

namespace Game {

// A match that is being played here, as its service keeps it. Each kind of match has its own below it.
struct MatchSession {
    std::shared_ptr<const MatchInfo> matchInfo;
    std::string localUserId;
    int localPlayerIndex = 0;
    std::map<std::string, int> userIdToPlayerIndex;
    std::map<int, std::string> playerIndexToUserId;

    virtual ~MatchSession() = default;
    // Throw std::out_of_range for who does not play here.
    int getPlayerIndex(const std::string& userId) const { return userIdToPlayerIndex.at(userId); }
    const std::string& getUserId(int playerIndex) const { return playerIndexToUserId.at(playerIndex); }
    // For logs.
    const char* getPlayerDebugType(const std::string& userId) const {
        return userId == localUserId ? "LOCAL" : "OPPONENT";
    }
};

// The latest of each kind that concerns one player on the present hole; none until there was one.
struct PlayerEvents {
    std::shared_ptr<const ShotInputStartedEvent> shotInputStartedEvent;
    std::shared_ptr<const ShotInputCompleteEvent> shotInputCompleteEvent;
    std::shared_ptr<const ShotTimerStartedEvent> shotTimerStartedEvent;
    std::shared_ptr<const UserShotReadyAction> shotReadyAction;
    std::shared_ptr<const PracticePinAction> practicePinAction;

    int getShotIndex() const { return shotInputStartedEvent ? shotInputStartedEvent->shotIndex : 0; }  // his next shot
};

}
