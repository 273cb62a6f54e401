#pragma once
#include "core/events/EventHub.h"
#include "engine/async/Promise.h"
#include "features/matches/MatchActions.h"
#include "features/tournaments/Challenge.h"
#include "features/tournaments/ChallengeUserData.h"

namespace Game {

struct ChallengeUserDataUpdatedEvent : EventHubEvent {  // nothing is told to who comes later
    std::shared_ptr<const ChallengeUserData> challengeUserData;
};

// Which challenges are open to the player, and what the server knows of them. A round of one is played as a tournament:
// TournamentServiceApi::playChallenge follows the match that is begun here.
class ChallengeServiceApi {
public:
    using Challenges = Map<std::string, std::shared_ptr<Challenge>>;

    virtual ~ChallengeServiceApi() = default;
    // Begins an attempt. The currency is that of the fee which was chosen; none for an entry that is free or paid.
    virtual Promise<std::shared_ptr<const MatchInfo>> playChallenge(const std::string& challengeId,
                                                                    std::optional<CurrencyType> currencyType) = 0;
    virtual std::optional<ChallengeEntry> getActiveUserChallengeEntry(const std::string& challengeId) const = 0;
    // Waits until the server has told for the first time. All get the same map.
    virtual Promise<std::shared_ptr<const Challenges>> getUnlockedChallenges() = 0;
    virtual Promise<std::vector<ChallengeLeaderboardEntry>> getChallengeLeaderboard(const std::string& challengeId) = 0;
    virtual Promise<Map<std::string, ChallengeStats>> getChallengeUpdates() = 0;
    virtual Promise<ChallengeLeaderboardEntry> getPlayerChallengeLeaderboardEntry(const std::string& challengeId) = 0;
    // The featured players' shots with this number on this hole, by user; those who had holed out are missing.
    virtual Promise<Map<std::string, std::shared_ptr<StrokePlayUserShotTakenAction>>> getChallengeHoleShotTakenAction(
        const std::string& challengeId, int holeIndex, int shotIndex) = 0;
};

}
