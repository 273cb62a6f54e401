#pragma once
#include "core/events/EventHub.h"
#include "engine/async/Promise.h"
#include "features/matches/MatchActions.h"
#include "features/tournaments/Challenge.h"
#include "features/tournaments/TournamentUserData.h"

namespace Game {

struct ChallengeUserDataUpdatedEvent : EventHubEvent {  // not repeated for those who subscribe later
    std::shared_ptr<const ChallengeUserData> challengeUserData;
};

// Tells which challenges are open to the player, and what the server knows about them. A round of one is played like a
// tournament's: it begins here, and TournamentServiceApi::playChallenge then follows it.
class ChallengeServiceApi {
public:
    using Challenges = Map<std::string, std::shared_ptr<Challenge>>;

    virtual ~ChallengeServiceApi() = default;
    // Begins an attempt. The currency is that of the chosen fee, or none when the entry is free or already paid.
    virtual Promise<std::shared_ptr<const MatchInfo>> playChallenge(const std::string& challengeId,
                                                                    std::optional<CurrencyType> currencyType) = 0;
    virtual std::optional<ChallengeEntry> getActiveUserChallengeEntry(const std::string& challengeId) const = 0;
    // Resolves once the server has sent the list for the first time. All callers get the same map.
    virtual Promise<std::shared_ptr<const Challenges>> getUnlockedChallenges() = 0;
    virtual Promise<std::vector<ChallengeLeaderboardEntry>> getChallengeLeaderboard(const std::string& challengeId) = 0;
    virtual Promise<Map<std::string, ChallengeStats>> getChallengeUpdates() = 0;
    virtual Promise<ChallengeLeaderboardEntry> getPlayerChallengeLeaderboardEntry(const std::string& challengeId) = 0;
    // The featured players' shots with this number on this hole, by user; none of those who had already holed out.
    virtual Promise<Map<std::string, std::shared_ptr<StrokePlayUserShotTakenAction>>> getChallengeHoleShotTakenAction(
        const std::string& challengeId, int holeIndex, int shotIndex) = 0;
};

}
