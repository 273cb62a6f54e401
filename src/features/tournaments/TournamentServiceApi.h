#pragma once
#include "core/events/EventHub.h"
#include "engine/async/Promise.h"
#include "features/leaderboards/LeaderboardEntry.h"
#include "features/matches/MatchSession.h"
#include "features/tournaments/TournamentInfo.h"
#include "features/tournaments/TournamentLeaderboard.h"
#include "models/DivisionOf.h"
#include "models/RewardGrants.h"
#include "models/StoreItemDefn.h"

namespace Game {

struct TournamentMatchSession : MatchSession {  // the round that is being played here
    DivisionOf<TournamentConfigItem> division;
    int stageIndex = 0;
};
using TournamentMatchSessionPointer = std::shared_ptr<const TournamentMatchSession>;

// Events of the tournament service.
struct TournamentScheduleUpdatedEvent : EventHubEvent {
    using Schedule = std::vector<TournamentInfoPointer>;
    std::shared_ptr<const Schedule> scheduledTournaments;  // what the player may see; none before the first schedule
};
struct TournamentUserDataUpdatedEvent : EventHubEvent {};  // the player's entries have changed

struct PlayTournamentResult {
    std::string tournamentInstanceId;
    std::shared_ptr<const MatchInfo> matchInfo;
};

// Tournaments: their schedule, the player's entries, and the round that the player is in. "The schedule" has only what
// the player may see; the unfiltered one has all that the server has sent. In place of a stage's number, -1 means the
// stage that is on now.
class TournamentServiceApi {
public:
    using Division = DivisionOf<TournamentConfigItem>;
    using Config = std::shared_ptr<TournamentConfigItem>;
    using Entry = TournamentUserData::TournamentEntry;

    virtual ~TournamentServiceApi() = default;

    // --- the schedule
    virtual Promise<Config> getTournamentConfig(const std::string& id) = 0;  // asks the server for an unknown one
    // With the rewards of its divisions, which the schedule leaves out.
    virtual Promise<Config> getTournamentRewardsAndUpdateConfigIfNeeded(const std::string& id) = 0;
    virtual bool doesTournamentExist(const std::string& id) const = 0;
    virtual std::optional<bool> isQualifiedForTournament(const std::string& id) const = 0;  // none: no conditions
    virtual std::vector<TournamentInfoPointer> getTournamentsUnlockedBy(const std::string& id) const = 0;
    virtual TournamentInfoPointer getTournamentFromUnfilteredSchedule(const std::string& id) const = 0;  // or none
    virtual std::vector<TournamentInfoPointer> getActiveTournaments() const = 0;    // with a round under way
    virtual void setupBackReferencesForTournament(const TournamentInfo& info) = 0;  // courses and pars of its holes

    // --- the player
    virtual DivisionType getMaxEligibleDivision() const = 0;  // the highest that the player has reached in the leagues
    virtual std::optional<LeagueDivisionDefn> getLeagueDivision(DivisionType type) const = 0;
    virtual std::optional<Entry> getActiveUserTournamentEntry(const std::string& id) const = 0;
    virtual std::optional<Entry> getCompletedUserTournamentEntry(const std::string& id) const = 0;
    virtual std::optional<Entry> getUserTournamentEntry(const std::string& id) const = 0;  // active, else completed
    virtual std::shared_ptr<StoreItemDefn> getStoreItem(float price) const = 0;  // the entry for real money, or none
    virtual bool isRoundFreeForUser(const CurrencyPrice& price) const = 0;       // also when it was bought already

    // --- into a round and out of it. When the server refuses, the promise is rejected with its ServiceApiException.
    // Name the price that the player has seen: then nothing else is taken.
    virtual Promise<PlayTournamentResult> playEvent(const std::string& id, DivisionType division, int replayNumber,
                                                    CurrencyType currencyType, int stageSelected, bool isBuyingBack,
                                                    bool usingMasteryPin, std::optional<float> expectedPrice = {}) = 0;
    virtual Promise<PlayTournamentResult> resumeEvent(const std::string& id, DivisionType division, int stageIndex) = 0;
    virtual Promise<> rejoinTournament(const std::string& id) = 0;  // after a missed cut; then playEvent
    virtual void playChallenge(std::shared_ptr<const MatchInfo> matchInfo, const Division& division) = 0;
    virtual Promise<> resumeChallenge(const ChallengeEntry& entry, const Division& division) = 0;
    // Stops following the round, which waits on the server. Never fails, even when the round is gone by then.
    virtual void exitEvent(const std::string& id) = 0;
    virtual void exitEvent(const Challenge& challenge) = 0;
    virtual Promise<bool> forfeitTournamentMatch(const std::string& id) = 0;  // false: it was not given up

    // --- in the round
    virtual TournamentMatchSessionPointer getCurrentMatchSession() const = 0;  // or none
    virtual Promise<> sendPracticePinAction(bool active) = 0;                  // without a round it never settles

    // --- standings. Tables are kept until somebody calls invalidateLeaderboardCaches.
    virtual Promise<std::shared_ptr<const TournamentLeaderboard>> getTournamentLeaderboard(
        const std::string& id, std::optional<int> stageIndex) = 0;  // without a stage: of all together
    // The player's own row in a tournament that they have entered; none before the server has it.
    virtual Promise<std::optional<TournamentLeaderboard::Entry>> getTournamentEntry(
        const std::string& tournamentInstanceId) = 0;
    virtual void invalidateLeaderboardCaches(const std::string& tournamentInstanceId,
                                             std::optional<int> stageIndex) = 0;
    virtual Promise<TournamentLeaderboardResult> getLeaderboard(LeaderboardSpan span) = 0;

    // --- rewards that wait to be claimed
    virtual std::optional<Entry> getNextTournamentStandingsToDisplay() const = 0;
    virtual std::shared_ptr<TournamentRewardGrant> getPendingRewardGrant(std::int64_t rewardDefnId,
                                                                         bool checkForBagType) const = 0;
    virtual std::shared_ptr<TournamentStageRewardGrant> getPendingStageRewardGrant() const = 0;
    // Of all tournaments when none is named.
    virtual std::vector<std::int64_t> getPendingStageRewardGrantIds(
        const std::optional<std::string>& tournamentId) const = 0;
};

}
