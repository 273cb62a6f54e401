#pragma once
#include "engine/async/Promise.h"
#include "features/leaderboards/LeaderboardSpan.h"
#include "features/tournaments/TournamentEvents.h"
#include "models/RewardGrants.h"
#include "models/StoreItemDefn.h"

namespace Game {

struct ChallengeEntry;
struct ChallengeLeaderboardGenerateData;

struct PlayTournamentResult {
    std::string tournamentInstanceId;
    std::shared_ptr<const MatchInfo> matchInfo;
};

// Tournaments: their schedule, the player's entries, and the round that he plays. "The schedule" is what he may see of
// it; what the server has sent beside that is the unfiltered one. In place of a stage's number, -1 is the one that is on.
class TournamentServiceApi {
public:
    using Division = DivisionOf<TournamentConfigItem>;
    using Config = std::shared_ptr<TournamentConfigItem>;
    using Entry = TournamentUserData::TournamentEntry;

    virtual ~TournamentServiceApi() = default;

    // --- the schedule
    virtual Promise<Config> getTournamentConfig(const std::string& id) = 0;  // asks the server for one that it lacks
    // With the rewards of its divisions, which the schedule leaves out.
    virtual Promise<Config> getTournamentRewardsAndUpdateConfigIfNeeded(const std::string& id) = 0;
    virtual bool doesTournamentExist(const std::string& id) const = 0;
    virtual std::optional<bool> isQualifiedForTournament(const std::string& id) const = 0;  // none: no conditions
    virtual std::vector<TournamentInfoPointer> getTournamentsUnlockedBy(const std::string& id) const = 0;
    virtual TournamentInfoPointer getTournamentFromUnfilteredSchedule(const std::string& id) const = 0;  // or none
    virtual std::vector<TournamentInfoPointer> getActiveTournaments() const = 0;    // in which a round goes on
    virtual void setupBackReferencesForTournament(const TournamentInfo& info) = 0;  // courses and pars of its holes

    // --- the player
    virtual DivisionType getMaxEligibleDivision() const = 0;  // the highest that his leagues have brought him to
    virtual std::optional<LeagueDivisionDefn> getLeagueDivision(DivisionType type) const = 0;
    virtual std::optional<Entry> getActiveUserTournamentEntry(const std::string& id) const = 0;
    virtual std::optional<Entry> getCompletedUserTournamentEntry(const std::string& id) const = 0;
    virtual std::optional<Entry> getUserTournamentEntry(const std::string& id) const = 0;  // active, else completed
    virtual std::shared_ptr<StoreItemDefn> getStoreItem(float price) const = 0;  // the entry for real money, or none
    virtual bool isRoundFreeForUser(const CurrencyPrice& price) const = 0;       // also when he has bought it already

    // --- into a round and out of it. What the server refuses rejects with its ServiceApiException.
    virtual Promise<PlayTournamentResult> playEvent(const std::string& id, DivisionType division, int replayNumber,
                                                    CurrencyType currencyType, int stageSelected, bool isBuyingBack,
                                                    bool usingMasteryPin) = 0;
    virtual Promise<PlayTournamentResult> resumeEvent(const std::string& id, DivisionType division, int stageIndex) = 0;
    virtual Promise<> rejoinTournament(const std::string& id) = 0;  // after a missed cut; then playEvent
    virtual void playChallenge(std::shared_ptr<const MatchInfo> matchInfo, const Division& division) = 0;
    virtual Promise<> resumeChallenge(const ChallengeEntry& entry, const Division& division) = 0;
    // Nothing is followed any more; the round waits. Never fails, whatever is gone by then.
    virtual void exitEvent(const std::string& id) = 0;
    virtual void exitEvent(const Challenge& challenge) = 0;
    virtual Promise<bool> forfeitTournamentMatch(const std::string& id) = 0;  // false: it was not given up

    // --- in the round
    virtual TournamentMatchSessionPointer getCurrentMatchSession() const = 0;  // or none
    virtual Promise<> sendPracticePinAction(bool active) = 0;                  // without a round it never settles

    // --- standings. Tables are kept until somebody calls invalidateLeaderboardCaches.
    virtual Promise<std::shared_ptr<const TournamentLeaderboard>> getTournamentLeaderboard(
        const std::string& id, std::optional<int> stageIndex) = 0;  // without a stage: of all together
    // The player's own row in one of his tournaments; none before the server has it.
    virtual Promise<std::optional<TournamentLeaderboard::Entry>> getTournamentEntry(
        const std::string& tournamentInstanceId) = 0;
    virtual void invalidateLeaderboardCaches(const std::string& tournamentInstanceId,
                                             std::optional<int> stageIndex) = 0;
    virtual Promise<TournamentLeaderboardResult> getLeaderboard(LeaderboardSpan span) = 0;
    // The table of a challenge, which nobody but this client works out.
    virtual std::pair<TournamentLeaderboard, Entry> calculateChallengeLeaderboardEntryPair(
        const ChallengeLeaderboardGenerateData& data) = 0;

    // --- rewards that wait to be claimed
    virtual std::optional<Entry> getNextTournamentStandingsToDisplay() const = 0;
    virtual std::shared_ptr<TournamentRewardGrant> getPendingRewardGrant(std::int64_t rewardDefnId,
                                                                         bool checkForBagType) const = 0;
    virtual std::shared_ptr<TournamentStageRewardGrant> getPendingStageRewardGrant() const = 0;
    // Of all tournaments, when none is named.
    virtual std::vector<std::int64_t> getPendingStageRewardGrantIds(
        const std::optional<std::string>& tournamentId) const = 0;
};

}
