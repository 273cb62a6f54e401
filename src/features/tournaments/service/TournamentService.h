/*
 * Declares the client's tournament service, which keeps the schedule, the round being followed,
 * and caches of leaderboards and of the player's own rows. Pushed messages and events change this
 * state, queries read it, and commands go to the server and answer with a promise. The player's
 * entries are not kept here but read from the user service each time. Changes are announced
 * through the two Published members.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "core/cache/GenericCache.h"
#include "core/collections/Pair.h"
#include "core/events/EventHub.h"
#include "features/matches/EventEntries.h"
#include "features/matches/MatchServiceApi.h"
#include "features/store/StoreServiceApi.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/service/TournamentCommands.h"
#include "models/GameDataServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class TournamentService final : public Object, public TournamentServiceApi {
public:
    TournamentService();

    // TournamentSchedule.cpp
    Promise<Config> getTournamentConfig(const std::string& id) override;
    bool doesTournamentExist(const std::string& id) const override;
    // Empty when the tournament sets no conditions or is not known.
    std::optional<bool> isQualifiedForTournament(const std::string& id) const override;
    std::vector<TournamentInfoPointer> getTournamentsUnlockedBy(const std::string& id) const override;
    TournamentInfoPointer getTournamentFromUnfilteredSchedule(const std::string& id) const override;
    std::vector<TournamentInfoPointer> getActiveTournaments() const override;
    // Fills in course and par in the holes of the config, so it has an effect despite the const
    // parameter. It does nothing before the game data has come.
    void setupBackReferencesForTournament(const TournamentInfo& info) override;

    // TournamentService.cpp
    DivisionType getMaxEligibleDivision() const override;
    std::optional<LeagueDivisionDefn> getLeagueDivision(DivisionType type) const override;
    std::optional<Entry> getActiveUserTournamentEntry(const std::string& id) const override;
    std::optional<Entry> getCompletedUserTournamentEntry(const std::string& id) const override;
    std::optional<Entry> getUserTournamentEntry(const std::string& id) const override;
    StoreItem getStoreItem(float price) const override;
    bool isRoundFreeForUser(const CurrencyPrice& price) const override;
    Promise<PlayTournamentResult> playEvent(const std::string& id, DivisionType division, int replayNumber,
                                            CurrencyType currencyType, int stageSelected, bool isBuyingBack,
                                            bool usingMasteryPin, std::optional<float> expectedPrice) override;
    // Is rejected if the player has no open match in this division of the tournament.
    Promise<PlayTournamentResult> resumeEvent(const std::string& id, DivisionType division, int stageIndex) override;
    Promise<> rejoinTournament(const std::string& id) override;
    void playChallenge(std::shared_ptr<const MatchInfo> matchInfo, const Division& division) override;
    Promise<> resumeChallenge(const ChallengeEntry& entry, const Division& division) override;
    // Ignores any ID other than that of the round followed now.
    void exitEvent(const std::string& id) override;
    void exitEvent(const Challenge& challenge) override;
    Promise<bool> forfeitTournamentMatch(const std::string& id) override;
    // Null before the first round. Leaving a round does not clear it, so a session here does not
    // mean that its match is still followed.
    TournamentMatchSessionPointer getCurrentMatchSession() const override { return currentMatchSession; }
    Promise<> sendPracticePinAction(bool active) override;

    // TournamentStandings.cpp
    Promise<Config> getTournamentRewardsAndUpdateConfigIfNeeded(const std::string& id) override;
    Promise<std::shared_ptr<const TournamentLeaderboard>> getTournamentLeaderboard(
        const std::string& id, std::optional<int> stageIndex) override;
    Promise<std::optional<TournamentLeaderboard::Entry>> getTournamentEntry(
        const std::string& tournamentInstanceId) override;
    void invalidateLeaderboardCaches(const std::string& tournamentInstanceId, std::optional<int> stageIndex) override;
    Promise<TournamentLeaderboardResult> getLeaderboard(LeaderboardSpan span) override;
    std::optional<Entry> getNextTournamentStandingsToDisplay() const override;
    std::shared_ptr<TournamentRewardGrant> getPendingRewardGrant(std::int64_t rewardDefnId,
                                                                 bool checkForBagType) const override;
    std::shared_ptr<TournamentStageRewardGrant> getPendingStageRewardGrant() const override;
    std::vector<std::int64_t> getPendingStageRewardGrantIds(
        const std::optional<std::string>& tournamentId) const override;

private:
    using Schedule = TournamentScheduleUpdatedEvent::Schedule;
    using TableKey = Pair<std::string, std::optional<int>>;  // instance and stage
    using Table = std::shared_ptr<const TournamentLeaderboard>;
    using OwnRow = std::optional<TournamentLeaderboard::Entry>;

    const TournamentUserData* userData() const;  // none before the login
    // Made anew for each call around the present user data, so it never outlives an update. The
    // member pointer tells it which field holds the ID.
    EventEntries<TournamentUserData> entries() const { return {userData(), &TournamentEntry::tournamentId}; }

    // Replaces both lists, and then removes hidden IDs that are no longer found.
    void handleSchedule(const std::vector<std::shared_ptr<TournamentInfo>>& tournaments);
    void takeKnownRewards(const TournamentInfo& info) const;
    void tellSchedule();
    // Depends on unFilteredScheduledTournaments being up to date, so set that one first.
    bool passesScheduleFilter(const TournamentInfo& info) const;
    TournamentInfoPointer find(const std::string& id) const;  // in the filtered one
    void pruneHiddenTournaments();
    // Also renews the tournament in both lists if a schedule is there, but publishes no event. It
    // is rejected for an unknown ID.
    Promise<TournamentInfoPointer> fetch(const std::string& id);

    Division divisionOf(const std::string& id, DivisionType type) const;                    // none: see `unknown`
    Promise<PlayTournamentResult> unknown(const std::string& id, DivisionType type) const;  // is rejected
    // Leaves the round followed before, if there is one, and takes its place.
    void follow(std::shared_ptr<const MatchInfo> matchInfo, const std::string& eventId, const Division& division,
                int stageIndex);
    // Does nothing if the match service is not following our session.
    void stopFollowing();
    void forgetOwnRow();  // it is out of date after a round

    // playEvent posts New or BuyingBack depending on its flag, and resumeEvent posts Continuing.
    enum class Start { New, BuyingBack, Continuing };
    void postStart(const std::string& id, int stageIndex, Start start) const;
    void postPause(const std::string& id) const;

    std::unique_ptr<ICache<TableKey, Table>> tableCache();
    std::unique_ptr<ICache<std::string, OwnRow>> rowCache();

    // The four services are bound in the constructor and have to outlive this object.
    UserServiceApi& userService;
    ConnectionServiceApi& connectionService;
    MatchServiceApi& matchService;
    StoreServiceApi& storeService;
    // Empty until the first GlobalGameDataEvent. Until then the schedule is kept but not
    // announced.
    GameData globalGameData;

    // None before the first one came.
    std::shared_ptr<const Schedule> scheduledTournaments, unFilteredScheduledTournaments;

    // Shared with the match service, which follows it; a new one is made for each round and not
    // reused.
    std::shared_ptr<TournamentMatchSession> currentMatchSession;
    // Keeps its value after the round is left, as the cached row is dropped by it. For a challenge
    // it is set to an empty string.
    std::string currentEventId;  // the tournament or challenge of that round

    static constexpr std::size_t mostRewardTables = 2;
    std::vector<Config> rewardTables;  // the latest ones with their rewards: tournaments share them
    // Both caches are built by member functions while the object is still being constructed.
    // Members are initialised in the order of declaration, so what those functions use must stand
    // above these two lines.
    std::unique_ptr<ICache<TableKey, Table>> tournamentLeaderboardCache = tableCache();
    std::unique_ptr<ICache<std::string, OwnRow>> tournamentEntryCache = rowCache();

    // The lambda reads the list when it is called, so listeners get the filtered schedule of that
    // moment.
    Published<TournamentScheduleUpdatedEvent> scheduleUpdated{[this](auto& tell) { tell({{}, scheduledTournaments}); }};
    // Carries no data: listeners ask the service for the entries they need.
    Published<TournamentUserDataUpdatedEvent> userDataUpdated{[](auto& tell) { tell({}); }};
};

}
